namespace Trelm.Content;

/// <summary>A pool of scene objects.</summary>
public interface IGameObjPool
{
    /// <summary>Instances that lie free.</summary>
    int freeCount { get; }

    /// <summary>Instances made and not destroyed.</summary>
    int totalCount { get; }

    /// <summary>Takes an instance back, at once or after some seconds.</summary>
    /// <param name="moveOutOfCam">Moves it far away instead of deactivating it.</param>
    /// <param name="reparent">Moves it below the root of parked instances.</param>
    void Release(IPoolMarker marker, float delay, bool moveOutOfCam, bool reparent);

    /// <summary>Forgets an instance that somebody else has destroyed.</summary>
    void DestroyedByUser(IPoolMarker marker);
}
