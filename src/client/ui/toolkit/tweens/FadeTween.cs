namespace Trelm.UI;

/// <summary>Fades the object's widget or panel.</summary>
public sealed class FadeTween : Tween
{
    public float from = 1f, to = 1f;

    protected override void Apply(float factor)
    {
        if (Get<AnchoredRect>() is { } rect) rect.alpha = Maths.Clamp01(Maths.LerpUnclamped(from, to, factor));
    }
}
