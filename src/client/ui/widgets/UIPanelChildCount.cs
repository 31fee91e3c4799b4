namespace Trelm.UI;

/// <summary>Holds a number of children for the scripts.</summary>
public sealed class UIPanelChildCount : Component
{
    [Exposed] public int ChildCount;
}
