namespace Trelm.Engine;

/// <summary>The playback state of one clip: its time, speed and wrap mode.</summary>
public sealed class AnimationState
{
    readonly GameObject target;
    ClipBinding?[]? bindings;
    float time;

    internal AnimationState(GameObject target, AnimationClip clip)
    {
        (this.target, Clip, Wrap) = (target, clip, clip.Wrap);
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
            IsPosed = true;
        }
    }

    /// <summary>True when <see cref="Time"/> was set and the pose at this time has not been shown yet.</summary>
    internal bool IsPosed { get; private set; }

    internal void Show()
    {
        IsPosed = false;
        if (Clip == null) return;
        // Parts of the object can be destroyed and replaced while the clip plays. Find the animated components again in this case.
        if (bindings is null || Array.Exists(bindings, static binding => binding is { IsAlive: false })) bindings = [.. Clip.Tracks.Select(track => track.Bind(target))];
        var moment = Within(time);
        foreach (var binding in bindings) binding?.Apply(moment);
    }

    internal void Advance(float seconds)
    {
        if (Clip == null)
        {
            IsPlaying = false;
            return;
        }
        var before = time;
        time += seconds * Speed;
        var repeats = Wrap is WrapMode.Loop or WrapMode.PingPong or WrapMode.ClampForever;
        var isOver = !repeats && (Speed > 0f && time >= Length || Speed < 0f && time <= 0f);
        if (isOver) time = Math.Clamp(time, 0f, Length);
        Show();
        var reached = time;
        // Stop before raising the events, because an event handler may start this clip again.
        if (isOver) Stop();
        RaiseEvents(before, reached, isOver);
    }

    float Within(float moment) => Wrap switch
    {
        WrapMode.Loop when Length > 0f => moment == Length ? moment : Maths.Repeat(moment, Length),
        WrapMode.PingPong when Length > 0f => Length - MathF.Abs(Maths.Repeat(moment, Length * 2f) - Length),
        _ => Math.Clamp(moment, 0f, Length),
    };

    internal void Stop()
    {
        IsPlaying = IsPosed = false;
        time = 0f;
    }

    /// <summary>
    /// Calls the events between two times. The time of a looping clip counts on beyond its length, and its events repeat in every round.
    /// </summary>
    void RaiseEvents(float from, float to, bool isLast)
    {
        if (Clip.Events.Count == 0 || from == to) return;
        // Start one round earlier: an event at the very end of a round has the same time as the beginning of the next one.
        var (first, last) = Wrap == WrapMode.Loop && Length > 0f ? (MathF.Floor(MathF.Min(from, to) / Length) - 1f, MathF.Floor(MathF.Max(from, to) / Length)) : (0f, 0f);
        for (var round = first; round <= last; round++)
        {
            foreach (var call in Clip.Events)
            {
                var at = round * Length + call.Time;
                if (to > from ? at >= from && at < to : at <= from && at > to) call.Raise(target);
                else if (isLast && at == to) call.Raise(target);
            }
        }
    }
}
