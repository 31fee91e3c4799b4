using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>
/// Pool for the instances of many templates. Keeps a certain number of unused instances, and destroys others after they have been idle for
/// a while.
/// </summary>
public abstract class LRUObjectPoolT<T> : SingletonT<T>, LRUObjectPoolI where T : LRUObjectPoolT<T>, new()
{
    readonly Dictionary<GameObject, ListT<LRUPoolMarker>.Node> m_items = new(8);
    ListT<LRUPoolMarker> m_freeItems = null!;
    int m_maxItemCount = 128, m_totalCount;

    protected LRUObjectPoolT() => GameObjectLRUMgr.Instance.Register(this);

    public Dictionary<GameObject, ListT<LRUPoolMarker>.Node> Items => m_items;
    public ListT<LRUPoolMarker> freeItems => m_freeItems;
    public int maxCount => m_maxItemCount;
    public int freeCount => m_freeItems.Count;
    public int totalCount => m_totalCount;

    public GameObject? Get(GameObject template, Transform? parent) => Get(template, parent, 0, 0f);

    /// <summary>Returns an instance, or null if the limit of its effect category is reached.</summary>
    /// <param name="categoryId">Effect category in which the instance counts, or 0 for none.</param>
    /// <param name="lifeTime">
    /// Seconds after which the instance is returned to the pool automatically. Below 0.01, this never happens.
    /// </param>
    public GameObject? Get(GameObject template, Transform? parent, int categoryId, float lifeTime)
    {
        if (GetInternal(template, parent, lifeTime, categoryId) is not { } marker) return null;
        marker.Activate();
        return marker.Object;
    }

    /// <inheritdoc cref="Get(GameObject, Transform?, int, float)"/>
    public GameObject? Get(
        GameObject template, Transform? parent, int categoryId, Vector3 position, Quaternion rotation, Vector3 scale, float lifeTime) =>
        GetInternal(template, parent, lifeTime, categoryId)?.Activate(position, rotation, scale);

    /// <summary>
    /// Ends the use of an instance, immediately or after a delay in seconds. The delay counts from the time at which the instance was
    /// activated.
    /// </summary>
    public void Release(IPoolMarker marker, float delay, bool moveOutOfCam, bool reparent)
    {
        if (marker is not LRUPoolMarker item) return;
        var isInUse = !item.isInPool && item.pool == this;
        // Unused instances are kept below the object of the manager, so without a manager there is no place for them.
        if (!isInUse || GameObjMarkerMgr.Existing is null) return;
        if (delay >= IPoolMarker.MinLifeTime)
        {
            item.ReleaseLater(delay, moveOutOfCam, reparent);
            return;
        }
        var template = item.prefab!;
        // Insert the instance behind the last unused one of the same template, so that those of one template stay together.
        var hasFreeInstance = m_items.TryGetValue(template, out var newestNode);
        item.node = hasFreeInstance ? m_freeItems.Append(newestNode, item) : m_freeItems.Push(item);
        m_items[template] = item.node;
        item.EndUse(moveOutOfCam, reparent);
    }

    /// <summary>Removes an instance that was destroyed by other code.</summary>
    public void DestroyedByUser(IPoolMarker marker) => RemoveItem((LRUPoolMarker)marker);

    /// <summary>
    /// Destroys instances that have been unused for too long, those with the shortest life time first. Keeps <see cref="maxCount"/> unused
    /// ones.
    /// </summary>
    public void Update(SortedArrayT<float, LRUPoolMarker> sortedItemCache, int maxDestroyCount)
    {
        var keptCount = ResourcesMgr.unloadAllCache ? 0 : m_maxItemCount;
        var surplusCount = freeCount - keptCount;
        if (surplusCount <= 0 || ResourcesMgr.instanceDestroyTime <= 0f) return;
        var now = Clock.GameTime;
        // Collect the expired instances. The array sorts them by their life time, because those with the shortest one are destroyed first.
        // The life time is the delay after which an instance returns to the pool automatically.
        sortedItemCache.Clear();
        for (var node = m_freeItems.Tail; node is not null; node = node.prev)
        {
            var isExpired = now - node.value.lastUsedTime > ResourcesMgr.instanceDestroyTime;
            if (isExpired) sortedItemCache.Add(node.value.lifeTime, node.value);
        }
        // Destroy them in this order, up to the limit.
        var destroyLimit = Math.Min(maxDestroyCount, surplusCount);
        var destroyCount = Math.Min(destroyLimit, sortedItemCache.Count);
        for (var i = 0; i < destroyCount; i++)
        {
            var marker = sortedItemCache[i]!;
            RemoveItem(marker);
            marker.Destroy();
        }
    }

    public void DestroyManual() => Destroy();

    /// <summary>Creates the list of unused instances. Each pool class has to call this before it is used.</summary>
    /// <param name="maxCount">Number of unused instances that are kept, however long they are idle.</param>
    /// <param name="delayDestroy">Not used.</param>
    protected void Init(int maxCount, int delayDestroy)
    {
        m_maxItemCount = maxCount;
        m_freeItems = new(2 * maxCount);
    }

    /// <summary>
    /// Returns an instance that is not active yet: an unused one, or else a new one. Returns null if the limit of the effect category is
    /// reached.
    /// </summary>
    LRUPoolMarker? GetInternal(GameObject template, Transform? parent, float lifeTime, int categoryId)
    {
        // Only instances with a life time count as effects.
        var countedCategoryId = lifeTime >= IPoolMarker.MinLifeTime ? categoryId : 0;
        // If the category is full, this call can return the marker of its oldest effect, which is then used as the new instance.
        if (!EffectCtrlMgr.Instance.CheckEffect<LRUPoolMarker>(template, parent, countedCategoryId, out var marker)) return null;
        if (marker is null) marker = GetFree(template, parent) ?? CreateNew(template, parent);
        // Store the category in the marker, which needs it to stop counting the effect at the end of its use.
        marker.categoryId = countedCategoryId;
        marker.BeginUse(lifeTime, countedCategoryId);
        return marker;
    }

    /// <summary>Takes the unused instance of a template that was released last, or returns null if there is none.</summary>
    LRUPoolMarker? GetFree(GameObject template, Transform? parent)
    {
        if (!m_items.TryGetValue(template, out var newestNode)) return null;
        var marker = newestNode.value;
        RemoveFromFreeItems(marker);
        marker.ResetPlacement(parent);
        return marker;
    }

    /// <summary>Creates an instance, and adds a reference to its template so that the template stays loaded.</summary>
    LRUPoolMarker CreateNew(GameObject template, Transform? parent)
    {
        ResourcesMgr.Instance.AddRef(template);
        var marker = GameObjMarkerMgr.CreateNew<LRUPoolMarker>(template, parent);
        marker.prefab = template;
        marker.Init(this);
        m_totalCount++;
        return marker;
    }

    /// <summary>
    /// Removes an instance from the list of unused ones. <see cref="Items"/> refers to the newest unused instance of each template. If this
    /// instance was the newest, the one that was released before it takes its place.
    /// </summary>
    void RemoveFromFreeItems(LRUPoolMarker marker)
    {
        if (marker.node is not { } node) return;
        var template = marker.prefab!;
        var isNewest = m_items.TryGetValue(template, out var newestNode) && newestNode == node;
        if (isNewest)
        {
            // Compare the references. The operator == cannot be used here, because it treats all destroyed objects as equal, and the
            // templates may be destroyed.
            if (node.prev is { } previousNode && ReferenceEquals(previousNode.value.prefab, template)) m_items[template] = previousNode;
            else m_items.Remove(template);
        }
        m_freeItems.Remove(node);
        marker.node = null;
    }

    /// <summary>Removes an instance from the pool, and releases its reference to the template.</summary>
    void RemoveItem(LRUPoolMarker marker)
    {
        RemoveFromFreeItems(marker);
        m_totalCount--;
        ResourcesMgr.Instance.Unload(marker.prefab);
    }
}
