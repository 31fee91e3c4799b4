namespace Trelm.UI;

/// <summary>Changes the colour of the object's widget.</summary>
public sealed class TweenColor : UITweener
{
    public Color from = Color.White, to = Color.White;

    protected override void Apply(float factor)
    {
        if (Get<UIWidget>() is { } widget) widget.color = Color.Lerp(from, to, factor);
    }
}
