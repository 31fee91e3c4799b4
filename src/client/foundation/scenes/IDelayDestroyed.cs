namespace Trelm.Foundation;

/// <summary>Something on the map that takes its time to go.</summary>
public interface IDelayDestroyed
{
    void OnDelayDestroyed();
}
