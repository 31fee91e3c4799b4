namespace Trelm.UI;

/// <summary>
/// A second hit point bar behind the real one. It shrinks slowly after a loss, so that the player sees how much was lost.
/// </summary>
public sealed class HpTrail : Component
{
    /// <summary>Smaller differences between the two bars are ignored.</summary>
    const float Tolerance = 0.00001f;

    /// <summary>The bar with the real hit points, which this bar follows.</summary>
    public UIImage? targetHp;

    /// <summary>Fraction of the whole bar by which this bar shrinks per second.</summary>
    public float speed = 0.5f;

    UIImage? hp;

    protected override void OnStarted() => hp = Get<UIImage>();

    protected override void OnFrame()
    {
        if (!hp.IsAlive() || !targetHp.IsAlive()) return;
        var target = targetHp.fillAmount;
        // After a loss, this bar shrinks slowly. When the hit points rise, it follows at once.
        if (hp.fillAmount > target + Tolerance) hp.fillAmount = MathF.Max(hp.fillAmount - speed * Clock.Delta, target);
        else if (hp.fillAmount < target - Tolerance) hp.fillAmount = target;
    }
}
