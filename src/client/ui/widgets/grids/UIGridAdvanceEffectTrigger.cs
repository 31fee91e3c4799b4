namespace Trelm.UI;

/// <summary>
/// Starts the entrance animation of a grid's child. <see cref="UIGridFadeInAdvanceEffect"/> looks for this component on each child that it
/// shows.
/// </summary>
public sealed class UIGridAdvanceEffectTrigger : Component
{
    public EventList mInitTriggerEvent = new();

    public void DoInitEffect() => mInitTriggerEvent.Invoke();
}
