namespace Trelm.Battle;

/// <summary>The hits that the server has reported for one attacker, in their order, until its figure has acted them out.</summary>
public sealed partial class DamageMgr
{
    /// <summary>What an event is.</summary>
    public enum DamageType { E_ReloadingBegin, E_ReloadingEnd, E_Damage }

    /// <summary>0 also without an attacker.</summary>
    public int Count => 0;

    public void Init(InstancedCombatUnit unit) { }

    /// <summary>Applies what is left and lets go of the attacker.</summary>
    public void Destroy() { }

    /// <summary>Reloading begins or ends.</summary>
    public void Enqueue(DamageType type, uint weaponId) { }

    /// <summary>A hit.</summary>
    /// <param name="aoeDeathList">Whom the splash kills; it is copied.</param>
    public void Enqueue(uint weaponId, uint ownerId, uint uniqueId, uint unitId, int damage, int aoeDamage, bool isKill, bool isBreakDown, List<uint>? aoeDeathList) { }

    /// <summary>The next event; null without one.</summary>
    public DamageData? Peek() => null;

    /// <summary>Takes the next event where it fits the shot, else null. It is the caller's now, who gives it back to the cache once it was applied or copied.</summary>
    public DamageData? TryDequeue(uint weaponId, uint ownerId, uint uniqueId, uint unitId) => null;

    /// <summary>Whom the next event means; events that need no shot are done with on the way.</summary>
    public InstancedCombatUnit? GetTarget() => null;

    public void Update(float dt) { }

    /// <summary>Applies all events at once, without a shot.</summary>
    public void Clear() { }

    /// <summary>Whether the weapon will reload once its events are through.</summary>
    public bool IsReloadingInQueue(uint weaponId) => true;
}
