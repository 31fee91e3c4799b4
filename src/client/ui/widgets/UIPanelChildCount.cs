namespace Trelm.UI;

/// <summary>Stores a number of children that scripts set and read.</summary>
public sealed class UIPanelChildCount : Component
{
    [Exposed] public int ChildCount;
}
