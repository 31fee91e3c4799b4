using Trelm.Foundation;

namespace Trelm.Hexagons;

/// <summary>Components that are ticked one after the other, in the order of enabling. Members may come and go during a pass.</summary>
public class UpdateGroup : AdvancedList<Updatable>
{
    public void Register(Updatable u)
    {
        // a script may enable what is enabled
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
