namespace Trelm.Battle;

/// <summary>A piece that moves its object along curves, after a delay and within a duration.</summary>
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

    /// <param name="time">1 at the end of the duration; beyond it the curves decide.</param>
    protected abstract void Move(float time);
}
