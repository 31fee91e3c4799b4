namespace Trelm.Foundation;

/// <summary>An object that stays on the map for a while after its end, such as a troop or a building.</summary>
public interface IDelayDestroyed
{
    /// <summary>Called when the object is finally removed from the map.</summary>
    void OnDelayDestroyed();

    /// <summary>Not called by the client.</summary>
    void OnDelayHided();

    /// <summary>Updates the object while it waits for its removal. Not called by the client.</summary>
    void OnDelayDestroyUpdate();
}
