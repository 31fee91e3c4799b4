using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>A pool that many templates share.</summary>
public interface LRUObjectPoolI : IGameObjPool
{
    /// <summary>The newest free instance of each template that has one.</summary>
    Dictionary<GameObject, ListT<LRUPoolMarker>.Node> Items { get; }

    /// <summary>The free instances; those of one template lie side by side, the newest last.</summary>
    ListT<LRUPoolMarker> freeItems { get; }

    /// <summary>Free instances that stay however long they idle.</summary>
    int maxCount { get; }

    /// <summary>Destroys a few of the instances that idle for too long.</summary>
    /// <param name="sortedItemCache">Room to sort in, shared by the pools.</param>
    void Update(SortedArrayT<float, LRUPoolMarker> sortedItemCache, int maxDestroyCount);

    /// <summary>Ends this pool; the next use makes another.</summary>
    void DestroyManual();
}
