using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// Configuration of officers' skills. A skill is shown by one or more figures, such as planes. For each of them, scripts first call
/// <see cref="CreateOfficerSkillData"/>, and then the other methods, which do nothing for an unknown figure.
/// </summary>
public static partial class DataCacheUtil
{
    /// <summary>
    /// Returns the configuration of a skill. If it is missing, the scripts are asked to create it. Returns null when they do not, or for
    /// the id 0, which means no skill.
    /// </summary>
    public static OfficerSkillData? TryGetOfficerSkillData(uint skillId)
    {
        if (skillId == 0) return null;
        if (Cache.officerSkillDatas.TryGetValue(skillId, out var skill)) return skill;
        return AskScripts(Cache.officerSkillDatas, skillId, LuaMgr.Running?.LuaFuncTryCreateOfficerSkillData);
    }

    [NotExposed] public static OfficerSkillData GetOfficerSkillData(uint skillId) => GetOrCreate(Cache.officerSkillDatas, skillId);

    /// <summary>
    /// Adds a figure to a skill, or replaces the one with the same id. <see cref="OfficerSkillMeshData"/> describes the values.
    /// </summary>
    /// <param name="meshId">Id of the figure within the skill.</param>
    /// <param name="locationType">A <see cref="SkillMeshLocationType"/>.</param>
    public static void CreateOfficerSkillData(
        uint skillId, string meshId, int armyMesh, float fireDelay, int locationType, int animIndex, float hitDelay, bool isHitFxScale,
        float damageDelay)
    {
        var skill = GetOfficerSkillData(skillId);
        skill.Id = skillId;
        skill.MeshData[meshId] = new()
        {
            SkillIdMeshId = meshId,
            ArmyMesh = armyMesh,
            FireDelayDuration = fireDelay,
            SkillLocationType = (SkillMeshLocationType)locationType,
            SkillAnimIndex = animIndex,
            SkillHitDelay = hitDelay,
            IsHitFxScale = isHitFxScale,
            DamageDelay = damageDelay,
        };
    }

    /// <summary>Sets when a figure fades in and out, in seconds since the start of the skill.</summary>
    public static void CreateOfficerSkillMeshAppearTime(
        uint skillId, string meshId, float appearStart, float appearEnd, float disappearStart, float disappearEnd)
    {
        if (FindSkillFigure(skillId, meshId) is not { } figure) return;
        figure.AppearStartTime = appearStart;
        figure.AppearEndTime = appearEnd;
        figure.AppearTime = appearEnd - appearStart;
        figure.DisAppearStartTime = disappearStart;
        figure.DisAppearEndTime = disappearEnd;
        figure.DisAppearTime = disappearEnd - disappearStart;
    }

    /// <summary>Sets the effects of a figure's shots: the muzzle flash, and a hit on each kind of target.</summary>
    /// <param name="isFry">1 when the hits explode, otherwise 0.</param>
    /// <param name="damageNumType">The style of the damage numbers, a <see cref="BattleConst.DamageNumType"/>.</param>
    public static void CreateOfficerSkillWeaponFx(
        uint skillId, string meshId, string? muzzleFlash, string? humanoidHurt, string? vehicleHurt, string? bunkerHurt,
        string? buildingHurt, int isFry, int damageNumType)
    {
        if (FindSkillFigure(skillId, meshId)?.weaponData is not { } weapon) return;
        SetHitFx(weapon, muzzleFlash, humanoidHurt, vehicleHurt, bunkerHurt, buildingHurt);
        weapon.FirePointNum = 1;
        weapon.IsFry = isFry == 1;
        weapon.EDamageNumType = damageNumType;
    }

    /// <summary>
    /// Sets the effects of a figure's shots on each kind of ground. The last four are additional ones that are turned like the figure.
    /// </summary>
    public static void CreateOfficerSkillWeaponHitGroundFx(
        uint skillId, string meshId, string? grass, string? snow, string? desert, string? wasteland, string? rotGrass, string? rotSnow,
        string? rotDesert, string? rotWasteland)
    {
        if (FindSkillFigure(skillId, meshId) is not { } figure) return;
        figure.weaponData.DicGroundHitDirtFxResId = FxByGround(grass, snow, desert, wasteland);
        figure.DicRotGroundHitDirtFxResId = FxByGround(rotGrass, rotSnow, rotDesert, rotWasteland);
    }

    public static void CreateOfficerSkillBulletData(uint skillId, string meshId, int bulletType, string? trail, int despawnType)
    {
        if (FindSkillFigure(skillId, meshId)?.weaponData is not { } weapon) return;
        weapon.BulletType = bulletType;
        weapon.BulletTrailResId = trail ?? "";
        weapon.BulletDespawnType = despawnType;
    }

    public static void CreateOfficerSkillMeshExtraPos(uint skillId, string meshId, float x, float y, float z) =>
        FindSkillFigure(skillId, meshId)?.ExtraPos = new(x, y, z);

    public static void CreateOfficerSkillBulletParams(uint skillId, string meshId) =>
        FindSkillFigure(skillId, meshId)?.weaponData.BulletParams = [];

    public static void AddOfficerSkillBulletParams(uint skillId, string meshId, float value) =>
        FindSkillFigure(skillId, meshId)?.weaponData.BulletParams?.Add(value);

    public static void CreateOfficerSkillDamagePercent(uint skillId, string meshId, float percent) =>
        FindSkillFigure(skillId, meshId)?.DamagePercent = percent;

    /// <summary>Sets how far from its target a skill can hit the ground, and how far its figure can turn away from the target.</summary>
    /// <param name="lengthOffset">Greatest distance from the target in the direction of the shot.</param>
    /// <param name="widthOffset">Greatest distance from the target to either side.</param>
    /// <param name="randomDir">Greatest angle between the figure and the direction to the target, in degrees.</param>
    public static void CreateOfficerSkillHitGroundOffset(
        uint skillId, string meshId, float lengthOffset, float widthOffset, float randomDir)
    {
        if (FindSkillFigure(skillId, meshId) is not { } figure) return;
        figure.weaponData.HitGroundMissLength = lengthOffset;
        figure.weaponData.HitGroundMissWidth = widthOffset;
        figure.RadomDir = randomDir;
    }

    /// <summary>Returns the configuration of a figure that shows a skill, or null when it is unknown.</summary>
    static OfficerSkillMeshData? FindSkillFigure(uint skillId, string meshId) =>
        GetOfficerSkillData(skillId).MeshData.GetValueOrDefault(meshId);
}
