namespace Trelm.Engine;

/// <summary>
/// Plays animation clips on this object and its children. Each clip has an <see cref="AnimationState"/> with its own time and speed.
/// </summary>
public sealed class Animation : Component
{
    /// <summary>The states of all clips that were used so far.</summary>
    readonly List<AnimationState> states = [];
    AnimationClip? defaultClip;

    /// <summary>True while this component is in the list <see cref="playing"/>.</summary>
    bool isListed;

    /// <summary>All components that play a clip.</summary>
    static readonly List<Animation> playing = [];

    static Animation() => GameLoop.Add(FramePhase.Animation, AdvanceAll);

    [Serialised] public List<AnimationClip> Clips { get; set; } = [];

    /// <summary>
    /// The clip that <see cref="Play()"/> starts. If none was set and there is only one clip in the list, it is that clip.
    /// </summary>
    [Serialised]
    public AnimationClip? DefaultClip
    {
        get => defaultClip != null ? defaultClip : Clips.Count == 1 ? Clips[0] : null;
        set => defaultClip = value;
    }

    /// <summary>True to play the default clip from its beginning each time the object becomes active.</summary>
    [Serialised] public bool PlayAutomatically { get; set; } = true;

    /// <summary>True while at least one clip plays.</summary>
    public bool IsPlaying => states.Exists(static state => state.IsPlaying);

    /// <summary>The playback states of all clips.</summary>
    public IReadOnlyList<AnimationState> States => GetStates();

    /// <summary>The state of the clip with this name, or null when there is no such clip.</summary>
    public AnimationState? this[string name]
    {
        get
        {
            foreach (var state in GetStates())
                if (state.Name == name) return state;
            return null;
        }
    }

    /// <summary>Plays the default clip, and stops all other clips.</summary>
    /// <returns>False when there is no default clip.</returns>
    public bool Play() => DefaultClip is { } clip && Play(clip.Name);

    /// <summary>Plays a clip from its current time on, and stops all other clips.</summary>
    /// <returns>False when there is no clip with this name.</returns>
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

    /// <summary>
    /// Shows the last pose of a clip at once, as if the clip had just been played. Throws when there is no clip with this name.
    /// </summary>
    public void ShowEnd(string name)
    {
        var state = this[name] ?? throw new ArgumentException($"'{Name}' has no clip '{name}'.");
        state.Time = state.Length;
        Sample();
        Play(name);
    }

    /// <summary>Stops and rewinds all clips. The object keeps the pose that it has.</summary>
    public void Stop()
    {
        foreach (var state in states) state.Stop();
    }

    /// <summary>Stops and rewinds one clip.</summary>
    public void Stop(string name)
    {
        this[name]?.Stop();
    }

    public bool IsPlayingClip(string name) => this[name] is { IsPlaying: true };

    /// <summary>Applies the pose of all playing clips now, and of all clips whose time was set since they were last shown.</summary>
    public void Sample()
    {
        foreach (var state in GetStates())
            if (state.IsPlaying || state.HasNewTime) state.Show();
    }

    protected internal override void OnEnabled()
    {
        if (!PlayAutomatically) return;
        Stop();
        Play();
    }

    /// <summary>
    /// Returns the states of all clips. Creates those that are missing, since clips can be added to the list at any time.
    /// </summary>
    List<AnimationState> GetStates()
    {
        foreach (var clip in Clips) AddMissingState(clip);
        AddMissingState(defaultClip);
        return states;
    }

    /// <summary>Creates the state of a clip, unless it exists already.</summary>
    void AddMissingState(AnimationClip? clip)
    {
        // The clip is null when its file is missing, or when there is no default clip.
        if (clip == null) return;
        foreach (var state in states)
            if (ReferenceEquals(state.Clip, clip)) return;
        states.Add(new(Object, clip));
    }

    /// <summary>Moves all playing clips on by one frame.</summary>
    void Advance()
    {
        // Iterate by index: the event handlers of a clip may play other clips, which can add states to the list.
        for (var i = 0; i < states.Count; i++)
            if (states[i].IsPlaying) states[i].Advance(Clock.Delta);
    }

    /// <summary>Moves the clips of all components on by one frame, and removes those from the list that have finished.</summary>
    static void AdvanceAll()
    {
        // Animations that start during this loop are added to the end of the list, and begin to move in the next frame.
        var count = playing.Count;
        for (var i = 0; i < count; i++)
        {
            var animation = playing[i];
            if (!animation.IsLive) continue;
            try { animation.Advance(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        playing.RemoveAll(static animation =>
        {
            // IsPlaying stays true while the object is inactive. So the animation stays in the list, and can continue later.
            if (!animation.IsDestroyed && animation.IsPlaying) return false;
            animation.isListed = false;
            return true;
        });
    }
}
