namespace Trelm.UI;

/// <summary>The sizes of several notches, which are parts of the screen that the device covers, for example with its camera.</summary>
public sealed class ListRect
{
    public AdapatRect[] listRects = [];
}
