namespace Trelm.Engine;

/// <summary>Shows one of several states by name, each a clip; the first one from the start.</summary>
public sealed class Animator : Component
{
    static readonly List<Animator> running = [];

    static Animator() => GameLoop.Add(FramePhase.Animators, AdvanceAll);

    [Serialised] public List<AnimationClip> States { get; set; } = [];

    /// <summary>The clip that is shown, with its speed.</summary>
    public AnimationState? Current { get; private set; }

    /// <returns>False where there is no such state.</returns>
    public bool Play(string state)
    {
        if (States.Find(clip => clip != null && clip.Name == state) is not { } found) return false;
        Current = new(Object, found) { IsPlaying = true };
        return true;
    }

    protected internal override void OnCreated()
    {
        if (Current is null && States is [{ } first, ..]) Play(first.Name);
    }

    protected internal override void OnEnabled() => running.Add(this);
    protected internal override void OnDisabled() => running.Remove(this);

    static void AdvanceAll()
    {
        // from the end: a handler of the clip's events may switch its own object off
        for (var i = running.Count - 1; i >= 0; i--)
        {
            try
            {
                if (i < running.Count && running[i].Current is { IsPlaying: true } state) state.Advance(Clock.Delta);
            }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }
}
