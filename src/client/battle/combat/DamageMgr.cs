namespace Trelm.Battle;

/// <summary>
/// The queue of events that the server has reported for one attacker. They wait, in their order, until the attacker's figure has played the
/// shots.
/// </summary>
/// <remarks>
/// Always remove an event from the queue before applying it: a hit can kill a figure, and scripts that react to its death can release the
/// attacker and this queue.
/// </remarks>
public sealed partial class DamageMgr
{
    Queue<DamageData>? _queueDamage;
    InstancedCombatUnit? _unit;

    /// <summary>The kinds of events.</summary>
    public enum DamageType { E_ReloadingBegin, E_ReloadingEnd, E_Damage }

    /// <summary>Number of waiting events, or 0 without an attacker.</summary>
    public int Count => _queueDamage?.Count ?? 0;

    public void Init(InstancedCombatUnit unit)
    {
        _unit = unit;
        _queueDamage = EntityAdminUtil.Cache.Get<Queue<DamageData>>();
        _queueDamage.Clear();
    }

    /// <summary>Applies the remaining events and releases the queue.</summary>
    public void Destroy()
    {
        Clear();
        EntityAdminUtil.Cache.Push(_queueDamage);
        _queueDamage = null;
        _unit = null;
    }

    /// <summary>Adds the beginning or the end of reloading.</summary>
    public void Enqueue(DamageType type, uint weaponId)
    {
        if (_queueDamage is null) return;
        var data = EntityAdminUtil.Cache.Get<DamageData>();
        data.CreateReloading(type, weaponId);
        _queueDamage.Enqueue(data);
    }

    /// <summary>Adds a hit.</summary>
    /// <param name="aoeDeathList">Ids of the figures that the splash damage kills. The list is copied.</param>
    public void Enqueue(
        uint weaponId, uint ownerId, uint uniqueId, uint unitId, int damage, int aoeDamage, bool isKill, bool isBreakDown,
        List<uint>? aoeDeathList)
    {
        if (_queueDamage is null) return;
        var data = EntityAdminUtil.Cache.Get<DamageData>();
        data.CreateDamage(weaponId, ownerId, uniqueId, unitId, damage, aoeDamage, isKill, isBreakDown, aoeDeathList);
        _queueDamage.Enqueue(data);
    }

    /// <summary>The next event, which stays in the queue, or null when there is none.</summary>
    public DamageData? Peek() => _queueDamage is { Count: > 0 } queue ? queue.Peek() : null;

    /// <summary>
    /// Removes and returns the next event if it belongs to the given shot, otherwise returns null. The caller has to return the event to
    /// the cache after use.
    /// </summary>
    public DamageData? TryDequeue(uint weaponId, uint ownerId, uint uniqueId, uint unitId)
    {
        if (Peek() is not { damageType: DamageType.E_Damage } next) return null;
        var isSameTroop = next.ownerId == ownerId && next.uniqueId == uniqueId;
        if (next.weaponId != weaponId || !isSameTroop) return null;
        if (next.IsAimed && next.unitId != unitId) return null;
        return _queueDamage!.Dequeue();
    }

    /// <summary>Finds the figure that the next shot has to hit. Events before it that need no shot are applied and removed.</summary>
    public InstancedCombatUnit? GetTarget()
    {
        while (Peek() is { } next)
        {
            if (next.damageType != DamageType.E_Damage)
            {
                SettleNext();
                continue;
            }
            var target = MapUnitUtil.GetInstancedCombatById(next.ownerId, next.uniqueId, next.unitId);
            // An event with splash damage only may be shot at any figure of the target's troop.
            var canBeShotAt = target is { IsAlive: true } && !IsAlly(target);
            if (!canBeShotAt && !next.IsAimed) target = MapUnitUtil.GetSomeOneInTroop(next.ownerId, next.uniqueId);
            if (target is not { IsAlive: true })
            {
                SettleNext();
                continue;
            }
            if (!IsAlly(target))
            {
                FindWeapon(next.weaponId)?.SetReloading(false);
                return target;
            }
            // Nobody shoots at an ally, so apply the hit at once.
            _queueDamage!.Dequeue();
            Damage(_unit, target, next, EKillType.eNormal);
            EntityAdminUtil.Cache.Push(next);
        }
        return null;
    }

    /// <summary>Applies events that need no shot: reloading, one event per frame, and all hits that are left after the fight.</summary>
    public void Update(float dt)
    {
        if (Peek() is not { } next) return;
        if (next.damageType != DamageType.E_Damage) SettleNext();
        else if (_unit!.Troop is { IsFighting: false }) Clear();
    }

    /// <summary>Applies all events at once, without showing shots.</summary>
    public void Clear()
    {
        while (Count > 0) SettleNext();
    }

    /// <summary>True when the weapon will be reloading after all waiting events were applied.</summary>
    public bool IsReloadingInQueue(uint weaponId)
    {
        if (_unit is null) return true;
        var isReloading = FindWeapon(weaponId)?.GetReloading() ?? true;
        if (_queueDamage is null) return isReloading;
        foreach (var data in _queueDamage)
        {
            var changesReloading = data.weaponId == weaponId && data.damageType != DamageType.E_Damage;
            if (changesReloading) isReloading = data.damageType == DamageType.E_ReloadingBegin;
        }
        return isReloading;
    }

    /// <summary>Applies the next event without showing a shot, to those of its targets that still exist.</summary>
    internal void SettleNext()
    {
        var next = _queueDamage!.Dequeue();
        if (next.damageType == DamageType.E_Damage) Settle(_unit, next);
        else FindWeapon(next.weaponId)?.SetReloading(next.damageType == DamageType.E_ReloadingBegin);
        EntityAdminUtil.Cache.Push(next);
    }

    bool IsAlly(InstancedCombatUnit target) => MapUnitUtil.IsAlliance(target.GetGuild(), _unit!.GetGuild());

    UnitWeapon? FindWeapon(uint weaponId)
    {
        if (_unit is null) return null;
        if (_unit.MainWeapon?.m_data.id == weaponId) return _unit.MainWeapon;
        if (_unit.SecondaryWeapon?.m_data.id == weaponId) return _unit.SecondaryWeapon;
        return null;
    }
}
