namespace Trelm.UI;

/// <summary>
/// Calls the methods that are listed in its two fields, when the entrance effect of the list shows or resets the cell. The template of the
/// cell defines these lists.
/// </summary>
public sealed class KivuDyamicScrollItemLinkTrigger : KivuDyamicScrollItemLinkBase
{
    public EventList mInitTriggerEvent = new(), mResetEvent = new();

    public override void DoInitEffect(GameObject cell) => mInitTriggerEvent.Invoke();
    public override void DoReset(GameObject cell) => mResetEvent.Invoke();
}
