namespace Trelm.Engine;

/// <summary>Shows one of several states by name, each a clip; the first one from the start.</summary>
public sealed class Animator : Component
{
    [Serialised] public List<AnimationClip> States { get; set; } = [];

    /// <summary>The clip that is shown, with its speed.</summary>
    public AnimationState? Current { get; private set; }

    /// <returns>False where there is no such state.</returns>
    public bool Play(string state)
    {
        if (States.Find(clip => clip.Name == state) is not { } found) return false;
        Current = new(Object, found) { IsPlaying = true };
        return true;
    }

    protected internal override void OnCreated()
    {
        if (Current is null && States.Count > 0) Play(States[0].Name);
    }

    protected internal override void OnFrame()
    {
        if (Current is { IsPlaying: true } state) state.Advance(Clock.Delta);
    }
}
