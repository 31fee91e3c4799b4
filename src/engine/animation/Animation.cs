namespace Trelm.Engine;

/// <summary>Plays clips on its object and those below it; each clip is a state with a speed and time of its own.</summary>
public sealed class Animation : Component
{
    readonly List<AnimationState> states = [];
    AnimationClip? defaultClip;
    bool isListed;

    static readonly List<Animation> playing = [];

    static Animation() => GameLoop.Add(FramePhase.Animation, AdvanceAll);

    [Serialised] public List<AnimationClip> Clips { get; set; } = [];

    /// <summary>Played when no clip is named; the only one where there is one.</summary>
    [Serialised]
    public AnimationClip? DefaultClip
    {
        get => defaultClip != null ? defaultClip : Clips.Count == 1 ? Clips[0] : null;
        set => defaultClip = value;
    }

    /// <summary>Plays the default clip from its beginning each time the object becomes active.</summary>
    [Serialised] public bool PlayAutomatically { get; set; } = true;

    public bool IsPlaying => states.Exists(static state => state.IsPlaying);

    public IReadOnlyList<AnimationState> States => Gather();

    /// <summary>Null for a clip that it does not have.</summary>
    public AnimationState? this[string name]
    {
        get
        {
            foreach (var state in Gather())
                if (state.Name == name) return state;
            return null;
        }
    }

    public bool Play() => DefaultClip is { } clip && Play(clip.Name);

    /// <summary>Goes on from the state's time, and stops the other clips.</summary>
    /// <returns>False for a clip that it does not have.</returns>
    public bool Play(string name)
    {
        if (this[name] is not { } chosen) return false;
        foreach (var state in states)
            if (state != chosen) state.Stop();
        chosen.IsPlaying = true;
        if (isListed) return true;
        isListed = true;
        playing.Add(this);
        return true;
    }

    /// <summary>Shows the last pose of a clip at once, as though it had just played. The clip must be there.</summary>
    public void ShowEnd(string name)
    {
        var state = this[name] ?? throw new ArgumentException($"'{Name}' has no clip '{name}'.");
        state.Time = state.Length;
        Sample();
        Play(name);
    }

    /// <summary>Stops all clips where they are and rewinds them.</summary>
    public void Stop()
    {
        foreach (var state in states) state.Stop();
    }

    public void Stop(string name)
    {
        this[name]?.Stop();
    }

    public bool IsPlayingClip(string name) => this[name] is { IsPlaying: true };

    /// <summary>Shows at once the pose of the playing states, and of those whose time was just set.</summary>
    public void Sample()
    {
        foreach (var state in Gather())
            if (state.IsPlaying || state.IsPosed) state.Show();
    }

    protected internal override void OnEnabled()
    {
        if (!PlayAutomatically) return;
        Stop();
        Play();
    }

    /// <summary>Clips may have been added to the list.</summary>
    List<AnimationState> Gather()
    {
        foreach (var clip in Clips) Include(clip);
        Include(defaultClip);
        return states;
    }

    void Include(AnimationClip? clip)
    {
        // one that the content lacks leaves its place empty
        if (clip == null) return;
        foreach (var state in states)
            if (ReferenceEquals(state.Clip, clip)) return;
        states.Add(new(Object, clip));
    }

    void Advance()
    {
        // handlers of events may play and stop clips
        for (var i = 0; i < states.Count; i++)
            if (states[i].IsPlaying) states[i].Advance(Clock.Delta);
    }

    static void AdvanceAll()
    {
        var end = playing.Count;
        for (var i = 0; i < end; i++)
        {
            var animation = playing[i];
            if (!animation.IsLive) continue;
            try { animation.Advance(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        playing.RemoveAll(static animation =>
        {
            // one on an inactive object waits for its return
            if (!animation.IsDestroyed && animation.IsPlaying) return false;
            animation.isListed = false;
            return true;
        });
    }
}
