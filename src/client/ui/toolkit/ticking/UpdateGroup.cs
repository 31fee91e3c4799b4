using Trelm.Foundation;

namespace Trelm.UI.Kivu;

/// <summary>Components ticked together, in the order in which they were enabled.</summary>
public class UpdateGroup : AdvancedList<Updatable>
{
    bool isTicking;

    public void Register(Updatable item) => Add(item);

    /// <summary>During a tick the place only empties, so that nobody behind it is left out.</summary>
    public void UnRegister(Updatable item)
    {
        if (isTicking) RemoveDelay(item);
        else Remove(item);
        item.idxInGroup = -1;
    }

    public virtual void Tick() { }
    public virtual void LateTick() { }

    private protected void Walk(Action<Updatable> tick)
    {
        isTicking = true;
        for (var i = 0; i < Count; i++)
        {
            if (this[i] is not { } item) continue;
            // one that fails must not stop the others
            try { tick(item); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        isTicking = false;
        FinishRemoveDelay();
    }

    protected override void SetItemIndex(Updatable item, int idx) => item.idxInGroup = idx;
    protected override int GetItemIndex(Updatable item) => item.idxInGroup;
}
