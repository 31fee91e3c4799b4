namespace Trelm.UI;

/// <summary>On a child of a grid: starts the child's own entrance when its turn has come.</summary>
public sealed class UIGridAdvanceEffectTrigger : Component
{
    public EventList mInitTriggerEvent = new();

    public void DoInitEffect() => mInitTriggerEvent.Invoke();
}
