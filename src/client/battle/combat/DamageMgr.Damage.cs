using Trelm.Foundation;

namespace Trelm.Battle;

public sealed partial class DamageMgr
{
    const EKillType NumberStyles =
        EKillType.eDamageNumNormal | EKillType.eDamageNumFast | EKillType.eDamageNumBreak | EKillType.eDamageNumAoe | EKillType.eDamageNumSkill;

    /// <summary>Applies a reported hit when its shot arrives.</summary>
    /// <param name="attacker">The figure that fired, or null when it no longer exists.</param>
    public static void Damage(InstancedCombatUnit? attacker, InstancedCombatUnit? target, DamageData? data, EKillType killType)
    {
        if (target is null || data is null) return;
        if (target.Troop is { isInfantryBunker: true }) DamageBunker(attacker, target, data, killType);
        else DamageNormal(attacker, target, data, killType);
    }

    // The following methods change how the number of a hit is shown.

    public static EKillType TransToNoDamageNum(EKillType killType) => killType & ~NumberStyles;
    public static EKillType TransToNormalDamageNum(EKillType killType) => TransToNoDamageNum(killType) | EKillType.eDamageNumNormal;
    public static EKillType TransToAoeDamageNum(EKillType killType) => TransToNoDamageNum(killType) | EKillType.eDamageNumAoe;
    public static EKillType AddNotShowTroopNum(EKillType killType) => killType | EKillType.eNotShowTroopDamage;

    static void DamageNormal(InstancedCombatUnit? attacker, InstancedCombatUnit target, DamageData data, EKillType killType)
    {
        // Keep the ids of the troop. The hit may release the figure, and the splash damage still has to find the others.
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

    /// <summary>
    /// Applies a hit on a troop in its bunker. As the bunker hides the soldiers, one number is shown for the losses of all of them.
    /// </summary>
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

    /// <summary>Applies a hit without showing a shot, to those of its targets that still exist.</summary>
    internal static void Settle(InstancedCombatUnit? attacker, DamageData data)
    {
        var killType = DataCacheUtil.TryGetWeaponData(data.weaponId) is { } weapon
            ? InstancedCombatUnit.GetKillType(isFry: false, isShock: false, weapon.EDamageNumType) : EKillType.eNormal;
        if (MapUnitUtil.GetInstancedCombatById(data.ownerId, data.uniqueId, data.unitId) is { } target && data.Hits(target))
            target.Hurted(attacker, data.isKill, data.damage, killType);
        if (data.AOEdamage > 0) Splash(attacker, data.ownerId, data.uniqueId, data.AOEdamage, killType, killType);
        KillBySplash(attacker, data, killType);
    }

    /// <summary>Applies splash damage to all figures of a unit. Returns the hit points that the figures of a troop visibly lost.</summary>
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
