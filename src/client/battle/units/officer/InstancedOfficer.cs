namespace Trelm.Battle;

/// <summary>A figure that acts out an officer's skill. It is its own weapon.</summary>
public sealed class InstancedOfficer : InstancedCombatUnit, IWeapon
{
    /// <summary>What it is acting out.</summary>
    public enum OfficerSkillType { None, Damage, Recover }

    public OfficerSkillMeshData SkillData { get; private set; } = null!;

    public void InitOfficer(CombatOfficerIns officer, OfficerSkillMeshData skillData, uint guildId) => SkillData = skillData;
    public void PlaySkill(InstancedCombatUnit target, int damage, List<uint>? deathIds) { }
    public void PlaySkillRecover(BaseUnit target, int healHp, int troopHealHp) { }

    /// <inheritdoc cref="UnitWeapon.UseBullet"/>
    public bool UseBullet(int bulletType, InstancedCombatUnit target, DamageMgr.DamageData? data) => false;

    public Vector3 GetCurFirePointPos() => default;
    public Quaternion GetCurFirePointRot() => Quaternion.Identity;
    public WeaponData GetWeaponData() => SkillData.weaponData;
}
