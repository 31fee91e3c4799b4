namespace Trelm.UI;

/// <summary>Calls what its template asks for each time the object is shown. The first time, what lies below it is not created yet.</summary>
public sealed class EnableTrigger : Component
{
    public EventList events = new();

    protected override void OnEnabled() => events.Invoke();
}
