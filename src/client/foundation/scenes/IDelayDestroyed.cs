namespace Trelm.Foundation;

/// <summary>An object that stays on the map for a while after its end.</summary>
public interface IDelayDestroyed
{
    void OnDelayDestroyed();
    void OnDelayHided();
    void OnDelayDestroyUpdate();
}
