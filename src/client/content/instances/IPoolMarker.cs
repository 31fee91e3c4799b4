using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Component of each spawned instance. Stores the instance's pool, whether it is in use, and how long it lives.</summary>
/// <remarks>The state is stored in properties instead of public fields, because copying an object copies its public fields.</remarks>
public class IPoolMarker : Component, EffectCtrlMgr.IEffectProxy
{
    /// <summary>Shortest life time in seconds. Smaller values mean that the life time is unlimited.</summary>
    public const float MinLifeTime = 0.01f;

    /// <summary>
    /// Pool to which the instance belongs. Null for an instance without a pool, and after the pool has destroyed the instance.
    /// </summary>
    public IGameObjPool? pool { get; set; }

    /// <summary>Game time at which the instance was last activated or deactivated.</summary>
    public float lastUsedTime { get; set; }

    /// <summary>Seconds after which the instance is released automatically. 0 means never.</summary>
    public float lifeTime { get; set; }

    /// <summary>True while the instance is unused.</summary>
    public bool isInPool { get; set; }

    /// <summary>True when the automatic release moves the instance below the common parent of unused instances.</summary>
    public bool reparent { get; set; }

    /// <summary>True when the automatic release moves the instance far away instead of deactivating it.</summary>
    public bool moveOutOfCam { get; set; }

    /// <summary>Index in the list of instances that are released automatically, or -1.</summary>
    public int idxInList { get; set; } = -1;

    public ListT<EffectCtrlMgr.IEffectProxy>.Node? ctrl { get; set; }

    /// <summary>Returns the template of the instance.</summary>
    public virtual GameObject? GetPrefab() => null;
    public virtual int GetCategoryId() => 0;

    /// <summary>Ends the use of the instance and returns it to its pool.</summary>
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

    /// <summary>Marks the instance as unused and hides it.</summary>
    /// <param name="moveOutOfCamera">Keeps the object active but moves it far away, instead of deactivating it.</param>
    public void Deactivate(bool moveOutOfCamera)
    {
        isInPool = true;
        lastUsedTime = Clock.GameTime;
        if (moveOutOfCamera) Transform.Position = ConstantDefine.kObjHidePos;
        else Object.SetActive(false);
    }

    /// <summary>Destroys the instance without notifying its pool.</summary>
    public void Destroy()
    {
        pool = null;
        Destroy(Object);
    }

    /// <summary>Returns false when the life time of the instance has ended.</summary>
    public bool UpdateSelf() => lifeTime <= 0f || lifeTime > Clock.GameTime - lastUsedTime;

    /// <summary>Resets position, rotation and scale. If a parent is given, moves the instance below it first.</summary>
    internal void ResetPlacement(Transform? parent)
    {
        if (parent != null) Transform.SetParent(parent, keepWorld: false);
        Transform.LocalPosition = Vector3.Zero;
        Transform.LocalRotation = Quaternion.Identity;
        Transform.LocalScale = Vector3.One;
    }

    /// <summary>Places the instance in the world and then activates it. Effects read their position when they are activated.</summary>
    internal GameObject Activate(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        Transform.SetPlace(position, rotation);
        Transform.LocalScale = scale;
        Activate();
        return Object;
    }

    /// <summary>
    /// Starts the use of an instance. Counts it if its effect category is above 0, and schedules its release if it has a life time.
    /// </summary>
    internal void BeginUse(float lifeTime, int categoryId)
    {
        if (categoryId > 0) EffectCtrlMgr.Instance.AddUsed(this, categoryId);
        if (lifeTime >= MinLifeTime) ReleaseLater(lifeTime, moveOutOfCam: false, reparent: true);
        else this.lifeTime = 0f;
    }

    /// <summary>Schedules the automatic release of the instance after a delay in seconds.</summary>
    internal void ReleaseLater(float delay, bool moveOutOfCam, bool reparent)
    {
        lifeTime = delay;
        this.moveOutOfCam = moveOutOfCam;
        this.reparent = reparent;
        GameObjMarkerMgr.Existing?.AddAutoManaged(this);
    }

    /// <summary>Ends the use of an instance. It no longer counts as an effect and is no longer released automatically.</summary>
    internal void EndUse(bool moveOutOfCam, bool reparent)
    {
        Deactivate(moveOutOfCam);
        StopTracking();
        // An instance that was moved far away is still active, so it has to keep its position in the world.
        if (reparent) Transform.SetParent(GameObjMarkerMgr.Existing?.RootTransform, keepWorld: moveOutOfCam);
    }

    /// <summary>Stops counting the instance as an effect, and cancels its automatic release.</summary>
    void StopTracking()
    {
        if (EffectCtrlMgr.Exists) EffectCtrlMgr.Instance.RemoveUsed(this, GetCategoryId());
        GameObjMarkerMgr.Existing?.RemoveAutoManaged(this);
    }

    /// <summary>
    /// Removes a destroyed instance from its pool. If the pool itself has destroyed the instance, <see cref="pool"/> is null already.
    /// </summary>
    /// <remarks>Unlike OnDestroyed, this method is also called for instances that were never active.</remarks>
    protected override void OnRelease()
    {
        StopTracking();
        pool?.DestroyedByUser(this);
    }
}
