namespace Trelm.UI;

/// <summary>Size of the area that the notch covers at each side of the screen, in pixels. The device stores it in this form.</summary>
public sealed class AdapatRect
{
    public int left, right, top, bottom;
}
