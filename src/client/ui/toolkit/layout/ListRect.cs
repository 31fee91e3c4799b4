namespace Trelm.UI;

/// <summary>Holds several notch records, for reading them from JSON.</summary>
public sealed class ListRect
{
    public AdapatRect[] listRects = [];
}
