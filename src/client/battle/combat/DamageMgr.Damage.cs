using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Applies reported hits to their targets.</summary>
public sealed partial class DamageMgr
{
    /// <summary>All flags that choose the style of a damage number.</summary>
    const EKillType NumberStyles =
        EKillType.eDamageNumNormal | EKillType.eDamageNumFast | EKillType.eDamageNumBreak | EKillType.eDamageNumAoe
        | EKillType.eDamageNumSkill;

    /// <summary>Applies a hit when its shot arrives. This lowers the hit points that players see, and it may kill figures.</summary>
    /// <param name="attacker">The figure that fired, or null when it no longer exists.</param>
    /// <param name="killType">How the hit is shown, for example the style of the damage number.</param>
    public static void Damage(InstancedCombatUnit? attacker, InstancedCombatUnit? target, DamageData? data, EKillType killType)
    {
        if (target is null || data is null) return;
        if (target.Troop is { isInfantryBunker: true }) DamageBunker(attacker, target, data, killType);
        else DamageNormal(attacker, target, data, killType);
    }

    /// <summary>Removes the style of the damage number, so that no number is shown. The next methods set another style instead.</summary>
    public static EKillType TransToNoDamageNum(EKillType killType) => killType & ~NumberStyles;
    public static EKillType TransToNormalDamageNum(EKillType killType) => TransToNoDamageNum(killType) | EKillType.eDamageNumNormal;
    public static EKillType TransToAoeDamageNum(EKillType killType) => TransToNoDamageNum(killType) | EKillType.eDamageNumAoe;
    public static EKillType AddNotShowTroopNum(EKillType killType) => killType | EKillType.eNotShowTroopDamage;

    /// <summary>Applies a hit on a troop that is not in a bunker. Each figure shows its own damage.</summary>
    static void DamageNormal(InstancedCombatUnit? attacker, InstancedCombatUnit target, DamageData data, EKillType killType)
    {
        // Copy the ids first. The hit may release the target, but its troop is still needed for the splash damage.
        var ownerId = target.ownerId;
        var uniqueId = target.uniqueId;
        if (data.Hits(target))
        {
            var hitKillType = data.isBreakDown ? killType | EKillType.eDamageNumBreak : killType;
            target.Hurted(attacker, data.isKill, data.damage, hitKillType);
        }
        // A kill type contains the style of the damage number. Splash damage has its own style.
        var splashKillType = TransToAoeDamageNum(killType);
        if (data.AOEdamage > 0)
        {
            var isSkill = InstancedCombatUnit.IsSkillNumType(killType);
            // A skill shows the sum of its splash damage as one number above the troop. So the hits on the single figures must not change
            // that number. A building has no troop, so its number keeps the usual style for splash damage.
            var figureKillType = isSkill ? AddNotShowTroopNum(killType) : splashKillType;
            var lostHp = ApplySplash(attacker, ownerId, uniqueId, data.AOEdamage, figureKillType, buildingKillType: splashKillType);
            if (isSkill) FindTroop(ownerId, uniqueId)?.ShowTroopDamageNum(change: -lostHp, killType);
        }
        // The server has listed the figures that the splash damage kills. Each of them shows the hit points that it loses.
        ApplySplashDeaths(attacker, data, splashKillType);
    }

    /// <summary>
    /// Applies a hit on a troop in a bunker. The bunker hides the soldiers, so the target shows a single damage number, with the sum for
    /// all of them. For the splash damage of a skill, the troop shows a number, too.
    /// </summary>
    static void DamageBunker(InstancedCombatUnit? attacker, InstancedCombatUnit target, DamageData data, EKillType killType)
    {
        var ownerId = target.ownerId;
        var uniqueId = target.uniqueId;
        // The hits on the single soldiers show no numbers. Their sum is shown at the end.
        var killTypeWithoutNumber = TransToNoDamageNum(killType);
        var isSkill = InstancedCombatUnit.IsSkillNumType(killType);
        // A skill with splash damage shows the sum as a number of its own above the troop. So its hits must not also add to the troop's
        // usual damage number.
        var hasTroopNumber = isSkill && data.AOEdamage > 0;
        var hitKillType = hasTroopNumber ? AddNotShowTroopNum(killTypeWithoutNumber) : killTypeWithoutNumber;
        var lostHp = data.Hits(target) ? target.Hurted(attacker, data.isKill, data.damage, hitKillType) : 0;
        // The direct hit may have killed the last soldier, and scripts may then have removed the troop.
        if (data.AOEdamage > 0 && FindTroop(ownerId, uniqueId) is not null)
        {
            lostHp += ApplySplash(attacker, ownerId, uniqueId, data.AOEdamage, hitKillType, buildingKillType: killTypeWithoutNumber);
            // This damage number belongs to the troop, and is seen from far away. The one that ShowDamageNum shows below belongs to the
            // figure, and is seen from nearby. Only that one includes the damage of the deaths that follow.
            if (isSkill) FindTroop(ownerId, uniqueId)?.ShowTroopDamageNum(change: -lostHp, killType);
        }
        lostHp += ApplySplashDeaths(attacker, data, killTypeWithoutNumber);
        // The number of a skill has its own style. All other hits get the normal style here, even if their weapon has another one.
        var numberKillType = isSkill ? killType : TransToNormalDamageNum(killType);
        target.ShowDamageNum(attacker, numberKillType, lostHp);
    }

    /// <summary>Applies a hit at once, without a shot. Targets that no longer exist are skipped.</summary>
    internal static void Settle(InstancedCombatUnit? attacker, DamageData data)
    {
        var weapon = DataCacheUtil.TryGetWeaponData(data.weaponId);
        // Without a shot, no explosion throws soldiers through the air (isFry), and the camera does not shake (isShock).
        var killType = weapon is null
            ? EKillType.eNormal
            : InstancedCombatUnit.GetKillType(isFry: false, isShock: false, weapon.EDamageNumType);
        var target = MapUnitUtil.GetInstancedCombatById(data.ownerId, data.uniqueId, data.unitId);
        if (target is not null && data.Hits(target)) target.Hurted(attacker, data.isKill, data.damage, killType);
        if (data.AOEdamage > 0) ApplySplash(attacker, data.ownerId, data.uniqueId, data.AOEdamage, killType, buildingKillType: killType);
        ApplySplashDeaths(attacker, data, killType);
    }

    /// <summary>
    /// Applies splash damage to all figures of a troop, or to a building. Returns by how much the shown hit points of the figures have
    /// dropped, or 0 for a building.
    /// </summary>
    static int ApplySplash(
        InstancedCombatUnit? attacker, uint ownerId, uint uniqueId, int damage, EKillType killType, EKillType buildingKillType)
    {
        var unit = MapUnitUtil.GetUnit(ownerId, uniqueId);
        if (unit?.GetCombatTroop()?.m_units is not { } figures)
        {
            if (unit?.IsBuilding() == true)
                unit._bindedCombatBuilding?.Hurted(attacker, isDead: false, damage, buildingKillType);
            // The result is meant for the damage number of the troop. A building has no troop, and Hurted has already shown its damage.
            return 0;
        }
        var lostHp = 0;
        // Showing a hit can call scripts, which may change the list. So go over a copy, and skip figures that are no longer in the troop.
        foreach (var figure in figures.Copied())
            if (figures.Contains(figure)) lostHp += figure.Hurted(attacker, isDead: false, damage, killType);
        return lostHp;
    }

    /// <summary>
    /// Kills the figures that the server has reported as killed by the splash damage of a hit. Returns by how much their shown hit points
    /// have dropped.
    /// </summary>
    static int ApplySplashDeaths(InstancedCombatUnit? attacker, DamageData data, EKillType killType)
    {
        var lostHp = 0;
        foreach (var unitId in data.aoeDeathList)
        {
            var figure = MapUnitUtil.GetInstancedCombatById(data.ownerId, data.uniqueId, unitId);
            // A figure is doomed when the server has reported it as dead. Any other figure is a new one with the id of the dead one, so
            // leave it alone.
            if (figure is not { IsAlive: true, isDoomed: true }) continue;
            // With isDead, the figure loses all hit points that it has left, whatever deltaHp says.
            lostHp += figure.Hurted(attacker, isDead: true, deltaHp: 0, killType);
        }
        return lostHp;
    }

    static CombatTroopIns? FindTroop(uint ownerId, uint uniqueId) => MapUnitUtil.GetUnit(ownerId, uniqueId)?.GetCombatTroop();
}
