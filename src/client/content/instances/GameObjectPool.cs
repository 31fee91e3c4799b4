using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Pool for the instances of one template.</summary>
public sealed class GameObjectPool : IGameObjPool
{
    /// <summary>Delays up to this number of seconds count as none.</summary>
    const float MinDelay = 0.001f;

    /// <summary>The unused instances. The one that was released last is at the end.</summary>
    readonly List<GameObjectPoolMarker> freeItems = new(8);

    /// <summary>The template from which instances are copied.</summary>
    public GameObject prefab { get; private set; } = null!;

    /// <summary>The same object as <see cref="prefab"/>, after it was prepared for spawning.</summary>
    public GameObject proto { get; private set; } = null!;

    /// <summary>Number of unused instances that are kept, however long they are idle.</summary>
    public int maxSize { get; private set; }

    /// <summary>Seconds after which an instance is returned to the pool automatically. Below 0.01, this never happens.</summary>
    public float itemActiveTime { get; private set; }

    public int totalItemCount { get; private set; }

    /// <summary>Game time at which an instance was last in use.</summary>
    public float lastAccessTime { get; private set; }

    /// <summary>Number of references to the pool. It is 1 as long as the pool exists.</summary>
    public int refCount { get; private set; }

    /// <summary>Effect category of the instances. Values below 1 mean none.</summary>
    public int categoryId { get; set; }

    public int freeCount => freeItems.Count;
    public int totalCount => totalItemCount;

    /// <summary>Connects the pool with its template and adds a reference to the template.</summary>
    public void InitPool(GameObject prefab, float itemActiveTime, int maxSize)
    {
        ResourcesMgr.Instance.AddRef(prefab);
        this.prefab = prefab;
        this.itemActiveTime = itemActiveTime;
        this.maxSize = maxSize;
        // GetProto prepares the template for spawning and returns it, so both properties refer to the same object.
        proto = GameObjMarkerMgr.Instance?.GetProto<GameObjectPoolMarker>(prefab, autoAdd: true) ?? prefab;
        refCount = 1;
        lastAccessTime = Clock.GameTime;
        freeItems.Clear();
    }

    /// <summary>Returns an instance, or null if the limit of its effect category is reached.</summary>
    public GameObject? Get(Transform? parent)
    {
        if (GetInternal(parent) is not { } marker) return null;
        marker.Activate();
        return marker.Object;
    }

    /// <inheritdoc cref="Get(Transform?)"/>
    public GameObject? Get(Transform? parent, Vector3 position, Quaternion rotation, Vector3 scale) =>
        GetInternal(parent)?.Activate(position, rotation, scale);

    /// <summary>Ends the use of an instance, immediately or after a delay in seconds. The delay starts with this call.</summary>
    public void Release(IPoolMarker marker, float delay, bool moveOutOfCam, bool reparent)
    {
        var isInUse = !marker.isInPool && marker.pool == this;
        // Unused instances are kept below the object of the manager, so without a manager there is no place for them.
        if (!isInUse || GameObjMarkerMgr.Existing is null) return;
        if (delay > MinDelay)
        {
            marker.lastUsedTime = Clock.GameTime;
            marker.ReleaseLater(delay, moveOutOfCam, reparent);
            return;
        }
        marker.EndUse(moveOutOfCam, reparent);
        freeItems.Add((GameObjectPoolMarker)marker);
    }

    /// <summary>Stops counting an instance that was destroyed by other code.</summary>
    public void DestroyedByUser(IPoolMarker marker)
    {
        if (marker.isInPool) freeItems.Remove((GameObjectPoolMarker)marker);
        totalItemCount--;
    }

    /// <summary>
    /// Destroys instances that have been idle for too long, but keeps <see cref="maxSize"/> of them. Returns the number of destroyed
    /// instances.
    /// </summary>
    public int Update(float time, int maxDestroyCount)
    {
        var isAnyInUse = freeItems.Count < totalItemCount;
        // GameObjectPoolMgr removes an empty pool when enough time has passed since lastAccessTime.
        if (isAnyInUse) lastAccessTime = time;
        if (ResourcesMgr.instanceDestroyTime <= 0f) return 0;
        var destroyLimit = Math.Min(maxDestroyCount, freeItems.Count - maxSize);
        var destroyedCount = 0;
        while (destroyedCount < destroyLimit)
        {
            var marker = freeItems[destroyedCount];
            // The list starts with the instance that has been idle longest, so stop at the first one that is still too young.
            var isExpired = time - marker.lastUsedTime > ResourcesMgr.instanceDestroyTime;
            if (!isExpired) break;
            marker.Destroy();
            destroyedCount++;
        }
        if (destroyedCount > 0) freeItems.RemoveRange(0, destroyedCount);
        totalItemCount -= destroyedCount;
        return destroyedCount;
    }

    /// <summary>Destroys the unused instances and releases the template.</summary>
    public void DeinitPool()
    {
        foreach (var marker in freeItems)
        {
            if (marker == null) DebugUtil.LogW($"GameObjectPool->DeinitPool: FreeItem is Null: {prefab.Name}");
            else marker.Destroy();
        }
        totalItemCount -= freeItems.Count;
        freeItems.Clear();
        // The manager lists all templates that were prepared for spawning. Remove this one from its list.
        GameObjMarkerMgr.Existing?.RemoveProto(prefab);
        ResourcesMgr.Instance.Unload(prefab);
    }

    /// <summary>
    /// Returns an instance that is not active yet: an unused one, or else a new one. Returns null if the limit of the effect category is
    /// reached.
    /// </summary>
    GameObjectPoolMarker? GetInternal(Transform? parent)
    {
        // Only instances with a life time count as effects.
        var countedCategoryId = itemActiveTime >= IPoolMarker.MinLifeTime ? categoryId : 0;
        // If the category is full, this call can return the marker of its oldest effect, which is then used as the new instance.
        if (!EffectCtrlMgr.Instance.CheckEffect<GameObjectPoolMarker>(proto, parent, countedCategoryId, out var marker)) return null;
        if (marker is null) marker = GetFree(parent) ?? CreateNew(parent);
        marker.BeginUse(itemActiveTime, countedCategoryId);
        return marker;
    }

    /// <summary>Takes the unused instance that was released last, or returns null if there is none.</summary>
    GameObjectPoolMarker? GetFree(Transform? parent)
    {
        if (freeItems.Count == 0) return null;
        var marker = freeItems[^1];
        freeItems.RemoveAt(freeItems.Count - 1);
        marker.ResetPlacement(parent);
        return marker;
    }

    GameObjectPoolMarker CreateNew(Transform? parent)
    {
        var marker = GameObjMarkerMgr.CreateNew<GameObjectPoolMarker>(prefab, parent);
        marker.Init(this);
        totalItemCount++;
        return marker;
    }
}
