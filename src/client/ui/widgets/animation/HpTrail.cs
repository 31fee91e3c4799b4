namespace Trelm.UI;

/// <summary>A bar behind the bar of hit points that sinks after it, so that one sees what was lost.</summary>
public sealed class HpTrail : Component
{
    const float Equal = 0.00001f;

    public UIImage? targetHp;

    /// <summary>The share of the bar in a second.</summary>
    public float speed = 0.5f;

    UIImage? hp;

    protected override void OnStarted() => hp = Get<UIImage>();

    protected override void OnFrame()
    {
        if (!hp.IsAlive() || !targetHp.IsAlive()) return;
        var shown = targetHp.fillAmount;
        if (hp.fillAmount > shown + Equal) hp.fillAmount = MathF.Max(hp.fillAmount - speed * Clock.Delta, shown);
        else if (hp.fillAmount < shown - Equal) hp.fillAmount = shown;
    }
}
