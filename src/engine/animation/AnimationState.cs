namespace Trelm.Engine;

/// <summary>One clip of an animation and how far it has played.</summary>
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

    /// <summary>Below 0 it plays backwards.</summary>
    public float Speed { get; set; } = 1f;

    /// <summary>In seconds; setting it does not show the pose by itself.</summary>
    public float Time
    {
        get => time;
        set
        {
            time = value;
            IsPosed = true;
        }
    }

    /// <summary>Its time was set by hand and not shown yet.</summary>
    internal bool IsPosed { get; private set; }

    internal void Show()
    {
        IsPosed = false;
        if (Clip == null) return;
        // parts of the object may have been replaced since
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
        // first, since a handler may start it again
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

    /// <summary>Raises what lies between two moments, in each round of a loop again.</summary>
    void RaiseEvents(float from, float to, bool isLast)
    {
        if (Clip.Events.Count == 0 || from == to) return;
        // one at the very end of a round is found from the next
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
