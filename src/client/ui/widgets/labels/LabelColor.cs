namespace Trelm.UI;

/// <summary>
/// Switches the label of its object between a normal and a highlight colour. Controls and animation clips call <see cref="Hightlight"/>.
/// </summary>
public sealed class LabelColor : Component
{
    public Color defaultColor = Color.White, hightlightColor = Color.White;

    UILabel? label;
    bool isOn;

    /// <summary>Shows the highlight colour (true) or the normal colour (false).</summary>
    public void Hightlight(bool on)
    {
        isOn = on;
        if (!label.IsAlive()) label = Get<UILabel>();
        if (label.IsAlive()) label.color = on ? hightlightColor : defaultColor;
    }

    /// <summary>Shows the normal colour, unless the label was highlighted before its first frame.</summary>
    protected override void OnStarted() => Hightlight(isOn);
}
