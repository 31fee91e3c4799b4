namespace Trelm.Battle;

/// <summary>The hits that the server has reported for one attacker, in their order, until its figure has acted them out.</summary>
/// <remarks>An event leaves the queue before it is applied: a hit may end in a death, a death in a script, and that in the end of this queue.</remarks>
public sealed partial class DamageMgr
{
    Queue<DamageData>? _queueDamage;
    InstancedCombatUnit? _unit;

    /// <summary>What an event is.</summary>
    public enum DamageType { E_ReloadingBegin, E_ReloadingEnd, E_Damage }

    /// <summary>0 also without an attacker.</summary>
    public int Count => _queueDamage?.Count ?? 0;

    public void Init(InstancedCombatUnit unit)
    {
        _unit = unit;
        _queueDamage = EntityAdminUtil.Cache.Get<Queue<DamageData>>();
        _queueDamage.Clear();
    }

    /// <summary>Applies what is left and lets go of the attacker.</summary>
    public void Destroy()
    {
        Clear();
        EntityAdminUtil.Cache.Push(_queueDamage);
        (_queueDamage, _unit) = (null, null);
    }

    /// <summary>Reloading begins or ends.</summary>
    public void Enqueue(DamageType type, uint weaponId)
    {
        if (_queueDamage is null) return;
        var data = EntityAdminUtil.Cache.Get<DamageData>();
        data.CreateReloading(type, weaponId);
        _queueDamage.Enqueue(data);
    }

    /// <summary>A hit.</summary>
    /// <param name="aoeDeathList">Whom the splash kills; it is copied.</param>
    public void Enqueue(uint weaponId, uint ownerId, uint uniqueId, uint unitId, int damage, int aoeDamage, bool isKill, bool isBreakDown, List<uint>? aoeDeathList)
    {
        if (_queueDamage is null) return;
        var data = EntityAdminUtil.Cache.Get<DamageData>();
        data.CreateDamage(weaponId, ownerId, uniqueId, unitId, damage, aoeDamage, isKill, isBreakDown, aoeDeathList);
        _queueDamage.Enqueue(data);
    }

    /// <summary>The next event; null without one.</summary>
    public DamageData? Peek() => _queueDamage is { Count: > 0 } queue ? queue.Peek() : null;

    /// <summary>Takes the next event where it fits the shot, else null. It is the caller's now, who gives it back to the cache once it was applied or copied.</summary>
    public DamageData? TryDequeue(uint weaponId, uint ownerId, uint uniqueId, uint unitId) =>
        Peek() is { damageType: DamageType.E_Damage } next && next.weaponId == weaponId && next.ownerId == ownerId && next.uniqueId == uniqueId
        && (!next.IsAimed || next.unitId == unitId) ? _queueDamage!.Dequeue() : null;

    /// <summary>Whom the next event means; events that need no shot are done with on the way.</summary>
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
            // a splash alone can land beside anybody
            if (!next.IsAimed && (target is not { IsAlive: true } || IsAlly(target))) target = MapUnitUtil.GetSomeOneInTroop(next.ownerId, next.uniqueId);
            if (target is not { IsAlive: true }) SettleNext();
            else if (IsAlly(target))
            {
                _queueDamage!.Dequeue();
                Damage(_unit, target, next, EKillType.eNormal);
                EntityAdminUtil.Cache.Push(next);
            }
            else
            {
                WeaponOf(next.weaponId)?.SetReloading(false);
                return target;
            }
        }
        return null;
    }

    /// <summary>Reloading goes on by itself, one step a frame. What is reported after the fight is applied at once: nobody will shoot any more.</summary>
    public void Update(float dt)
    {
        if (Peek() is not { } next) return;
        if (next.damageType != DamageType.E_Damage) SettleNext();
        else if (_unit!.Troop is { IsFighting: false }) Clear();
    }

    /// <summary>Applies all events at once, without a shot.</summary>
    public void Clear()
    {
        while (Count > 0) SettleNext();
    }

    /// <summary>Whether the weapon will reload once its events are through.</summary>
    public bool IsReloadingInQueue(uint weaponId)
    {
        if (_unit is null) return true;
        var isReloading = WeaponOf(weaponId)?.GetReloading() ?? true;
        if (_queueDamage is not null)
            foreach (var data in _queueDamage)
                if (data.weaponId == weaponId && data.damageType != DamageType.E_Damage) isReloading = data.damageType == DamageType.E_ReloadingBegin;
        return isReloading;
    }

    /// <summary>Applies the next event without a shot, whoever of its victims is left.</summary>
    internal void SettleNext()
    {
        var next = _queueDamage!.Dequeue();
        if (next.damageType == DamageType.E_Damage) Settle(_unit, next);
        else WeaponOf(next.weaponId)?.SetReloading(next.damageType == DamageType.E_ReloadingBegin);
        EntityAdminUtil.Cache.Push(next);
    }

    bool IsAlly(InstancedCombatUnit target) => MapUnitUtil.IsAlliance(target.GetGuild(), _unit!.GetGuild());

    UnitWeapon? WeaponOf(uint weaponId) => _unit is not { } unit ? null
        : unit.MainWeapon?.m_data.id == weaponId ? unit.MainWeapon
        : unit.SecondaryWeapon?.m_data.id == weaponId ? unit.SecondaryWeapon : null;
}
