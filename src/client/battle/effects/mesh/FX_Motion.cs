namespace Trelm.Battle;

/// <summary>
/// Base class for parts of effects that move, turn or scale their object along curves. The movement begins after a delay.
/// </summary>
public abstract class FX_Motion : FX_Component
{
    /// <summary>Seconds until the movement begins.</summary>
    public float Delay;

    /// <summary>Seconds that the movement takes. With 0, the object jumps to the end.</summary>
    public float Duration;

    /// <summary>Seconds until the movement begins, counted down from <see cref="Delay"/>.</summary>
    float m_Delay;

    public override void Init()
    {
        base.Init();
        m_Delay = Delay;
    }

    /// <summary>Counts down the delay, and then moves the object.</summary>
    protected override void OnFrame()
    {
        if (isStoped) return;
        var delta = deltaTime;
        m_Delay -= delta;
        if (m_Delay > 0f) return;
        elapsedTime += delta;
        Move(Duration <= 0f ? 1f : elapsedTime / Duration);
    }

    /// <summary>Puts the object where it belongs at a point in time.</summary>
    /// <param name="time">
    /// 0 at the start of the movement and 1 at its end. The time continues to grow after that, and the curves define what happens then.
    /// </param>
    protected abstract void Move(float time);
}
