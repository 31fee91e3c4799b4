namespace Trelm.Foundation;

/// <summary>Raises an event some seconds after each time it is enabled.</summary>
public sealed class DelayTrigger : Component
{
    /// <summary>Seconds of game time.</summary>
    public float delay = 1f;

    public EventList @event = new();

    protected override void OnEnabled() => Run(Trigger());

    IEnumerator<Wait> Trigger()
    {
        yield return Wait.Seconds(delay);
        @event.Invoke();
    }
}
