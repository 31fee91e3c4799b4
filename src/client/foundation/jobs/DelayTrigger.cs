namespace Trelm.Foundation;

/// <summary>Raises an event some time after the component is enabled, each time that it is enabled.</summary>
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
