namespace Trelm.UI;

/// <summary>The sizes of several notches, in the form in which they are read from JSON.</summary>
public sealed class ListRect
{
    public AdapatRect[] listRects = [];
}
