namespace Trelm.Engine;

/// <summary>The playback state of one clip: its time, speed and wrap mode.</summary>
public sealed class AnimationState
{
    readonly GameObject target;

    /// <summary>
    /// The animated members, one for each track of the clip, or null before the clip is first shown. An entry is null when the object does
    /// not have this member.
    /// </summary>
    ClipBinding?[]? bindings;

    /// <summary>Playback time in seconds. In a looping clip, it continues to increase beyond the length of the clip.</summary>
    float time;

    internal AnimationState(GameObject target, AnimationClip clip)
    {
        this.target = target;
        Clip = clip;
        Wrap = clip.Wrap;
        Name = clip.Name;
    }

    public string Name { get; }
    public AnimationClip Clip { get; }
    public float Length => Clip.Length;
    public bool IsPlaying { get; internal set; }
    public WrapMode Wrap { get; set; }

    /// <summary>Playback speed, where 1 is normal. Negative values play the clip backwards.</summary>
    public float Speed { get; set; } = 1f;

    /// <summary>Playback time in seconds. After setting it, <see cref="Animation.Sample"/> shows the new pose at once.</summary>
    public float Time
    {
        get => time;
        set
        {
            time = value;
            HasNewTime = true;
        }
    }

    /// <summary>True when <see cref="Time"/> was set and the pose at this time has not been shown yet.</summary>
    internal bool HasNewTime { get; private set; }

    /// <summary>Puts the object into the pose that the clip has at the current time.</summary>
    internal void Show()
    {
        HasNewTime = false;
        if (Clip == null) return;
        // Parts of the object can be destroyed and replaced while the clip plays. Find the animated components again in this case.
        var isOutdated = bindings is not null && Array.Exists(bindings, static binding => binding is { IsAlive: false });
        if (bindings is null || isOutdated) bindings = [.. Clip.Tracks.Select(track => track.Bind(target))];
        var clipTime = ToClipTime(time);
        foreach (var binding in bindings) binding?.Apply(clipTime);
    }

    /// <summary>Moves the playback time on, shows the new pose and raises the events that were passed.</summary>
    internal void Advance(float seconds)
    {
        if (Clip == null)
        {
            IsPlaying = false;
            return;
        }
        var previousTime = time;
        time += seconds * Speed;
        var neverEnds = Wrap is WrapMode.Loop or WrapMode.PingPong or WrapMode.ClampForever;
        var hasReachedEnd = Speed > 0f ? time >= Length : Speed < 0f && time <= 0f;
        var isOver = !neverEnds && hasReachedEnd;
        if (isOver) time = Math.Clamp(time, 0f, Length);
        Show();
        var reachedTime = time;
        // Stop before raising the events, because an event handler may start this clip again.
        if (isOver) Stop();
        RaiseEvents(previousTime, reachedTime, isOver);
    }

    /// <summary>
    /// Converts a playback time, which can be beyond the end of a repeating clip, to a time between 0 and the length of the clip.
    /// </summary>
    float ToClipTime(float playbackTime) => Wrap switch
    {
        // Exactly at its length, a looping clip shows its last pose, and not its first pose again.
        WrapMode.Loop when Length > 0f => playbackTime == Length ? playbackTime : Maths.Repeat(playbackTime, Length),
        // The clip time rises to the length of the clip and falls back to 0, again and again.
        WrapMode.PingPong when Length > 0f => Length - MathF.Abs(Maths.Repeat(playbackTime, Length * 2f) - Length),
        _ => Math.Clamp(playbackTime, 0f, Length),
    };

    /// <summary>Stops the clip and goes back to its beginning. The object keeps its pose.</summary>
    internal void Stop()
    {
        IsPlaying = HasNewTime = false;
        time = 0f;
    }

    /// <summary>Raises the events between two playback times. A looping clip repeats its events in every round.</summary>
    /// <param name="isLast">True when the clip ends at the second time.</param>
    void RaiseEvents(float from, float to, bool isLast)
    {
        if (Clip.Events.Count == 0 || from == to) return;
        var firstRound = 0f;
        var lastRound = 0f;
        if (Wrap == WrapMode.Loop && Length > 0f)
        {
            // Start one round earlier: an event at the very end of a round has the same time as the beginning of the next one.
            firstRound = MathF.Floor(MathF.Min(from, to) / Length) - 1f;
            lastRound = MathF.Floor(MathF.Max(from, to) / Length);
        }
        for (var round = firstRound; round <= lastRound; round++)
        {
            foreach (var clipEvent in Clip.Events)
            {
                var eventTime = round * Length + clipEvent.Time;
                // An event exactly at the new time is raised in the next frame, unless the clip ends now.
                var isPassed = to > from ? eventTime >= from && eventTime < to : eventTime <= from && eventTime > to;
                var isAtEnd = isLast && eventTime == to;
                if (isPassed || isAtEnd) clipEvent.Raise(target);
            }
        }
    }
}
