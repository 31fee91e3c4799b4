namespace Trelm.Engine;

/// <summary>Plays a timeline once, in game time, with the objects of its scene.</summary>
public sealed class TimelinePlayer : Component
{
    Playing[] runs = [];

    public Timeline? Timeline;

    /// <summary>Starts by itself whenever it is enabled.</summary>
    public bool PlayOnEnable = true;

    public bool IsPlaying { get; private set; }

    /// <summary>Seconds since its start.</summary>
    public float Time { get; private set; }

    /// <summary>The object that a clip names: one below the player, also an inactive one, or any active one.</summary>
    public GameObject? Resolve(string path) => Transform.Find(path) is { } below ? below.Object : Scenes.FindObject(path);

    /// <summary>Starts at the beginning.</summary>
    public void Play()
    {
        Stop();
        if (Timeline == null) return;
        IsPlaying = true;
        Time = 0f;
        runs = [.. from track in Timeline.Tracks from clip in track.Clips where clip.Asset is not null select new Playing(clip, clip.Asset!.CreatePlayable(this, Object))];
        foreach (var run in runs) run.Behaviour.OnGraphStart();
    }

    public void Stop()
    {
        IsPlaying = false;
        var stopped = runs;
        runs = [];
        foreach (var run in stopped) run.End();
        foreach (var run in stopped) run.Behaviour.OnGraphStop();
    }

    // in the next frame, when the other objects of the scene are there
    protected internal override void OnEnabled()
    {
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

    sealed class Playing(TimelineClip clip, PlayableBehaviour behaviour)
    {
        bool begun, ended;

        public PlayableBehaviour Behaviour => behaviour;

        /// <summary>A clip that is shorter than the frame begins and ends all the same.</summary>
        public void Advance(float time)
        {
            if (ended || time < clip.Start) return;
            if (!begun)
            {
                begun = true;
                behaviour.OnBehaviourPlay();
            }
            // it may have stopped the timeline
            if (ended) return;
            behaviour.PrepareFrame();
            if (time >= clip.Start + clip.Length) End();
        }

        public void End()
        {
            if (begun && !ended) behaviour.OnBehaviourPause();
            ended = true;
        }
    }
}
