namespace Trelm.Engine;

/// <summary>Plays one of several clips at a time, chosen by name. Starts with the first clip of the list.</summary>
public sealed class Animator : Component
{
    /// <summary>All enabled animators.</summary>
    static readonly List<Animator> running = [];

    static Animator() => GameLoop.Add(FramePhase.Animators, AdvanceAll);

    /// <summary>The clips that can be played.</summary>
    [Serialised] public List<AnimationClip> States { get; set; } = [];

    /// <summary>The playback state of the chosen clip, or null when there is none.</summary>
    public AnimationState? Current { get; private set; }

    /// <summary>Plays the clip with the given name from its beginning, instead of the current one.</summary>
    /// <returns>False when there is no clip with this name.</returns>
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

    /// <summary>Moves the clips of all animators on by one frame.</summary>
    static void AdvanceAll()
    {
        // Iterate backwards: an event handler may deactivate its own object, which removes this animator from the list.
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
