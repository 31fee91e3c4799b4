namespace Trelm.UI;

/// <summary>
/// Calls the methods that are listed in <see cref="events"/> each time the object becomes active. At the first call, the components of the
/// object's children have not been initialised yet.
/// </summary>
public sealed class EnableTrigger : Component
{
    public EventList events = new();

    protected override void OnEnabled() => events.Invoke();
}
