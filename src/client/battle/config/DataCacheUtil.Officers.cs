using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// Configuration of officers' skills. Scripts call <see cref="CreateOfficerSkillData"/> first for each figure of a skill. The other methods
/// do nothing for an unknown figure.
/// </summary>
public static partial class DataCacheUtil
{
    /// <summary>Returns the record of a skill, or null when the scripts know none. The id 0 stands for no skill.</summary>
    public static OfficerSkillData? TryGetOfficerSkillData(uint skillId)
    {
        if (skillId == 0) return null;
        return Cache.officerSkillDatas.TryGetValue(skillId, out var skill) ? skill : Pull(Cache.officerSkillDatas, skillId, LuaMgr.Running?.LuaFuncTryCreateOfficerSkillData);
    }

    [NotExposed] public static OfficerSkillData GetOfficerSkillData(uint skillId) => GetOrMake(Cache.officerSkillDatas, skillId);

    /// <param name="locationType">A <see cref="SkillMeshLocationType"/>.</param>
    public static void CreateOfficerSkillData(
        uint skillId, string meshId, int armyMesh, float fireDelay, int locationType, int animIndex, float hitDelay, bool isHitFxScale, float damageDelay)
    {
        var skill = GetOfficerSkillData(skillId);
        skill.Id = skillId;
        skill.MeshData[meshId] = new()
        {
            SkillIdMeshId = meshId, ArmyMesh = armyMesh, FireDelayDuration = fireDelay, SkillLocationType = (SkillMeshLocationType)locationType,
            SkillAnimIndex = animIndex, SkillHitDelay = hitDelay, IsHitFxScale = isHitFxScale, DamageDelay = damageDelay,
        };
    }

    public static void CreateOfficerSkillMeshAppearTime(uint skillId, string meshId, float appearStart, float appearEnd, float disappearStart, float disappearEnd)
    {
        if (FigureOf(skillId, meshId) is not { } figure) return;
        (figure.AppearStartTime, figure.AppearEndTime, figure.AppearTime) = (appearStart, appearEnd, appearEnd - appearStart);
        (figure.DisAppearStartTime, figure.DisAppearEndTime, figure.DisAppearTime) = (disappearStart, disappearEnd, disappearEnd - disappearStart);
    }

    public static void CreateOfficerSkillWeaponFx(
        uint skillId, string meshId, string? muzzleFlash, string? humanoidHurt, string? vehicleHurt, string? bunkerHurt, string? buildingHurt,
        int isFry, int damageNumType)
    {
        if (FigureOf(skillId, meshId)?.weaponData is not { } weapon) return;
        SetHitFx(weapon, muzzleFlash, humanoidHurt, vehicleHurt, bunkerHurt, buildingHurt);
        (weapon.FirePointNum, weapon.IsFry, weapon.EDamageNumType) = (1, isFry == 1, damageNumType);
    }

    public static void CreateOfficerSkillWeaponHitGroundFx(
        uint skillId, string meshId, string? grass, string? snow, string? desert, string? wasteland, string? rotGrass, string? rotSnow,
        string? rotDesert, string? rotWasteland)
    {
        if (FigureOf(skillId, meshId) is not { } figure) return;
        figure.weaponData.DicGroundHitDirtFxResId = FxByGround(grass, snow, desert, wasteland);
        figure.DicRotGroundHitDirtFxResId = FxByGround(rotGrass, rotSnow, rotDesert, rotWasteland);
    }

    public static void CreateOfficerSkillBulletData(uint skillId, string meshId, int bulletType, string? trail, int despawnType)
    {
        if (FigureOf(skillId, meshId)?.weaponData is { } weapon)
            (weapon.BulletType, weapon.BulletTrailResId, weapon.BulletDespawnType) = (bulletType, trail ?? "", despawnType);
    }

    public static void CreateOfficerSkillMeshExtraPos(uint skillId, string meshId, float x, float y, float z) =>
        FigureOf(skillId, meshId)?.ExtraPos = new(x, y, z);

    public static void CreateOfficerSkillBulletParams(uint skillId, string meshId) => FigureOf(skillId, meshId)?.weaponData.BulletParams = [];
    public static void AddOfficerSkillBulletParams(uint skillId, string meshId, float value) => FigureOf(skillId, meshId)?.weaponData.BulletParams?.Add(value);

    public static void CreateOfficerSkillDamagePercent(uint skillId, string meshId, float percent) =>
        FigureOf(skillId, meshId)?.DamagePercent = percent;

    public static void CreateOfficerSkillHitGroundOffset(uint skillId, string meshId, float lengthOffset, float widthOffset, float randomDir)
    {
        if (FigureOf(skillId, meshId) is not { } figure) return;
        (figure.weaponData.HitGroundMissLength, figure.weaponData.HitGroundMissWidth, figure.RadomDir) = (lengthOffset, widthOffset, randomDir);
    }

    static OfficerSkillMeshData? FigureOf(uint skillId, string meshId) => GetOfficerSkillData(skillId).MeshData.GetValueOrDefault(meshId);
}
