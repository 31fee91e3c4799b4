namespace Trelm.Engine;

/// <summary>A component that is called when other triggers begin and stop overlapping the trigger on its object.</summary>
public interface ITriggered
{
    /// <summary>Called when an overlap begins.</summary>
    void OnTriggerEnter(Collider other);

    /// <summary>Called when an overlap has ended.</summary>
    /// <param name="other">The other trigger, which may be inactive or destroyed by now.</param>
    void OnTriggerExit(Collider other);
}
