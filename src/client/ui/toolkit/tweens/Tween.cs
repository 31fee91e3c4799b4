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

    /// <summary>Seconds of the delay that have passed.</summary>
    float waitedSeconds;
    bool isBackward;

    /// <summary>Progress of the animation, from 0 to 1.</summary>
    public float progress { get; set; }

    /// <summary>Starts the animation from its current progress, forward or backward.</summary>
    public void Play(bool forward)
    {
        isBackward = !forward;
        Enabled = true;
        Advance(0f);
    }

    /// <summary>Starts the animation forward, from its current progress.</summary>
    public void PlayToEnd() => Play(forward: true);

    /// <summary>Sets the value back to where the animation started, and restarts the delay.</summary>
    public void ResetToBeginning()
    {
        waitedSeconds = 0f;
        progress = isBackward ? 1f : 0f;
        ApplyProgress();
    }

    /// <summary>Sets the animated value. The factor is 0 at one end and 1 at the other. A curve can make it go beyond both.</summary>
    protected abstract void Apply(float factor);

    protected override void OnFrame() => Advance(runsWhilePaused ? Clock.UnscaledDelta : Clock.Delta);

    /// <summary>Moves the animation forward by a time, and ends, repeats or reverses it when it has reached its end.</summary>
    void Advance(float seconds)
    {
        if (waitedSeconds < delay)
        {
            waitedSeconds += seconds;
            if (waitedSeconds < delay) return;
            // The delay has ended within this frame, so only the rest of the time counts for the animation.
            seconds = waitedSeconds - delay;
        }
        var step = duration > 0f ? seconds / duration : 1f;
        progress += isBackward ? -step : step;
        var hasReachedEnd = isBackward ? progress <= 0f : progress >= 1f;
        // Play calls this method with 0 seconds to show the first value. This never ends the animation, so onEnd is only called in a frame.
        if (style == Style.Once && hasReachedEnd && seconds > 0f)
        {
            progress = isBackward ? 0f : 1f;
            ApplyProgress();
            Enabled = false;
            onEnd.Invoke();
            return;
        }
        var isOutside = progress is < 0f or > 1f;
        if (style == Style.Loop && isOutside) progress = Maths.Repeat(progress, 1f);
        if (style == Style.PingPong && isOutside)
        {
            // Turn around at the end, and go back by as much as the progress went too far.
            isBackward = progress > 1f;
            progress = Maths.Clamp01(isBackward ? 2f - progress : -progress);
        }
        ApplyProgress();
    }

    /// <summary>Sets the animated value to the current progress.</summary>
    void ApplyProgress()
    {
        var factor = Maths.Clamp01(progress);
        Apply(animationCurve.Count > 0 ? animationCurve.Evaluate(factor) : factor);
    }
}
