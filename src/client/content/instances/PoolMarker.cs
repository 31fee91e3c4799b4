namespace Trelm.Content;

/// <summary>Marker of an instance without a pool. The instance is destroyed when it is released.</summary>
public sealed class PoolMarker : IPoolMarker
{
    /// <summary>Template of the instance. The instance has one reference to it.</summary>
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
