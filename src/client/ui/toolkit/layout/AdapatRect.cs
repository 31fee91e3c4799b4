namespace Trelm.UI;

/// <summary>What a notch takes from the four sides of the screen, in pixels.</summary>
public sealed class AdapatRect
{
    public int left, right, top, bottom;
}
