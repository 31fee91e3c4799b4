namespace Trelm.Battle;

/// <summary>The sphere around a figure that detects which other figures it touches.</summary>
[Exposed]
public sealed class CombatUnitColliderInstanced : Component, ITriggered
{
    /// <summary>The spheres that this one touches, by the ids of their game objects.</summary>
    [NonSerialized] public readonly Dictionary<int, CombatUnitColliderInstanced?> dicColliders = [];

    /// <summary>The game object ids of spheres that never push this figure. The values are not used.</summary>
    [NonSerialized] public readonly Dictionary<int, bool> dicWhite = [];

    /// <summary>Radius of the figure.</summary>
    [NonSerialized] public float fSize;

    /// <summary>Factor for the force with which this figure pushes others away.</summary>
    [NonSerialized] public float fReplusiveFactor = 1f;
    [NonSerialized] public uint uGuildId = 1;
    [NonSerialized] public bool isEnable;
    [NonSerialized] public InstancedCombatUnit? unit;

    SphereCollider? sphere;

    /// <summary>Prepares a sphere from the pool for a figure, and starts the detection.</summary>
    public void Init(InstancedCombatUnit unit)
    {
        this.unit = unit;
        fReplusiveFactor = unit.MeshDataProxy.ReplusiveFactor;
        uGuildId = unit.GetGuild();
        SetScale(unit.MeshDataProxy.IdleSize);
        SetColliderEnable(true);
    }

    public void Destroy()
    {
        dicWhite.Clear();
        SetColliderEnable(false);
        unit = null;
    }

    public void SetScale(float size)
    {
        fSize = size;
        Transform.LocalScale = new(size);
    }

    /// <summary>Starts or stops the detection. A stopped sphere neither pushes others nor is pushed.</summary>
    public void SetColliderEnable(bool enable)
    {
        if (isEnable == enable) return;
        isEnable = enable;
        sphere ??= Get<SphereCollider>();
        sphere?.Enabled = enable;
        // A trigger only reports which other spheres it touches.
        sphere?.IsTrigger = true;
        if (!enable) dicColliders.Clear();
    }

    /// <summary>Forgets all contacts. Those that still exist are then reported again.</summary>
    public void OnReconnect()
    {
        dicColliders.Clear();
        sphere?.ReportOverlapsAgain();
    }

    public void SetPosition(Vector3 position) => Transform.Position = position;
    public void AddWhite(int id) => dicWhite.TryAdd(id, true);
    public void RemoveWhite(int id) => dicWhite.Remove(id);

    void ITriggered.OnTriggerEnter(Collider other) => dicColliders.TryAdd(other.Object.Id, other.Object.Get<CombatUnitColliderInstanced>());
    void ITriggered.OnTriggerExit(Collider other) => dicColliders.Remove(other.Object.Id);
}
