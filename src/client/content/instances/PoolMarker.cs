namespace Trelm.Content;

/// <summary>Component of an instance that has no pool. The instance is destroyed when it is released.</summary>
public sealed class PoolMarker : IPoolMarker
{
    /// <summary>Template of the instance. The instance holds one reference to it, which keeps the template loaded.</summary>
    public GameObject? prefab { get; private set; }

    public override GameObject? GetPrefab() => prefab;

    /// <summary>Creates an instance of a template and activates it.</summary>
    public static GameObject Spawn(GameObject prefab, Transform? parent)
    {
        var marker = Make(prefab, parent);
        marker.Activate();
        return marker.Object;
    }

    public static GameObject Spawn(GameObject prefab, Transform? parent, Vector3 position, Quaternion rotation, Vector3 scale) =>
        Make(prefab, parent).Activate(position, rotation, scale);

    public override void Release() => Destroy();

    /// <summary>Releases the reference to the template when the instance is destroyed.</summary>
    protected override void OnRelease()
    {
        base.OnRelease();
        ResourcesMgr.Instance.Unload(prefab);
    }

    /// <summary>Creates an inactive instance of a template.</summary>
    static PoolMarker Make(GameObject prefab, Transform? parent)
    {
        ResourcesMgr.Instance.AddRef(prefab);
        var marker = GameObjMarkerMgr.CreateNew<PoolMarker>(prefab, parent);
        marker.prefab = prefab;
        return marker;
    }
}
