namespace Trelm.UI;

/// <summary>Animates the alpha of the object's widget and panel.</summary>
public sealed class FadeTween : Tween
{
    public float from = 1f, to = 1f;

    protected override void Apply(float factor)
    {
        var alpha = Maths.Clamp01(Maths.LerpUnclamped(from, to, factor));
        if (Get<WidgetPanel>() is { } panel) panel.alpha = alpha;
        if (Get<Widget>() is { } widget) widget.alpha = alpha;
    }
}
