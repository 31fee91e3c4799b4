namespace Trelm.Battle;

/// <summary>
/// The queue of fight events that the server has reported for one figure as the attacker. Each event waits here until the figure has fired
/// the shot that belongs to it.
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

    /// <summary>Number of waiting events.</summary>
    public int Count => _queueDamage?.Count ?? 0;

    public void Init(InstancedCombatUnit unit)
    {
        _unit = unit;
        _queueDamage = EntityAdminUtil.Cache.Get<Queue<DamageData>>();
        _queueDamage.Clear();
    }

    /// <summary>Applies the remaining events at once and releases the queue.</summary>
    public void Destroy()
    {
        Clear();
        EntityAdminUtil.Cache.Push(_queueDamage);
        _queueDamage = null;
        _unit = null;
    }

    /// <summary>Adds an event for the beginning or the end of reloading.</summary>
    public void Enqueue(DamageType type, uint weaponId)
    {
        if (_queueDamage is null) return;
        var data = EntityAdminUtil.Cache.Get<DamageData>();
        data.CreateReloading(type, weaponId);
        _queueDamage.Enqueue(data);
    }

    /// <summary>Adds a hit.</summary>
    /// <param name="damage">Hit points that the target loses.</param>
    /// <param name="aoeDamage">Hit points that each figure of the target's troop loses to splash damage.</param>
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

    /// <summary>Returns the next event without removing it, or null when there is none.</summary>
    public DamageData? Peek() => _queueDamage is { Count: > 0 } queue ? queue.Peek() : null;

    /// <summary>
    /// Removes and returns the next event if it belongs to a shot with the given weapon at the given figure. Otherwise returns null. The
    /// caller has to return the event to the cache after use.
    /// </summary>
    public DamageData? TryDequeue(uint weaponId, uint ownerId, uint uniqueId, uint unitId)
    {
        if (Peek() is not { damageType: DamageType.E_Damage } next) return null;
        var isSameTroop = next.ownerId == ownerId && next.uniqueId == uniqueId;
        if (next.weaponId != weaponId || !isSameTroop) return null;
        // A hit with only splash damage is meant for the whole troop, so the shot may be aimed at any of its figures.
        if (next.IsAimed && next.unitId != unitId) return null;
        return _queueDamage!.Dequeue();
    }

    /// <summary>
    /// Returns the figure at which the attacker has to shoot next, or null when no event needs a shot. Events that come before it and need
    /// no shot are applied and removed.
    /// </summary>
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
            // A hit with only splash damage is meant for the whole troop. If its target cannot be shot at, aim at another figure there.
            var canBeShotAt = target is { IsAlive: true } && !IsAlly(target);
            if (!canBeShotAt && !next.IsAimed) target = MapUnitUtil.GetSomeOneInTroop(next.ownerId, next.uniqueId);
            if (target is not { IsAlive: true })
            {
                // The target is gone, so no shot can show this hit.
                SettleNext();
                continue;
            }
            if (!IsAlly(target))
            {
                // The server has reported this shot, so the weapon must be loaded.
                FindWeapon(next.weaponId)?.SetReloading(isReloading: false);
                return target;
            }
            // The target is an ally now, for example because its owner has joined the guild since the hit was reported. Figures do not
            // shoot at allies, so apply the hit without a shot, and without the damage number that SettleNext would show.
            _queueDamage!.Dequeue();
            Damage(_unit, target, next, EKillType.eNormal);
            EntityAdminUtil.Cache.Push(next);
        }
        return null;
    }

    /// <summary>
    /// Applies events that need no shot. While the troop fights, this is at most one change of reloading per frame. After the fight, no
    /// more shots are fired, so the remaining hits are applied all at once.
    /// </summary>
    public void Update(float dt)
    {
        if (Peek() is not { } next) return;
        if (next.damageType != DamageType.E_Damage) SettleNext();
        else if (_unit!.Troop is { IsFighting: false }) Clear();
    }

    /// <summary>Applies all waiting events at once, without shots.</summary>
    public void Clear()
    {
        while (Count > 0) SettleNext();
    }

    /// <summary>
    /// Returns true when the weapon will be reloading after all waiting events have been applied. An unknown weapon counts as reloading.
    /// </summary>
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

    /// <summary>Removes the next event and applies it without a shot. The queue must not be empty.</summary>
    internal void SettleNext()
    {
        var next = _queueDamage!.Dequeue();
        if (next.damageType == DamageType.E_Damage) Settle(_unit, next);
        else FindWeapon(next.weaponId)?.SetReloading(next.damageType == DamageType.E_ReloadingBegin);
        EntityAdminUtil.Cache.Push(next);
    }

    /// <summary>Returns true when the target belongs to the same guild as the attacker.</summary>
    bool IsAlly(InstancedCombatUnit target) => MapUnitUtil.IsAlliance(target.GetGuild(), _unit!.GetGuild());

    UnitWeapon? FindWeapon(uint weaponId)
    {
        if (_unit is null) return null;
        if (_unit.MainWeapon?.m_data.id == weaponId) return _unit.MainWeapon;
        if (_unit.SecondaryWeapon?.m_data.id == weaponId) return _unit.SecondaryWeapon;
        return null;
    }
}
