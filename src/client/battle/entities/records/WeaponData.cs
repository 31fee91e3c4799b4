using Trelm.Map;

namespace Trelm.Battle;

/// <summary>How a weapon shoots, looks and sounds. Effects are named by their resource ids.</summary>
[Exposed]
public sealed class WeaponData
{
    /// <summary>For weapons without a record.</summary>
    public static readonly WeaponData DefaultVal = new();

    public uint id;

    /// <summary>Shots until it reloads.</summary>
    public int clipCapacity;

    /// <summary>In seconds.</summary>
    public float clipReloadTime, shootInterval;

    public string WeaponMeshId = "";
    public string MuzzleFlashFxResId = "", HumoidHurtResId = "", VehicleHurtResId = "", BunkerHurtResId = "", BuildingHurtResId = "", VehicleBreakFxResId = "";

    /// <summary>The points of the figure that fire in turn.</summary>
    public int FirePointNum;

    /// <summary>Its hits throw their victims.</summary>
    public bool IsFry;

    public int EDamageNumType;

    /// <summary>1 flies straight, 2 in an arc; any other hits at once.</summary>
    public int BulletType;
    public string BulletTrailResId = "";

    /// <summary>1 ends a bullet that leaves the picture.</summary>
    public int BulletDespawnType;

    public string CraterFxResId = "";
    public Dictionary<BiomeType, string> DicGroundHitDirtFxResId = [];
    public float HitGroundFxProbability, HitGroundFxArea, HitGroundMissLength, HitGroundMissWidth;

    /// <summary>Seconds from the start of the clip to the shot, and to its end.</summary>
    public float FireFxDelayDuration, FireAnimDuration;

    /// <summary>The bullet's kind knows what each of them means.</summary>
    public List<float>? BulletParams;

    public string AudioSingleFire = "", AudioGroupFire = "";

    /// <summary>When more figures than this fire, only the sound of the group plays.</summary>
    public int NumLimitGroupAudio;

    public string BounceFxResId = "", BounceBulletResId = "";
    public float BounceProbability, RandomAngleProbability, BounceOffsetAngle, BouncedDisableAngle, BounceMaxDistance, BounceMinDistance;
    public Dictionary<BiomeType, string> DicBounceGroundHitDirtFxResId = [];
}
