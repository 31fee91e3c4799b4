using Trelm.Map;

namespace Trelm.Battle;

/// <summary>The configuration of one figure in an officer's skill.</summary>
[Exposed]
public sealed class OfficerSkillMeshData
{
    public string SkillIdMeshId = "";
    public int ArmyMesh;
    public SkillMeshLocationType SkillLocationType;
    public int SkillAnimIndex;

    /// <summary>Seconds from the beginning of the skill to the shot.</summary>
    public float FireDelayDuration;

    /// <summary>Seconds from the beginning of the skill to the impact.</summary>
    public float SkillHitDelay;

    /// <summary>Seconds from the beginning of the skill to the damage.</summary>
    public float DamageDelay;

    /// <summary>True if the effect of the impact is scaled like the other effects of this figure.</summary>
    public bool IsHitFxScale;

    /// <summary>When the figure fades in and out, in seconds from the beginning of the skill, and how long each fade takes.</summary>
    public float AppearStartTime, AppearEndTime, AppearTime, DisAppearStartTime, DisAppearEndTime, DisAppearTime;

    public Vector3 ExtraPos;
    public float DamagePercent, RadomDir;
    public Dictionary<BiomeType, string> DicRotGroundHitDirtFxResId = [];
    public WeaponData weaponData = new();
}
