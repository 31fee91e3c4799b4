namespace Trelm.Engine;

/// <summary>A component that learns when another trigger begins and ceases to overlap the one on its object.</summary>
public interface ITriggered
{
    void OnTriggerEnter(Collider other);

    /// <param name="other">May have been switched off or destroyed meanwhile.</param>
    void OnTriggerExit(Collider other);
}
