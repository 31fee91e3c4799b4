using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Sits on every pooled instance and knows its pool, its state and its timers.</summary>
/// <remarks>Its state is kept in properties, which copies of an instance do not take over.</remarks>
public class IPoolMarker : Component, EffectCtrlMgr.IEffectProxy
{
    /// <summary>Shorter life times than this are none.</summary>
    public const float MinLifeTime = 0.01f;

    /// <summary>Null for a plain instance, and once the pool has destroyed it.</summary>
    public IGameObjPool? pool { get; set; }

    /// <summary>Game time of the last use.</summary>
    public float lastUsedTime { get; set; }

    /// <summary>Seconds after which the instance is released by itself; 0 for never.</summary>
    public float lifeTime { get; set; }

    /// <summary>The instance lies free.</summary>
    public bool isInPool { get; set; }

    /// <summary>How the instance wants to be released.</summary>
    public bool reparent { get; set; }

    /// <inheritdoc cref="reparent"/>
    public bool moveOutOfCam { get; set; }

    /// <summary>Its place among those that are released by themselves, -1 for none.</summary>
    public int idxInList { get; set; } = -1;

    public ListT<EffectCtrlMgr.IEffectProxy>.Node? ctrl { get; set; }

    public virtual GameObject? GetPrefab() => null;
    public virtual int GetCategoryId() => 0;
    public virtual void Release() => pool?.Release(this, 0f, moveOutOfCam, reparent);

    public virtual void Init(IGameObjPool pool)
    {
        isInPool = true;
        lastUsedTime = Clock.GameTime;
        this.pool = pool;
    }

    public void Activate()
    {
        isInPool = false;
        lastUsedTime = Clock.GameTime;
        Object.SetActive(true);
    }

    /// <param name="moveOutOfCamera">Leaves the object active, but far away.</param>
    public void Deactivate(bool moveOutOfCamera)
    {
        isInPool = true;
        lastUsedTime = Clock.GameTime;
        if (moveOutOfCamera) Transform.Position = ConstantDefine.kObjHidePos;
        else Object.SetActive(false);
    }

    /// <summary>Destroys the instance without a word to its pool.</summary>
    public void Destroy()
    {
        pool = null;
        Destroy(Object);
    }

    /// <summary>False once the life time has run out.</summary>
    public bool UpdateSelf() => lifeTime <= 0f || lifeTime > Clock.GameTime - lastUsedTime;

    /// <summary>Puts a free instance where a new one would be, below the parent if there is one.</summary>
    internal void Place(Transform? parent)
    {
        if (parent != null) Transform.SetParent(parent, keepWorld: false);
        Transform.LocalPosition = Vector3.Zero;
        Transform.LocalRotation = Quaternion.Identity;
        Transform.LocalScale = Vector3.One;
    }

    /// <summary>Places the instance in the world before it is activated, as effects read their place then.</summary>
    internal GameObject Activate(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        Transform.SetPlace(position, rotation);
        Transform.LocalScale = scale;
        Activate();
        return Object;
    }

    /// <summary>Begins a use that ends by itself after its life time, if it has one, and counts in an effect category above 0.</summary>
    internal void Begin(float lifeTime, int categoryId)
    {
        if (categoryId > 0) EffectCtrlMgr.Instance.AddUsed(this, categoryId);
        if (lifeTime >= MinLifeTime) ReleaseLater(lifeTime, moveOutOfCam: false, reparent: true);
        else this.lifeTime = 0f;
    }

    internal void ReleaseLater(float delay, bool moveOutOfCam, bool reparent)
    {
        (lifeTime, this.moveOutOfCam, this.reparent) = (delay, moveOutOfCam, reparent);
        GameObjMarkerMgr.Existing?.AddAutoManaged(this);
    }

    /// <summary>Ends a use: what lies free neither counts nor waits for its time.</summary>
    internal void Park(bool moveOutOfCam, bool reparent)
    {
        Deactivate(moveOutOfCam);
        Leave();
        if (reparent) Transform.SetParent(GameObjMarkerMgr.Existing?.RootTransform, keepWorld: moveOutOfCam);
    }

    void Leave()
    {
        if (EffectCtrlMgr.Exists) EffectCtrlMgr.Instance.RemoveUsed(this, GetCategoryId());
        GameObjMarkerMgr.Existing?.RemoveAutoManaged(this);
    }

    // comes also to instances that were never active
    protected override void OnRelease()
    {
        Leave();
        pool?.DestroyedByUser(this);
    }
}
