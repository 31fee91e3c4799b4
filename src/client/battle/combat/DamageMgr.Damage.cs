using Trelm.Foundation;

namespace Trelm.Battle;

public sealed partial class DamageMgr
{
    const EKillType NumberStyles =
        EKillType.eDamageNumNormal | EKillType.eDamageNumFast | EKillType.eDamageNumBreak | EKillType.eDamageNumAoe | EKillType.eDamageNumSkill;

    /// <summary>Applies an event: a shot has arrived.</summary>
    /// <param name="attacker">Null where it is gone.</param>
    public static void Damage(InstancedCombatUnit? attacker, InstancedCombatUnit? target, DamageData? data, EKillType killType)
    {
        if (target is null || data is null) return;
        if (target.Troop is { isInfantryBunker: true }) DamageBunker(attacker, target, data, killType);
        else DamageNormal(attacker, target, data, killType);
    }

    // other ways to show the same hit

    public static EKillType TransToNoDamageNum(EKillType killType) => killType & ~NumberStyles;
    public static EKillType TransToNormalDamageNum(EKillType killType) => TransToNoDamageNum(killType) | EKillType.eDamageNumNormal;
    public static EKillType TransToAoeDamageNum(EKillType killType) => TransToNoDamageNum(killType) | EKillType.eDamageNumAoe;
    public static EKillType AddNotShowTroopNum(EKillType killType) => killType | EKillType.eNotShowTroopDamage;

    static void DamageNormal(InstancedCombatUnit? attacker, InstancedCombatUnit target, DamageData data, EKillType killType)
    {
        // the ids of the troop, as the figure itself may be released by the hit
        var (ownerId, uniqueId) = (target.ownerId, target.uniqueId);
        if (data.Hits(target))
            target.Hurted(attacker, data.isKill, data.damage, data.isBreakDown ? killType | EKillType.eDamageNumBreak : killType);
        var splash = TransToAoeDamageNum(killType);
        if (data.AOEdamage > 0)
        {
            var isSkill = InstancedCombatUnit.IsSkillNumType(killType);
            var lost = Splash(attacker, ownerId, uniqueId, data.AOEdamage, isSkill ? AddNotShowTroopNum(killType) : splash, splash);
            if (isSkill) TroopOf(ownerId, uniqueId)?.ShowTroopDamageNum(-lost, killType);
        }
        KillBySplash(attacker, data, splash);
    }

    /// <summary>A bunker hides who is hit: one number stands for all.</summary>
    static void DamageBunker(InstancedCombatUnit? attacker, InstancedCombatUnit target, DamageData data, EKillType killType)
    {
        var (ownerId, uniqueId) = (target.ownerId, target.uniqueId);
        var silent = TransToNoDamageNum(killType);
        var isSkill = InstancedCombatUnit.IsSkillNumType(killType);
        var lost = data.Hits(target) ? target.Hurted(attacker, data.isKill, data.damage, silent) : 0;
        if (data.AOEdamage > 0 && TroopOf(ownerId, uniqueId) is not null)
        {
            lost += Splash(attacker, ownerId, uniqueId, data.AOEdamage, silent, silent);
            if (isSkill) TroopOf(ownerId, uniqueId)?.ShowTroopDamageNum(-lost, killType);
        }
        lost += KillBySplash(attacker, data, silent);
        target.ShowDamageNum(attacker, isSkill ? killType : silent | EKillType.eDamageNumNormal, lost);
    }

    /// <summary>Applies an event to whoever of its victims is left.</summary>
    internal static void Settle(InstancedCombatUnit? attacker, DamageData data)
    {
        var killType = DataCacheUtil.TryGetWeaponData(data.weaponId) is { } weapon
            ? InstancedCombatUnit.GetKillType(isFry: false, isShock: false, weapon.EDamageNumType) : EKillType.eNormal;
        if (MapUnitUtil.GetInstancedCombatById(data.ownerId, data.uniqueId, data.unitId) is { } target && data.Hits(target))
            target.Hurted(attacker, data.isKill, data.damage, killType);
        if (data.AOEdamage > 0) Splash(attacker, data.ownerId, data.uniqueId, data.AOEdamage, killType, killType);
        KillBySplash(attacker, data, killType);
    }

    /// <summary>Hits all figures of a unit; gives the hit points that were seen to go.</summary>
    static int Splash(InstancedCombatUnit? attacker, uint ownerId, uint uniqueId, int damage, EKillType killType, EKillType buildingKillType)
    {
        var lost = 0;
        var unit = MapUnitUtil.GetUnit(ownerId, uniqueId);
        if (unit?.GetCombatTroop()?.m_units is { } figures)
        {
            foreach (var figure in figures.Copied())
                if (figures.Contains(figure)) lost += figure.Hurted(attacker, isDead: false, damage, killType);
        }
        else if (unit?.IsBuilding() == true) unit._bindedCombatBuilding?.Hurted(attacker, isDead: false, damage, buildingKillType);
        return lost;
    }

    static int KillBySplash(InstancedCombatUnit? attacker, DamageData data, EKillType killType)
    {
        var lost = 0;
        foreach (var unitId in data.aoeDeathList)
            if (MapUnitUtil.GetInstancedCombatById(data.ownerId, data.uniqueId, unitId) is { IsAlive: true, isDoomed: true } victim) lost += victim.Hurted(attacker, isDead: true, 0, killType);
        return lost;
    }

    static CombatTroopIns? TroopOf(uint ownerId, uint uniqueId) => MapUnitUtil.GetUnit(ownerId, uniqueId)?.GetCombatTroop();
}
