using Trelm.Foundation;

namespace Trelm.UI.Kivu;

/// <summary>A group of components that are ticked together, in the order in which they were enabled.</summary>
public class UpdateGroup : AdvancedList<Updatable>
{
    bool isTicking;

    public void Register(Updatable item) => Add(item);

    /// <summary>
    /// Removes a component. During a tick its slot is only emptied, because closing the gap would make the loop skip the next component.
    /// </summary>
    public void UnRegister(Updatable item)
    {
        if (isTicking) RemoveDelay(item);
        else Remove(item);
        item.idxInGroup = -1;
    }

    public virtual void Tick() { }
    public virtual void LateTick() { }

    /// <summary>Calls a method of all components in the group. Components that are added during these calls are included.</summary>
    private protected void TickAll(Action<Updatable> tick)
    {
        isTicking = true;
        for (var i = 0; i < Count; i++)
        {
            if (this[i] is not { } item) continue;
            // An exception in one component must not stop the others.
            try { tick(item); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        isTicking = false;
        // Close the gaps that components have left when they were removed during the tick.
        FinishRemoveDelay();
    }

    protected override void SetItemIndex(Updatable item, int idx) => item.idxInGroup = idx;
    protected override int GetItemIndex(Updatable item) => item.idxInGroup;
}
