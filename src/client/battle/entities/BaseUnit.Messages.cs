using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>What the server says of a fight. Attackers are figures of this unit; targets are named by owner, unit and their own id.</summary>
/// <remarks>
/// Hit points are known at once; what is seen of them waits for the attacker, who acts each hit out. An id that is unknown changes nothing at all.
/// </remarks>
public partial class BaseUnit
{
    const int ReloadingBegins = 1, ReloadingEnds = 2;

    public void AttackSwitchTarget(uint attackerUnitId, uint targetOwnerId, uint targetUniqueId, uint targetUnitId)
    {
        if (FigureOf(attackerUnitId) is not { } attacker || MapUnitUtil.GetInstancedCombatById(targetOwnerId, targetUniqueId, targetUnitId) is not { } target) return;
        attacker.IsAoe = false;
        attacker.SetServerAttackTarget(target);
    }

    /// <param name="enterTime">Seconds until the figure may fire.</param>
    public void InitUnitEnterTime(uint unitId, float enterTime) => FigureOf(unitId)?.SetBattleEnterTime(enterTime);

    /// <param name="targetHp">What the target has left.</param>
    /// <param name="aoeDamage">What all of its troop lose, the target as well.</param>
    /// <param name="aoeDeathIds">Whom that kills.</param>
    public void AddBattleDamage(
        uint attackerUnitId, uint weaponId, uint targetOwnerId, uint targetUniqueId, uint targetUnitId, int targetHp, int aoeDamage, bool isKill, bool isBreakDown,
        List<uint>? aoeDeathIds)
    {
        if (FigureOf(attackerUnitId) is not { } attacker || MapUnitUtil.GetInstancedCombatById(targetOwnerId, targetUniqueId, targetUnitId) is not { } target) return;
        MapUnitUtil.GetUnit(targetOwnerId, targetUniqueId)?.CountRecovery();
        var damage = target.LogicHp - targetHp;
        Believe(target, targetHp);
        target.isDoomed |= isKill;
        SubBattleAOE(targetOwnerId, targetUniqueId, aoeDamage);
        Doom(targetOwnerId, targetUniqueId, aoeDeathIds);
        attacker.m_damageMgr.Enqueue(weaponId, targetOwnerId, targetUniqueId, targetUnitId, damage, aoeDamage, isKill, isBreakDown, aoeDeathIds);
    }

    /// <inheritdoc cref="AddBattleDamage"/>
    public void AddBattleAoe(
        uint attackerUnitId, uint weaponId, uint targetOwnerId, uint targetUniqueId, uint targetUnitId, int aoeDamage, List<uint>? aoeDeathIds)
    {
        if (FigureOf(attackerUnitId) is not { } attacker || MapUnitUtil.GetInstancedCombatById(targetOwnerId, targetUniqueId, targetUnitId) is null) return;
        SubBattleAOE(targetOwnerId, targetUniqueId, aoeDamage);
        Doom(targetOwnerId, targetUniqueId, aoeDeathIds);
        attacker.m_damageMgr.Enqueue(weaponId, targetOwnerId, targetUniqueId, targetUnitId, 0, aoeDamage, isKill: false, isBreakDown: false, aoeDeathIds);
    }

    /// <inheritdoc cref="AddBattleDamage"/>
    public void SubBattleAOE(uint targetOwnerId, uint targetUniqueId, int aoeDamage)
    {
        if (aoeDamage == 0 || MapUnitUtil.GetUnit(targetOwnerId, targetUniqueId) is not { } target) return;
        target.CountRecovery();
        foreach (var unit in target.Figures) Believe(unit, Math.Clamp(unit.LogicHp - aoeDamage, 0, unit.MaxHp));
    }

    /// <param name="reloadingType">1 begins, 2 ends.</param>
    public void AddBattleReloading(uint attackerUnitId, uint weaponId, int reloadingType)
    {
        if (reloadingType is not (ReloadingBegins or ReloadingEnds)) return;
        FigureOf(attackerUnitId)?.m_damageMgr.Enqueue(
            reloadingType == ReloadingBegins ? DamageMgr.DamageType.E_ReloadingBegin : DamageMgr.DamageType.E_ReloadingEnd, weaponId);
    }

    /// <summary>Healing is believed at once, and shown by <see cref="RecoverHp"/>.</summary>
    public void SubBattleRecover(uint targetOwnerId, uint targetUniqueId, int healHp)
    {
        if (MapUnitUtil.GetUnit(targetOwnerId, targetUniqueId) is not { } target) return;
        target.CountRecovery();
        foreach (var unit in target.Figures)
        {
            var healed = Math.Clamp(unit.LogicHp + healHp, 0, unit.MaxHp);
            unit.CacheHealHp += healed - unit.LogicHp;
            Believe(unit, healed);
        }
    }

    /// <summary>Hits this unit at once, without a shot.</summary>
    public void SetBattleMsgImmediate(uint targetUnitId, int newHp, int aoeDamage, List<uint>? deathIds)
    {
        CountRecovery();
        if (newHp > 0 && FigureOf(targetUnitId) is { } target) Show(target, newHp);
        if (aoeDamage > 0)
            foreach (var unit in Figures) Show(unit, Math.Max(0, unit.LogicHp - aoeDamage));
        // each death may reach the scripts, which hand over the next list in this one, or send the next army in the place of this one
        var left = deathIds?.Count ?? 0;
        for (var i = 0; i < left && i < deathIds!.Count && !Figures.IsEmpty; i++)
        {
            if (FigureOf(deathIds[i]) is not { } dying) continue;
            Show(dying, 0);
            dying.ChangeStateToDead(EKillType.eNormal);
        }
    }

    public void AddOfficerSkillDamage(string officerId, BaseUnit? target, int damage, List<uint>? deathIds)
    {
        if (target is null) return;
        var victim = MapUnitUtil.GetSomeOneInTroop(target.ownerId, target.uniqueId);
        SubBattleAOE(target.ownerId, target.uniqueId, damage);
        Doom(target.ownerId, target.uniqueId, deathIds);
        _bindedCombatTroop?.PlayOfficerSkillDamage(officerId, victim, damage, deathIds);
    }

    public void AddOfficerSkillHpChange(string officerId, BaseUnit? target, int hpChange)
    {
        if (target is null) return;
        SubBattleRecover(target.ownerId, target.uniqueId, hpChange);
        _bindedCombatTroop?.PlayOfficerSkillRecover(officerId, target, hpChange, 0);
    }

    public void AddOfficerSkillCDChange(float change) => _bindedCombatTroop?.AddOfficerSkillCDChange(change);

    /// <summary>Shows the healing that the figures have been holding back.</summary>
    /// <param name="damageNumType">A <see cref="BattleConst.DamageNumType"/>.</param>
    public void RecoverHp(int hpChange, int troopHpChange, int damageNumType)
    {
        if (GetCombatTroop() is not { } troop)
        {
            _bindedCombatBuilding?.ShowBelieved();
            return;
        }
        var healed = troop.AddSkillRecoverHp();
        var isShown = MapUnitUtil.IsSelfOwned(ownerId) || MapUnitUtil.IsUnitInBattleWithSelf(ownerId, uniqueId);
        troop.ShowHpChangeNum(hpChange, healed, damageNumType, isShown);
    }

    static void Show(InstancedCombatUnit unit, int hp)
    {
        Believe(unit, hp);
        unit.ShowBelieved();
    }

    static void Believe(InstancedCombatUnit unit, int hp) => unit.LogicHp = unit.ServerHp = hp;

    static void Doom(uint ownerId, uint uniqueId, List<uint>? unitIds)
    {
        if (unitIds is null) return;
        foreach (var unitId in unitIds) MapUnitUtil.GetInstancedCombatById(ownerId, uniqueId, unitId)?.isDoomed = true;
    }

    /// <summary>The server changes hit points: what was won back until now counts, and recovery begins anew.</summary>
    void CountRecovery()
    {
        foreach (var unit in Figures)
        {
            if (!IsBattle) unit.CalculateLogicHP();
            unit.ServerHp = unit.LogicHp;
        }
        RecoverTS = TimeStampUtil.GetServerTime() / 1000;
    }

    /// <summary>Those who have hit points: the troop's figures, or the building.</summary>
    ReadOnlySpan<InstancedCombatUnit> Figures =>
        IsArmy() ? CollectionsMarshal.AsSpan(_bindedCombatTroop?.m_units) : _bindedCombatBuilding is null ? [] : new ReadOnlySpan<CombatBuildingIns>(in _bindedCombatBuilding);

    InstancedCombatUnit? FigureOf(uint unitId) => MapUnitUtil.GetInstancedCombatById(ownerId, uniqueId, unitId);
}
