namespace Trelm.Battle;

/// <summary>
/// Base class for parts of effects that move, turn or scale their object along curves. The movement begins after a delay.
/// </summary>
public abstract class FX_Motion : FX_Component
{
    public float Delay, Duration;

    float m_Delay;

    public override void Init()
    {
        base.Init();
        m_Delay = Delay;
    }

    protected override void OnFrame()
    {
        if (isStoped) return;
        var delta = deltaTime;
        m_Delay -= delta;
        if (m_Delay > 0f) return;
        elapsedTime += delta;
        Move(Duration <= 0f ? 1f : elapsedTime / Duration);
    }

    /// <summary>Applies the movement for a point in time.</summary>
    /// <param name="time">
    /// 0 at the start and 1 at the end of the duration. It continues to grow after that, where the curves define what happens.
    /// </param>
    protected abstract void Move(float time);
}
