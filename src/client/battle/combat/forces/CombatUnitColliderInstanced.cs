namespace Trelm.Battle;

/// <summary>Feels which other figures a figure touches.</summary>
[Exposed]
public sealed class CombatUnitColliderInstanced : Component, ITriggered
{
    /// <summary>Whom it touches, by the number of their objects; and who never pushes.</summary>
    [NonSerialized] public readonly Dictionary<int, CombatUnitColliderInstanced?> dicColliders = [];
    [NonSerialized] public readonly Dictionary<int, bool> dicWhite = [];

    [NonSerialized] public float fSize;

    /// <summary>How strongly it pushes others.</summary>
    [NonSerialized] public float fReplusiveFactor = 1f;
    [NonSerialized] public uint uGuildId = 1;
    [NonSerialized] public bool isEnable;
    [NonSerialized] public InstancedCombatUnit? unit;

    SphereCollider? sphere;

    public void Init(InstancedCombatUnit unit)
    {
        (this.unit, fReplusiveFactor, uGuildId) = (unit, unit.MeshDataProxy.ReplusiveFactor, unit.GetGuild());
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

    /// <summary>Forgets whom it touches.</summary>
    public void OnReconnect()
    {
        dicColliders.Clear();
        // those that still touch it are felt again
        sphere?.ReportAnew();
    }

    public void SetPosition(Vector3 position) => Transform.Position = position;
    public void AddWhite(int id) => dicWhite.TryAdd(id, true);
    public void RemoveWhite(int id) => dicWhite.Remove(id);

    void ITriggered.OnTriggerEnter(Collider other) => dicColliders.TryAdd(other.Object.Id, other.Object.Get<CombatUnitColliderInstanced>());
    void ITriggered.OnTriggerExit(Collider other) => dicColliders.Remove(other.Object.Id);
}
