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

    /// <summary>Seconds from the beginning of the skill to the impact, or 0 if this figure shows no impact.</summary>
    public float SkillHitDelay;

    /// <summary>Seconds from the beginning of the skill to the damage, or 0 if this figure does not apply the damage itself.</summary>
    public float DamageDelay;

    /// <summary>
    /// True if the effect at the impact has the same scale as the other effects of this figure, false to show it in its original size.
    /// </summary>
    public bool IsHitFxScale;

    /// <summary>When the figure starts to fade in, and when it is completely visible, in seconds from the beginning of the skill.</summary>
    public float AppearStartTime, AppearEndTime;

    /// <summary>Seconds that fading in takes.</summary>
    public float AppearTime;

    /// <summary>When the figure starts to fade out, and when it has disappeared, in seconds from the beginning of the skill.</summary>
    public float DisAppearStartTime, DisAppearEndTime;

    /// <summary>Seconds that fading out takes.</summary>
    public float DisAppearTime;

    /// <summary>Position of the figure relative to the troop at which it appears.</summary>
    public Vector3 ExtraPos;

    /// <summary>The share of the skill's damage that this figure applies, from 0 to 1.</summary>
    public float DamagePercent;

    /// <summary>The figure is turned by a random angle of up to this many degrees to either side.</summary>
    public float RadomDir;

    /// <summary>Resource ids of the effect on the ground that is turned like the figure, by the kind of ground.</summary>
    public Dictionary<BiomeType, string> DicRotGroundHitDirtFxResId = [];
    public WeaponData weaponData = new();
}
