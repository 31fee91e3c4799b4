namespace Trelm.UI;

/// <summary>Animates the colour of the object's widget.</summary>
public sealed class TintTween : Tween
{
    public Color from = Color.White, to = Color.White;

    protected override void Apply(float factor)
    {
        if (Get<Widget>() is { } widget) widget.color = Color.Lerp(from, to, factor);
    }
}
