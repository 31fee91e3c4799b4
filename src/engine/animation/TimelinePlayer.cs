namespace Trelm.Engine;

/// <summary>Plays a timeline once, in game time, with the objects of the scene.</summary>
public sealed class TimelinePlayer : Component
{
    /// <summary>The clips of the current run. Empty while the timeline does not play.</summary>
    ClipRun[] runs = [];

    public Timeline? Timeline;

    /// <summary>True to start the timeline whenever this component becomes active.</summary>
    public bool PlayOnEnable = true;

    public bool IsPlaying { get; private set; }

    /// <summary>Seconds of game time since the timeline started.</summary>
    public float Time { get; private set; }

    /// <summary>
    /// Finds an object by the path that a clip contains. Searches below this object first, also among inactive objects, and then among all
    /// active objects of the scene.
    /// </summary>
    public GameObject? Resolve(string path) => Transform.Find(path) is { } below ? below.Object : Scenes.FindObject(path);

    /// <summary>Plays the timeline from its beginning.</summary>
    public void Play()
    {
        Stop();
        if (Timeline == null) return;
        IsPlaying = true;
        Time = 0f;
        runs =
        [
            .. from track in Timeline.Tracks
               from clip in track.Clips
               where clip.Asset is not null
               select new ClipRun(clip, clip.Asset!.CreatePlayable(this, Object)),
        ];
        foreach (var run in runs) run.Behaviour.OnGraphStart();
    }

    /// <summary>Ends all clips and stops the timeline.</summary>
    public void Stop()
    {
        IsPlaying = false;
        // A behaviour may start the timeline again, so clear the list before ending the clips.
        var stopped = runs;
        runs = [];
        foreach (var run in stopped) run.End();
        foreach (var run in stopped) run.Behaviour.OnGraphStop();
    }

    protected internal override void OnEnabled()
    {
        // Delay the start a little, until the other objects of the scene exist as well.
        if (PlayOnEnable) After(0f, Play);
    }

    protected internal override void OnDisabled()
    {
        CancelDelayed();
        Stop();
    }

    protected internal override void OnFrame()
    {
        if (!IsPlaying) return;
        Time += Clock.Delta;
        foreach (var run in runs) run.Advance(Time);
        if (Timeline == null || Time >= Timeline.Duration) Stop();
    }

    /// <summary>One clip in the current run of the timeline.</summary>
    sealed class ClipRun(TimelineClip clip, PlayableBehaviour behaviour)
    {
        bool hasBegun, hasEnded;

        public PlayableBehaviour Behaviour => behaviour;

        /// <summary>
        /// Starts, updates or ends the clip, depending on the time of the timeline. A clip that is shorter than a frame is started and
        /// ended too.
        /// </summary>
        public void Advance(float time)
        {
            if (hasEnded || time < clip.Start) return;
            if (!hasBegun)
            {
                hasBegun = true;
                behaviour.OnBehaviourPlay();
            }
            // The behaviour may have stopped the timeline, which ends this clip.
            if (hasEnded) return;
            behaviour.PrepareFrame();
            if (time >= clip.Start + clip.Length) End();
        }

        /// <summary>Ends the clip, unless it has already ended.</summary>
        public void End()
        {
            if (hasBegun && !hasEnded) behaviour.OnBehaviourPause();
            hasEnded = true;
        }
    }
}
