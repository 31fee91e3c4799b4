using Trelm.Foundation;

namespace Trelm.Content;

public static partial class ResourcesUtil
{
    /// <summary>A plain instance, destroyed when it is given back.</summary>
    [Exposed]
    public static GameObject? SpawnGameObj(string? assetPath, Transform? parent) => SpawnInternal(Template(assetPath ?? ""), parent, (int)EPoolType.None, -1f, 0, 0);

    /// <summary>Null for an unknown id, for a template that cannot be loaded, and where the effect budget refuses.</summary>
    [Exposed]
    public static GameObject? SpawnFromResId(string? resId, Transform? parent) => Record(resId) is not { } record ? null
        : SpawnInternal(Template(record.resPath), parent, record.poolType, record.resLifeTime, record.maxPoolSize, record.category);

    /// <summary>Places the instance in the world before it comes to life.</summary>
    [Exposed]
    public static GameObject? SpawnFromResId(string? resId, Transform? parent, Vector3 position, Quaternion rotation, Vector3 scale) => Record(resId) is not { } record ? null
        : SpawnInternal(Template(record.resPath), parent, record.poolType, record.maxPoolSize, record.category, position, rotation, scale, record.resLifeTime);

    [Exposed]
    public static GameObject? SpawnFromResId(string? resId, Transform? parent, Vector3 position, Vector3 rotation, Vector3 scale) =>
        SpawnFromResId(resId, parent, position, Rotation.Euler(rotation), scale);

    public static GameObject? SpawnInternal(GameObject? template, Transform? parent, int poolType, float lifeTime, int maxSize, int category)
    {
        if (template == null) return null;
        Track();
        return (EPoolType)poolType switch
        {
            EPoolType.GameObjPool => GameObjectPoolMgr.Instance.CreatePool(template, lifeTime, maxSize, category).Get(parent),
            EPoolType.NormalLRU => NormalLRUMgr.Instance.Get(template, parent, category, lifeTime),
            EPoolType.EffectLRU => EffectLRUMgr.Instance.Get(template, parent, category, lifeTime),
            EPoolType.UILRU => UILRUMgr.Instance.Get(template, parent, category, lifeTime),
            _ => PoolMarker.Spawn(template, parent),
        };
    }

    public static GameObject? SpawnInternal(
        GameObject? template, Transform? parent, int poolType, int maxSize, int category, Vector3 position, Quaternion rotation, Vector3 scale, float lifeTime)
    {
        if (template == null) return null;
        Track();
        return (EPoolType)poolType switch
        {
            EPoolType.GameObjPool => GameObjectPoolMgr.Instance.CreatePool(template, lifeTime, maxSize, category).Get(parent, position, rotation, scale),
            EPoolType.NormalLRU => NormalLRUMgr.Instance.Get(template, parent, category, position, rotation, scale, lifeTime),
            EPoolType.EffectLRU => EffectLRUMgr.Instance.Get(template, parent, category, position, rotation, scale, lifeTime),
            EPoolType.UILRU => UILRUMgr.Instance.Get(template, parent, category, position, rotation, scale, lifeTime),
            _ => PoolMarker.Spawn(template, parent, position, rotation, scale),
        };
    }

    /// <summary>Gives an instance back to where it came from; one with a life time goes by itself when that is over.</summary>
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

    [Exposed] public static void DespawnFromResId(string? resId, GameObject? obj, bool moveOutOfCamera, bool reparent) => DespawnGameObj(obj, moveOutOfCamera, reparent);

    /// <summary>Null also for an id that the scripts don't know: it keeps a record without a path.</summary>
    static GameResourceProxy? Record(string? resId) =>
        !string.IsNullOrEmpty(resId) && AssetPathQuery.GetResourceProxy(resId) is { resPath.Length: > 0 } record ? record : null;

    /// <summary>Pools and plain instances hold the template themselves.</summary>
    static GameObject? Template(string path) => ResourcesMgr.Instance.Load<GameObject>(path, autoRef: false);

    static void Track() => PerformanceTracker.Instance?.AddTag("Spawn", autoRemoveOnNextFrame: true);
}
