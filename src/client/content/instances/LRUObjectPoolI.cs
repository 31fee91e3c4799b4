using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>
/// A pool for the instances of many templates. LRU stands for "least recently used": instances that were unused for a while are destroyed.
/// </summary>
public interface LRUObjectPoolI : IGameObjPool
{
    /// <summary>For each template with unused instances, the most recently released one, as a node of <see cref="freeItems"/>.</summary>
    Dictionary<GameObject, ListT<LRUPoolMarker>.Node> Items { get; }

    /// <summary>
    /// All unused instances. Those of one template are next to each other, and the most recently released is the last of them.
    /// </summary>
    ListT<LRUPoolMarker> freeItems { get; }

    /// <summary>Number of unused instances that are kept, however long they are idle.</summary>
    int maxCount { get; }

    /// <summary>Destroys some of the instances that have been idle for too long.</summary>
    /// <param name="sortedItemCache">Buffer for sorting. All pools share it, so that sorting allocates no memory.</param>
    void Update(SortedArrayT<float, LRUPoolMarker> sortedItemCache, int maxDestroyCount);

    /// <summary>Destroys this pool. The next use creates a new one.</summary>
    void DestroyManual();
}
