namespace Trelm.Battle;

/// <summary>What the server says of a fight. Attackers are figures of this unit; targets are named by owner, unit and their own id.</summary>
/// <remarks>An id that is unknown changes nothing at all.</remarks>
public partial class BaseUnit
{
    public void AttackSwitchTarget(uint attackerUnitId, uint targetOwnerId, uint targetUniqueId, uint targetUnitId) { }

    /// <param name="enterTime">Seconds until the figure may fire.</param>
    public void InitUnitEnterTime(uint unitId, float enterTime) { }

    /// <param name="targetHp">What the target has left.</param>
    /// <param name="aoeDamage">What all of its troop lose.</param>
    /// <param name="aoeDeathIds">Whom that kills.</param>
    public void AddBattleDamage(
        uint attackerUnitId, uint weaponId, uint targetOwnerId, uint targetUniqueId, uint targetUnitId, int targetHp, int aoeDamage, bool isKill, bool isBreakDown,
        List<uint>? aoeDeathIds) { }

    /// <inheritdoc cref="AddBattleDamage"/>
    public void AddBattleAoe(
        uint attackerUnitId, uint weaponId, uint targetOwnerId, uint targetUniqueId, uint targetUnitId, int aoeDamage, List<uint>? aoeDeathIds) { }

    /// <inheritdoc cref="AddBattleDamage"/>
    public void SubBattleAOE(uint targetOwnerId, uint targetUniqueId, int aoeDamage) { }

    /// <param name="reloadingType">1 begins, 2 ends.</param>
    public void AddBattleReloading(uint attackerUnitId, uint weaponId, int reloadingType) { }

    public void SubBattleRecover(uint targetOwnerId, uint targetUniqueId, int healHp) { }

    /// <summary>Hits this unit at once, without a shot.</summary>
    public void SetBattleMsgImmediate(uint targetUnitId, int newHp, int aoeDamage, List<uint>? deathIds) { }

    public void AddOfficerSkillDamage(string officerId, BaseUnit? target, int damage, List<uint>? deathIds) { }
    public void AddOfficerSkillHpChange(string officerId, BaseUnit? target, int hpChange) { }
    public void AddOfficerSkillCDChange(float change) { }

    /// <param name="damageNumType">A <see cref="BattleConst.DamageNumType"/>.</param>
    public void RecoverHp(int hpChange, int troopHpChange, int damageNumType) { }
}
