namespace Trelm.Battle;

/// <summary>Detects which other figures a figure touches.</summary>
[Exposed]
public sealed class CombatUnitColliderInstanced : Component, ITriggered
{
    /// <summary>The colliders that this one touches, by object id.</summary>
    [NonSerialized] public readonly Dictionary<int, CombatUnitColliderInstanced?> dicColliders = [];

    /// <summary>The object ids of colliders that never push this figure.</summary>
    [NonSerialized] public readonly Dictionary<int, bool> dicWhite = [];

    [NonSerialized] public float fSize;

    /// <summary>How strongly this figure pushes others.</summary>
    [NonSerialized] public float fReplusiveFactor = 1f;
    [NonSerialized] public uint uGuildId = 1;
    [NonSerialized] public bool isEnable;
    [NonSerialized] public InstancedCombatUnit? unit;

    SphereCollider? sphere;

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

    public void SetColliderEnable(bool enable)
    {
        if (isEnable == enable) return;
        isEnable = enable;
        sphere ??= Get<SphereCollider>();
        sphere?.Enabled = enable;
        sphere?.IsTrigger = true;
        if (!enable) dicColliders.Clear();
    }

    /// <summary>Forgets all contacts, and detects those that still exist again.</summary>
    public void OnReconnect()
    {
        dicColliders.Clear();
        sphere?.ReportAnew();
    }

    public void SetPosition(Vector3 position) => Transform.Position = position;
    public void AddWhite(int id) => dicWhite.TryAdd(id, true);
    public void RemoveWhite(int id) => dicWhite.Remove(id);

    void ITriggered.OnTriggerEnter(Collider other) => dicColliders.TryAdd(other.Object.Id, other.Object.Get<CombatUnitColliderInstanced>());
    void ITriggered.OnTriggerExit(Collider other) => dicColliders.Remove(other.Object.Id);
}
