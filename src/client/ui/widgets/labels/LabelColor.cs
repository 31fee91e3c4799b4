namespace Trelm.UI;

/// <summary>Switches its label between two colours, as controls and clips tell it.</summary>
public sealed class LabelColor : Component
{
    public Color defaultColor = Color.White, hightlightColor = Color.White;

    UILabel? label;
    bool isOn;

    public void Hightlight(bool on)
    {
        isOn = on;
        if (!label.IsAlive()) label = Get<UILabel>();
        if (label.IsAlive()) label.color = on ? hightlightColor : defaultColor;
    }

    // a switch may have told it before
    protected override void OnStarted() => Hightlight(isOn);
}
