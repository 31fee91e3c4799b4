using Trelm.Foundation;

namespace Trelm.Battle;

public sealed partial class DamageMgr
{
    const EKillType NumberStyles =
        EKillType.eDamageNumNormal | EKillType.eDamageNumFast | EKillType.eDamageNumBreak | EKillType.eDamageNumAoe
        | EKillType.eDamageNumSkill;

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
        var ownerId = target.ownerId;
        var uniqueId = target.uniqueId;
        if (data.Hits(target))
        {
            var hitKillType = data.isBreakDown ? killType | EKillType.eDamageNumBreak : killType;
            target.Hurted(attacker, data.isKill, data.damage, hitKillType);
        }
        var splashKillType = TransToAoeDamageNum(killType);
        if (data.AOEdamage > 0)
        {
            var isSkill = InstancedCombatUnit.IsSkillNumType(killType);
            var figureKillType = isSkill ? AddNotShowTroopNum(killType) : splashKillType;
            var lostHp = ApplySplash(attacker, ownerId, uniqueId, data.AOEdamage, figureKillType, splashKillType);
            if (isSkill) FindTroop(ownerId, uniqueId)?.ShowTroopDamageNum(-lostHp, killType);
        }
        ApplySplashDeaths(attacker, data, splashKillType);
    }

    /// <summary>
    /// Applies a hit on a troop in its bunker. As the bunker hides the soldiers, one number is shown for the losses of all of them.
    /// </summary>
    static void DamageBunker(InstancedCombatUnit? attacker, InstancedCombatUnit target, DamageData data, EKillType killType)
    {
        var ownerId = target.ownerId;
        var uniqueId = target.uniqueId;
        var killTypeWithoutNumber = TransToNoDamageNum(killType);
        var isSkill = InstancedCombatUnit.IsSkillNumType(killType);
        var lostHp = data.Hits(target) ? target.Hurted(attacker, data.isKill, data.damage, killTypeWithoutNumber) : 0;
        if (data.AOEdamage > 0 && FindTroop(ownerId, uniqueId) is not null)
        {
            lostHp += ApplySplash(attacker, ownerId, uniqueId, data.AOEdamage, killTypeWithoutNumber, killTypeWithoutNumber);
            if (isSkill) FindTroop(ownerId, uniqueId)?.ShowTroopDamageNum(-lostHp, killType);
        }
        lostHp += ApplySplashDeaths(attacker, data, killTypeWithoutNumber);
        var numberKillType = isSkill ? killType : killTypeWithoutNumber | EKillType.eDamageNumNormal;
        target.ShowDamageNum(attacker, numberKillType, lostHp);
    }

    /// <summary>Applies a hit without showing a shot, to those of its targets that still exist.</summary>
    internal static void Settle(InstancedCombatUnit? attacker, DamageData data)
    {
        var weapon = DataCacheUtil.TryGetWeaponData(data.weaponId);
        var killType = weapon is null
            ? EKillType.eNormal
            : InstancedCombatUnit.GetKillType(isFry: false, isShock: false, weapon.EDamageNumType);
        var target = MapUnitUtil.GetInstancedCombatById(data.ownerId, data.uniqueId, data.unitId);
        if (target is not null && data.Hits(target)) target.Hurted(attacker, data.isKill, data.damage, killType);
        if (data.AOEdamage > 0) ApplySplash(attacker, data.ownerId, data.uniqueId, data.AOEdamage, killType, killType);
        ApplySplashDeaths(attacker, data, killType);
    }

    /// <summary>Applies splash damage to all figures of a unit. Returns the hit points that the figures of a troop visibly lost.</summary>
    static int ApplySplash(
        InstancedCombatUnit? attacker, uint ownerId, uint uniqueId, int damage, EKillType killType, EKillType buildingKillType)
    {
        var unit = MapUnitUtil.GetUnit(ownerId, uniqueId);
        if (unit?.GetCombatTroop()?.m_units is not { } figures)
        {
            if (unit?.IsBuilding() == true)
                unit._bindedCombatBuilding?.Hurted(attacker, isDead: false, damage, buildingKillType);
            return 0;
        }
        var lostHp = 0;
        foreach (var figure in figures.Copied())
            if (figures.Contains(figure)) lostHp += figure.Hurted(attacker, isDead: false, damage, killType);
        return lostHp;
    }

    /// <summary>Kills the figures that the server has reported dead by this splash damage. Returns the hit points that they lost.</summary>
    static int ApplySplashDeaths(InstancedCombatUnit? attacker, DamageData data, EKillType killType)
    {
        var lostHp = 0;
        foreach (var unitId in data.aoeDeathList)
        {
            var figure = MapUnitUtil.GetInstancedCombatById(data.ownerId, data.uniqueId, unitId);
            if (figure is { IsAlive: true, isDoomed: true }) lostHp += figure.Hurted(attacker, isDead: true, 0, killType);
        }
        return lostHp;
    }

    static CombatTroopIns? FindTroop(uint ownerId, uint uniqueId) => MapUnitUtil.GetUnit(ownerId, uniqueId)?.GetCombatTroop();
}
