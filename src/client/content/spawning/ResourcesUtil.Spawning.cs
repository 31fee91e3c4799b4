using Trelm.Foundation;

namespace Trelm.Content;

public static partial class ResourcesUtil
{
    /// <summary>Spawns an instance without a pool. It is destroyed when it is released.</summary>
    [Exposed]
    public static GameObject? SpawnGameObj(string? assetPath, Transform? parent) =>
        SpawnInternal(LoadTemplate(assetPath ?? ""), parent, (int)EPoolType.None, lifeTime: -1f, maxSize: 0, category: 0);

    /// <summary>
    /// Spawns an instance of a resource. Returns null if the id is unknown, the template cannot be loaded, or the effect limit is reached.
    /// </summary>
    [Exposed]
    public static GameObject? SpawnFromResId(string? resId, Transform? parent)
    {
        if (FindRecord(resId) is not { } record) return null;
        var template = LoadTemplate(record.resPath);
        return SpawnInternal(template, parent, record.poolType, record.resLifeTime, record.maxPoolSize, record.category);
    }

    /// <summary>Spawns an instance of a resource. It is placed in the world before it is activated.</summary>
    [Exposed]
    public static GameObject? SpawnFromResId(string? resId, Transform? parent, Vector3 position, Quaternion rotation, Vector3 scale)
    {
        if (FindRecord(resId) is not { } record) return null;
        var template = LoadTemplate(record.resPath);
        return SpawnInternal(
            template, parent, record.poolType, record.maxPoolSize, record.category, position, rotation, scale, record.resLifeTime);
    }

    [Exposed]
    public static GameObject? SpawnFromResId(string? resId, Transform? parent, Vector3 position, Vector3 rotation, Vector3 scale) =>
        SpawnFromResId(resId, parent, position, Rotation.Euler(rotation), scale);

    /// <summary>
    /// Spawns an instance of a template, using a pool of the given type. Returns null if the template is missing, or if the limit of the
    /// effect category is reached.
    /// </summary>
    /// <param name="poolType">A value of <see cref="EPoolType"/>. Unknown values stand for None.</param>
    /// <param name="lifeTime">
    /// Seconds after which the instance is released automatically. Below 0.01, this never happens. Not used without a pool.
    /// </param>
    /// <param name="maxSize">Number of unused instances that a new pool for a single template keeps.</param>
    /// <param name="category">Effect category that limits the number of instances. 0 or less means none. Not used without a pool.</param>
    public static GameObject? SpawnInternal(
        GameObject? template, Transform? parent, int poolType, float lifeTime, int maxSize, int category)
    {
        if (template == null) return null;
        AddSpawnToPerformanceReport();
        return (EPoolType)poolType switch
        {
            EPoolType.GameObjPool => GameObjectPoolMgr.Instance.CreatePool(template, lifeTime, maxSize, category).Get(parent),
            EPoolType.NormalLRU => NormalLRUMgr.Instance.Get(template, parent, category, lifeTime),
            EPoolType.EffectLRU => EffectLRUMgr.Instance.Get(template, parent, category, lifeTime),
            EPoolType.UILRU => UILRUMgr.Instance.Get(template, parent, category, lifeTime),
            _ => PoolMarker.Spawn(template, parent),
        };
    }

    /// <summary>Works like the other version, but places the instance in the world before it is activated.</summary>
    /// <inheritdoc cref="SpawnInternal(GameObject?, Transform?, int, float, int, int)"/>
    public static GameObject? SpawnInternal(
        GameObject? template, Transform? parent, int poolType, int maxSize, int category,
        Vector3 position, Quaternion rotation, Vector3 scale, float lifeTime)
    {
        if (template == null) return null;
        AddSpawnToPerformanceReport();
        return (EPoolType)poolType switch
        {
            EPoolType.GameObjPool =>
                GameObjectPoolMgr.Instance.CreatePool(template, lifeTime, maxSize, category).Get(parent, position, rotation, scale),
            EPoolType.NormalLRU => NormalLRUMgr.Instance.Get(template, parent, category, position, rotation, scale, lifeTime),
            EPoolType.EffectLRU => EffectLRUMgr.Instance.Get(template, parent, category, position, rotation, scale, lifeTime),
            EPoolType.UILRU => UILRUMgr.Instance.Get(template, parent, category, position, rotation, scale, lifeTime),
            _ => PoolMarker.Spawn(template, parent, position, rotation, scale),
        };
    }

    /// <summary>
    /// Releases an instance: returns it to its pool, or destroys it if it has none. Does nothing if it has a life time, because it is then
    /// released automatically.
    /// </summary>
    /// <param name="moveOutOfCamera">Moves the instance far away instead of deactivating it.</param>
    /// <param name="reparent">Moves the instance below the common parent of unused instances.</param>
    [Exposed]
    public static void DespawnGameObj(GameObject? obj, bool moveOutOfCamera, bool reparent)
    {
        if (obj == null) return;
        if (obj.Get<IPoolMarker>() is not { } marker)
        {
            DebugUtil.LogE($"{obj.Name} is not Instantiate form Pool.");
            EngineObject.Destroy(obj);
            return;
        }
        if (marker.lifeTime > 0f) return;
        marker.moveOutOfCam = moveOutOfCamera;
        marker.reparent = reparent;
        marker.Release();
    }

    [Exposed]
    public static void DespawnFromResId(string? resId, GameObject? obj, bool moveOutOfCamera, bool reparent) =>
        DespawnGameObj(obj, moveOutOfCamera, reparent);

    /// <summary>
    /// Returns the record of a resource id, or null for an unknown id. The scripts can also answer an unknown id with a record that has no
    /// path, and the result is null then, too.
    /// </summary>
    static GameResourceProxy? FindRecord(string? resId)
    {
        if (string.IsNullOrEmpty(resId)) return null;
        var record = AssetPathQuery.GetResourceProxy(resId);
        return record is { resPath.Length: > 0 } ? record : null;
    }

    /// <summary>Loads a template without adding a reference, because pools and instances add their own.</summary>
    static GameObject? LoadTemplate(string path) => ResourcesMgr.Instance.Load<GameObject>(path, autoRef: false);

    /// <summary>Notes in the performance reports that an instance was spawned in this frame.</summary>
    static void AddSpawnToPerformanceReport() => PerformanceTracker.Instance?.AddTag("Spawn", autoRemoveOnNextFrame: true);
}
