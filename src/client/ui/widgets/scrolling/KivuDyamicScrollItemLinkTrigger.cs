namespace Trelm.UI;

/// <summary>Calls methods that are listed in the template of the cell, when the list's entrance effect shows or resets the cell.</summary>
public sealed class KivuDyamicScrollItemLinkTrigger : KivuDyamicScrollItemLinkBase
{
    public EventList mInitTriggerEvent = new(), mResetEvent = new();

    public override void DoInitEffect(GameObject cell) => mInitTriggerEvent.Invoke();
    public override void DoReset(GameObject cell) => mResetEvent.Invoke();
}
