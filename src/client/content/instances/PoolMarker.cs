namespace Trelm.Content;

/// <summary>Marks a plain instance, which is destroyed after use.</summary>
public sealed class PoolMarker : IPoolMarker
{
    /// <summary>What the instance was made from; it holds one reference on it.</summary>
    public GameObject? prefab { get; private set; }

    public override GameObject? GetPrefab() => prefab;

    public static GameObject Spawn(GameObject prefab, Transform? parent)
    {
        var marker = Make(prefab, parent);
        marker.Activate();
        return marker.Object;
    }

    public static GameObject Spawn(GameObject prefab, Transform? parent, Vector3 position, Quaternion rotation, Vector3 scale) =>
        Make(prefab, parent).Activate(position, rotation, scale);

    public override void Release() => Destroy();

    protected override void OnRelease()
    {
        base.OnRelease();
        ResourcesMgr.Instance.Unload(prefab);
    }

    static PoolMarker Make(GameObject prefab, Transform? parent)
    {
        ResourcesMgr.Instance.AddRef(prefab);
        var marker = GameObjMarkerMgr.CreateNew<PoolMarker>(prefab, parent);
        marker.prefab = prefab;
        return marker;
    }
}
