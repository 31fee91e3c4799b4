namespace Trelm.Foundation;

/// <summary>Raises an event with a delay, each time that the component is enabled.</summary>
public sealed class DelayTrigger : Component
{
    /// <summary>Delay in seconds of game time.</summary>
    public float delay = 1f;

    public EventList @event = new();

    protected override void OnEnabled() => Run(Trigger());

    IEnumerator<Wait> Trigger()
    {
        yield return Wait.Seconds(delay);
        @event.Invoke();
    }
}
