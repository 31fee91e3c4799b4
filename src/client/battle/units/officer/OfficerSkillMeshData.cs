using Trelm.Map;

namespace Trelm.Battle;

/// <summary>One figure of an officer's skill.</summary>
[Exposed]
public sealed class OfficerSkillMeshData
{
    public string SkillIdMeshId = "";
    public int ArmyMesh;
    public SkillMeshLocationType SkillLocationType;
    public int SkillAnimIndex;

    /// <summary>In seconds.</summary>
    public float FireDelayDuration, SkillHitDelay, DamageDelay;

    /// <summary>The effect of a hit grows with its target.</summary>
    public bool IsHitFxScale;

    /// <summary>When it comes and goes, and how long each takes.</summary>
    public float AppearStartTime, AppearEndTime, AppearTime, DisAppearStartTime, DisAppearEndTime, DisAppearTime;

    public Vector3 ExtraPos;
    public float DamagePercent, RadomDir;
    public Dictionary<BiomeType, string> DicRotGroundHitDirtFxResId = [];
    public WeaponData weaponData = new();
}
