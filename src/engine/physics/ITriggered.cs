namespace Trelm.Engine;

/// <summary>A component that is told when other triggers begin and stop overlapping the trigger on its object.</summary>
public interface ITriggered
{
    void OnTriggerEnter(Collider other);

    /// <param name="other">The other trigger, which may be inactive or destroyed by now.</param>
    void OnTriggerExit(Collider other);
}
