namespace Trelm.UI;

/// <summary>The stored form of several notch records.</summary>
public sealed class ListRect
{
    public AdapatRect[] listRects = [];
}
