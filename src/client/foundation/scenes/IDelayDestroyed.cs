namespace Trelm.Foundation;

/// <summary>An object that stays on the map for a while after its end, such as a troop or a building.</summary>
public interface IDelayDestroyed
{
    void OnDelayDestroyed();
    void OnDelayHided();
    void OnDelayDestroyUpdate();
}
