namespace Trelm.UI;

/// <summary>
/// Base class of components on the cells of a list. They react when the entrance effect of the list shows or hides the cell.
/// </summary>
public abstract class KivuDyamicScrollItemLinkBase : Component
{
    /// <summary>Called when the entrance effect shows the cell.</summary>
    public virtual void DoInitEffect(GameObject cell) { }

    /// <summary>Called when the entrance effect hides the cell at first, and when the effect is stopped before its end.</summary>
    public virtual void DoReset(GameObject cell) { }
}
