using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// Handles the server's messages about a fight. Attackers are figures of this unit. Targets are identified by owner, unit and figure id.
/// </summary>
/// <remarks>
/// A message changes the current hit points (<see cref="InstancedCombatUnit.LogicHp"/>) at once. Players see the change later, when the
/// figure of the attacker has fired its shot. Messages with an unknown id are ignored.
/// </remarks>
public partial class BaseUnit
{
    /// <summary>Values of the parameter reloadingType in <see cref="AddBattleReloading"/>.</summary>
    const int ReloadingBegins = 1, ReloadingEnds = 2;

    /// <summary>Makes a figure of this unit attack another target.</summary>
    public void AttackSwitchTarget(uint attackerUnitId, uint targetOwnerId, uint targetUniqueId, uint targetUnitId)
    {
        if (FindFigure(attackerUnitId) is not { } attacker) return;
        if (MapUnitUtil.GetInstancedCombatById(targetOwnerId, targetUniqueId, targetUnitId) is not { } target) return;
        attacker.IsAoe = false;
        attacker.SetServerAttackTarget(target);
    }

    /// <summary>Sets how long a figure has to wait before its first shot in a battle.</summary>
    /// <param name="enterTime">Seconds until the figure may fire.</param>
    public void InitUnitEnterTime(uint unitId, float enterTime) => FindFigure(unitId)?.SetBattleEnterTime(enterTime);

    /// <summary>Handles a hit by a figure of this unit, which may also damage the rest of the target's troop.</summary>
    /// <param name="targetHp">Hit points that the target has left after the direct hit, before the splash damage.</param>
    /// <param name="aoeDamage">Splash damage: hit points that every figure of the target's troop loses, including the target.</param>
    /// <param name="aoeDeathIds">Ids of the figures that the splash damage kills.</param>
    public void AddBattleDamage(
        uint attackerUnitId, uint weaponId, uint targetOwnerId, uint targetUniqueId, uint targetUnitId, int targetHp, int aoeDamage,
        bool isKill, bool isBreakDown, List<uint>? aoeDeathIds)
    {
        if (FindFigure(attackerUnitId) is not { } attacker) return;
        if (MapUnitUtil.GetInstancedCombatById(targetOwnerId, targetUniqueId, targetUnitId) is not { } target) return;
        // Add the hit points that the target has recovered until now. Otherwise the damage that is calculated below would be too small.
        MapUnitUtil.GetUnit(targetOwnerId, targetUniqueId)?.AddRecoverySinceLastChange();
        // Change the current hit points at once. Players see the hit when the attacker has fired the shot that is enqueued here.
        var damage = target.LogicHp - targetHp;
        SetLogicHp(target, targetHp);
        target.isDoomed |= isKill;
        SubBattleAOE(targetOwnerId, targetUniqueId, aoeDamage);
        MarkAsDoomed(targetOwnerId, targetUniqueId, aoeDeathIds);
        attacker.m_damageMgr.Enqueue(
            weaponId, targetOwnerId, targetUniqueId, targetUnitId, damage, aoeDamage, isKill, isBreakDown, aoeDeathIds);
    }

    /// <summary>Handles a shot by a figure of this unit that hits nobody directly, but damages the whole troop of its target.</summary>
    /// <inheritdoc cref="AddBattleDamage"/>
    public void AddBattleAoe(
        uint attackerUnitId, uint weaponId, uint targetOwnerId, uint targetUniqueId, uint targetUnitId, int aoeDamage,
        List<uint>? aoeDeathIds)
    {
        if (FindFigure(attackerUnitId) is not { } attacker) return;
        if (MapUnitUtil.GetInstancedCombatById(targetOwnerId, targetUniqueId, targetUnitId) is null) return;
        // Change the current hit points at once. Players see the damage when the attacker has fired the shot that is enqueued here. Nobody
        // is hit directly, so this shot does only splash damage.
        SubBattleAOE(targetOwnerId, targetUniqueId, aoeDamage);
        MarkAsDoomed(targetOwnerId, targetUniqueId, aoeDeathIds);
        attacker.m_damageMgr.Enqueue(
            weaponId, targetOwnerId, targetUniqueId, targetUnitId, damage: 0, aoeDamage, isKill: false, isBreakDown: false, aoeDeathIds);
    }

    /// <summary>Subtracts splash damage from the current hit points of all figures of a unit. Players do not see it yet.</summary>
    /// <inheritdoc cref="AddBattleDamage"/>
    public void SubBattleAOE(uint targetOwnerId, uint targetUniqueId, int aoeDamage)
    {
        if (aoeDamage == 0 || MapUnitUtil.GetUnit(targetOwnerId, targetUniqueId) is not { } target) return;
        target.AddRecoverySinceLastChange();
        foreach (var unit in target.Figures) SetLogicHp(unit, Math.Clamp(unit.LogicHp - aoeDamage, 0, unit.MaxHp));
    }

    /// <summary>Handles the beginning or the end of a weapon's reloading.</summary>
    /// <param name="reloadingType">1 when reloading begins, 2 when it ends.</param>
    public void AddBattleReloading(uint attackerUnitId, uint weaponId, int reloadingType)
    {
        if (reloadingType is not (ReloadingBegins or ReloadingEnds)) return;
        var eventType = reloadingType == ReloadingBegins ? DamageMgr.DamageType.E_ReloadingBegin : DamageMgr.DamageType.E_ReloadingEnd;
        FindFigure(attackerUnitId)?.m_damageMgr.Enqueue(eventType, weaponId);
    }

    /// <summary>Adds healing to the current hit points of all figures of a unit. <see cref="RecoverHp"/> shows it later.</summary>
    public void SubBattleRecover(uint targetOwnerId, uint targetUniqueId, int healHp)
    {
        if (MapUnitUtil.GetUnit(targetOwnerId, targetUniqueId) is not { } target) return;
        target.AddRecoverySinceLastChange();
        foreach (var unit in target.Figures)
        {
            var healedHp = Math.Clamp(unit.LogicHp + healHp, 0, unit.MaxHp);
            // Store how much was really healed. RecoverHp adds it to the visible hit points later, when the effect of the healing is shown.
            unit.CacheHealHp += healedHp - unit.LogicHp;
            SetLogicHp(unit, healedHp);
        }
    }

    /// <summary>Applies and shows hits on this unit at once, without a shot.</summary>
    /// <param name="targetUnitId">Id of the figure that is hit directly.</param>
    /// <param name="newHp">Hit points that this figure has left. With 0 it is not changed: deaths are listed separately.</param>
    /// <param name="aoeDamage">Hit points that every figure of this unit loses.</param>
    /// <param name="deathIds">Ids of the figures that die.</param>
    public void SetBattleMsgImmediate(uint targetUnitId, int newHp, int aoeDamage, List<uint>? deathIds)
    {
        AddRecoverySinceLastChange();
        if (newHp > 0 && FindFigure(targetUnitId) is { } target) SetAndShowHp(target, newHp);
        if (aoeDamage > 0)
            foreach (var unit in Figures) SetAndShowHp(unit, Math.Max(0, unit.LogicHp - aoeDamage));
        if (deathIds is null) return;
        foreach (var deathId in deathIds)
        {
            // Scripts that react to a death may replace this army by a new one with the same ids. Then this army has no figures any more,
            // and FindFigure would return those of the new army, which must survive.
            if (Figures.IsEmpty) return;
            if (FindFigure(deathId) is not { } dyingUnit) continue;
            SetAndShowHp(dyingUnit, 0);
            dyingUnit.ChangeStateToDead(EKillType.eNormal);
        }
    }

    /// <summary>
    /// Subtracts the damage of an officer's skill from the current hit points of another unit, and starts to show the skill. Players see
    /// the damage when the skill hits.
    /// </summary>
    /// <param name="damage">Hit points that each figure of the target loses.</param>
    /// <param name="deathIds">Ids of the figures that the skill kills.</param>
    public void AddOfficerSkillDamage(string? officerId, BaseUnit? target, int damage, List<uint>? deathIds)
    {
        if (target is null) return;
        var targetFigure = MapUnitUtil.GetSomeOneInTroop(target.ownerId, target.uniqueId);
        SubBattleAOE(target.ownerId, target.uniqueId, damage);
        MarkAsDoomed(target.ownerId, target.uniqueId, deathIds);
        _bindedCombatTroop?.PlayOfficerSkillDamage(officerId, targetFigure, damage, deathIds);
    }

    /// <summary>
    /// Adds the healing of an officer's skill to the current hit points of a unit, and starts to show the skill. Players see the healing
    /// when the skill takes effect.
    /// </summary>
    /// <param name="hpChange">Hit points by which each figure is healed.</param>
    public void AddOfficerSkillHpChange(string? officerId, BaseUnit? target, int hpChange)
    {
        if (target is null) return;
        SubBattleRecover(target.ownerId, target.uniqueId, hpChange);
        _bindedCombatTroop?.PlayOfficerSkillRecover(officerId, target, hpChange, troopHealHp: 0);
    }

    public void AddOfficerSkillCDChange(float change) => _bindedCombatTroop?.AddOfficerSkillCDChange(change);

    /// <summary>Shows the healing that the figures have received but not shown yet.</summary>
    /// <param name="hpChange">
    /// Has no effect: <see cref="CombatTroopIns.ShowHpChangeNum"/> ignores it, because each figure knows how much it was healed.
    /// </param>
    /// <param name="troopHpChange">Has no effect, because the sum is computed from the healing of the figures.</param>
    /// <param name="damageNumType">The style of the numbers, a <see cref="BattleConst.DamageNumType"/>.</param>
    public void RecoverHp(int hpChange, int troopHpChange, int damageNumType)
    {
        if (GetCombatTroop() is not { } troop)
        {
            _bindedCombatBuilding?.ShowCurrentHp();
            return;
        }
        var healedHp = troop.AddSkillRecoverHp();
        var isShown = MapUnitUtil.IsSelfOwned(ownerId) || MapUnitUtil.IsUnitInBattleWithSelf(ownerId, uniqueId);
        troop.ShowHpChangeNum(hpChange, healedHp, damageNumType, isShown);
    }

    /// <summary>Changes the hit points of a figure as reported by the server, and shows them at once.</summary>
    static void SetAndShowHp(InstancedCombatUnit unit, int hp)
    {
        SetLogicHp(unit, hp);
        unit.ShowCurrentHp();
    }

    /// <summary>Changes the hit points of a figure as reported by the server. Players do not see the change yet.</summary>
    static void SetLogicHp(InstancedCombatUnit unit, int hp)
    {
        unit.ServerHp = hp;
        unit.LogicHp = hp;
    }

    /// <summary>Marks figures that the server has reported dead. Players see their death later, when the shot arrives.</summary>
    static void MarkAsDoomed(uint ownerId, uint uniqueId, List<uint>? unitIds)
    {
        if (unitIds is null) return;
        foreach (var unitId in unitIds) MapUnitUtil.GetInstancedCombatById(ownerId, uniqueId, unitId)?.isDoomed = true;
    }

    /// <summary>
    /// Adds the hit points that the figures have recovered since the last change, and restarts the time of their recovery. Call this before
    /// each change that the server reports, because the client calculates recovered hit points from the time since the last change.
    /// </summary>
    void AddRecoverySinceLastChange()
    {
        foreach (var unit in Figures)
        {
            // Figures recover only while there is no battle.
            if (!IsBattle) unit.CalculateLogicHP();
            unit.ServerHp = unit.LogicHp;
        }
        // GetServerTime returns milliseconds, and RecoverTS is in seconds.
        RecoverTS = TimeStampUtil.GetServerTime() / 1000;
    }

    /// <summary>Everything in this unit that has hit points: the figures of the troop, or the building.</summary>
    ReadOnlySpan<InstancedCombatUnit> Figures
    {
        get
        {
            if (IsArmy()) return CollectionsMarshal.AsSpan(_bindedCombatTroop?.m_units);
            if (_bindedCombatBuilding is null) return [];
            // PERF: This span refers to the field itself, so that a single building needs no list.
            return new ReadOnlySpan<CombatBuildingIns>(in _bindedCombatBuilding);
        }
    }

    InstancedCombatUnit? FindFigure(uint unitId) => MapUnitUtil.GetInstancedCombatById(ownerId, uniqueId, unitId);
}
