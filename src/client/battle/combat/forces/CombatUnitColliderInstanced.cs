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

    public void Init(InstancedCombatUnit unit) { }
    public void Destroy() { }
    public void SetScale(float size) { }
    public void SetColliderEnable(bool enable) { }

    /// <summary>Forgets whom it touches.</summary>
    public void OnReconnect() { }

    public void SetPosition(Vector3 position) { }
    public void AddWhite(int id) { }
    public void RemoveWhite(int id) { }

    void ITriggered.OnTriggerEnter(Collider other) { }
    void ITriggered.OnTriggerExit(Collider other) { }
}
