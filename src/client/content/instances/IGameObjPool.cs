namespace Trelm.Content;

/// <summary>A pool of scene objects.</summary>
public interface IGameObjPool
{
    /// <summary>Number of unused instances.</summary>
    int freeCount { get; }

    /// <summary>Number of all instances, used and unused.</summary>
    int totalCount { get; }

    /// <summary>Returns an instance to the pool, immediately or after a delay in seconds.</summary>
    /// <param name="moveOutOfCam">Moves the instance far away instead of deactivating it.</param>
    /// <param name="reparent">Moves the instance below the common parent of unused instances.</param>
    void Release(IPoolMarker marker, float delay, bool moveOutOfCam, bool reparent);

    /// <summary>Removes an instance that was destroyed by other code.</summary>
    void DestroyedByUser(IPoolMarker marker);
}
