namespace Trelm.UI;

/// <summary>Stores a child count for scripts. The client itself does not use it.</summary>
public sealed class UIPanelChildCount : Component
{
    [Exposed] public int ChildCount;
}
