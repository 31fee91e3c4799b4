namespace Trelm.UI;

/// <summary>Switches its label between two colours, as controls and clips tell it.</summary>
public sealed class LabelColor : Component
{
    public Color defaultColor = Color.White, hightlightColor = Color.White;

    UILabel? label;

    public void Hightlight(bool on)
    {
        if (!label.IsAlive()) label = Get<UILabel>();
        if (label.IsAlive()) label.color = on ? hightlightColor : defaultColor;
    }

    protected override void OnStarted() => Hightlight(false);
}
