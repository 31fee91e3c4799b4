using Trelm.Foundation;

namespace Trelm.Hexagons;

/// <summary>
/// A group of components that are ticked one after the other, in the order in which they were enabled. Components can join and leave while
/// the group is ticked. If a component leaves, the one after it can miss this tick.
/// </summary>
public class UpdateGroup : AdvancedList<Updatable>
{
    public void Register(Updatable u)
    {
        // Scripts can call OnEnable on a component that is already enabled, so do not add it twice.
        if (IndexOf(u) < 0) Add(u);
    }

    public void UnRegister(Updatable u) => Remove(u);

    public virtual void Tick()
    {
        for (var i = 0; i < size; i++)
        {
            try { buffer[i]!.Tick(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    public virtual void LateTick()
    {
        for (var i = 0; i < size; i++)
        {
            try { buffer[i]!.LateTick(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    protected override void SetItemIndex(Updatable item, int idx) => item.idxInGroup = idx;
    protected override int GetItemIndex(Updatable item) => item.idxInGroup;
}
