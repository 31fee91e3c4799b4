namespace Trelm.UI;

/// <summary>Calls what the cell's template asks for when the cell appears and when it is put back.</summary>
public sealed class KivuDyamicScrollItemLinkTrigger : KivuDyamicScrollItemLinkBase
{
    public EventList mInitTriggerEvent = new(), mResetEvent = new();

    public override void DoInitEffect(GameObject cell) => mInitTriggerEvent.Invoke();
    public override void DoReset(GameObject cell) => mResetEvent.Invoke();
}
