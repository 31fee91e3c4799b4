namespace Trelm.UI;

/// <summary>On a list's cell: hears of the entrance of the cell.</summary>
public abstract class KivuDyamicScrollItemLinkBase : Component
{
    /// <summary>The cell appears.</summary>
    public virtual void DoInitEffect(GameObject cell) { }

    /// <summary>The cell waits for its turn, or the entrance was broken off.</summary>
    public virtual void DoReset(GameObject cell) { }
}
