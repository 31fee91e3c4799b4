namespace Trelm.UI;

/// <summary>
/// Base class of animations that move a value from one end to the other over time. The component is enabled only while it runs.
/// </summary>
public abstract class Tween : Component
{
    public enum Style { Once, Loop, PingPong }

    public float duration = 1f;

    /// <summary>Seconds to wait before the animation starts.</summary>
    public float delay;

    public Style style;

    /// <summary>Maps the progress to the position between the two ends. An empty curve means constant speed.</summary>
    public Curve animationCurve = new();

    /// <summary>Keeps the animation running while the game is paused.</summary>
    public bool runsWhilePaused = true;

    public EventList onEnd = new();

    float waited;
    bool backward;

    /// <summary>Progress of the animation, from 0 to 1.</summary>
    public float progress { get; set; }

    /// <summary>Starts the animation from its current progress, forward or backward.</summary>
    public void Play(bool forward)
    {
        backward = !forward;
        Enabled = true;
        Advance(0f);
    }

    public void PlayToEnd() => Play(true);

    /// <summary>Sets the value back to where the animation started, and restarts the delay.</summary>
    public void ResetToBeginning()
    {
        waited = 0f;
        progress = backward ? 1f : 0f;
        Sample();
    }

    /// <summary>Sets the animated value. The factor is 0 at one end and 1 at the other. A curve can make it go beyond both.</summary>
    protected abstract void Apply(float factor);

    protected override void OnFrame() => Advance(runsWhilePaused ? Clock.UnscaledDelta : Clock.Delta);

    void Advance(float seconds)
    {
        if (waited < delay)
        {
            waited += seconds;
            if (waited < delay) return;
            seconds = waited - delay;
        }
        var step = duration > 0f ? seconds / duration : 1f;
        progress += backward ? -step : step;
        if (style == Style.Once && (backward ? progress <= 0f : progress >= 1f) && seconds > 0f)
        {
            progress = backward ? 0f : 1f;
            Sample();
            Enabled = false;
            onEnd.Invoke();
            return;
        }
        if (style == Style.Loop) progress = progress is >= 0f and <= 1f ? progress : Maths.Repeat(progress, 1f);
        else if (style == Style.PingPong && progress is < 0f or > 1f)
        {
            backward = progress > 1f;
            progress = Maths.Clamp01(backward ? 2f - progress : -progress);
        }
        Sample();
    }

    void Sample()
    {
        var factor = Maths.Clamp01(progress);
        Apply(animationCurve.Count > 0 ? animationCurve.Evaluate(factor) : factor);
    }
}
