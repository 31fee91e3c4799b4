namespace Trelm.Foundation;

/// <summary>What stays on the map for a while after its end.</summary>
public interface IDelayDestroyed
{
    void OnDelayDestroyed();
    void OnDelayHided();
    void OnDelayDestroyUpdate();
}
