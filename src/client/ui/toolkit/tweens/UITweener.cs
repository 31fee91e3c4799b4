namespace Trelm.UI;

/// <summary>Moves a value from one end to the other over time. The component is enabled exactly while it runs.</summary>
public abstract class UITweener : Component
{
    public enum Style { Once, Loop, PingPong }

    public float duration = 1f;

    /// <summary>Seconds before the first step.</summary>
    public float delay;

    public Style style;

    /// <summary>Bends the way; a straight line where it is empty.</summary>
    public Curve animationCurve = new();

    /// <summary>Runs on while the game time stands still.</summary>
    public bool ignoreTimeScale = true;

    public EventList onFinished = new();

    float waited;
    bool backward;

    /// <summary>How far it has come, 0 to 1.</summary>
    public float tweenFactor { get; set; }

    /// <summary>Goes on from where the value stands now.</summary>
    public void Play(bool forward)
    {
        backward = !forward;
        Enabled = true;
        Advance(0f);
    }

    public void PlayForward() => Play(true);
    public void PlayReverse() => Play(false);

    /// <summary>Puts the value back to where the play began; the delay counts again.</summary>
    public void ResetToBeginning()
    {
        waited = 0f;
        tweenFactor = backward ? 1f : 0f;
        Sample();
    }

    /// <summary>Sets the value for a factor from 0 to 1, which a curve may carry beyond.</summary>
    protected abstract void Apply(float factor);

    protected override void OnFrame() => Advance(ignoreTimeScale ? Clock.UnscaledDelta : Clock.Delta);

    void Advance(float seconds)
    {
        if (waited < delay)
        {
            waited += seconds;
            if (waited < delay) return;
            seconds = waited - delay;
        }
        var step = duration > 0f ? seconds / duration : 1f;
        tweenFactor += backward ? -step : step;
        if (style == Style.Once && (backward ? tweenFactor <= 0f : tweenFactor >= 1f) && seconds > 0f)
        {
            tweenFactor = backward ? 0f : 1f;
            Sample();
            Enabled = false;
            onFinished.Invoke();
            return;
        }
        if (style == Style.Loop) tweenFactor = tweenFactor is >= 0f and <= 1f ? tweenFactor : Maths.Repeat(tweenFactor, 1f);
        else if (style == Style.PingPong && tweenFactor is < 0f or > 1f)
        {
            backward = tweenFactor > 1f;
            tweenFactor = Maths.Clamp01(backward ? 2f - tweenFactor : -tweenFactor);
        }
        Sample();
    }

    void Sample()
    {
        var factor = Maths.Clamp01(tweenFactor);
        Apply(animationCurve.Count > 0 ? animationCurve.Evaluate(factor) : factor);
    }
}
