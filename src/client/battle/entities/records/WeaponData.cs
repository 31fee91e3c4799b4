using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Configuration of a weapon: how it shoots, looks and sounds. Effects are given by their resource ids.</summary>
[Exposed]
public sealed class WeaponData
{
    /// <summary>An empty record, for figures without a weapon.</summary>
    public static readonly WeaponData DefaultVal = new();

    public uint id;

    /// <summary>Number of shots until the weapon has to reload.</summary>
    public int clipCapacity;

    /// <summary>Seconds that the weapon takes to reload.</summary>
    public float clipReloadTime;

    /// <summary>Seconds between two shots.</summary>
    public float shootInterval;

    public string WeaponMeshId = "";
    public string MuzzleFlashFxResId = "", VehicleBreakFxResId = "";
    public string HumoidHurtResId = "", VehicleHurtResId = "", BunkerHurtResId = "", BuildingHurtResId = "";

    /// <summary>Number of muzzles, which fire in turn.</summary>
    public int FirePointNum;

    /// <summary>True when hits explode, which can throw soldiers through the air.</summary>
    public bool IsFry;

    public int EDamageNumType;

    /// <summary>
    /// A <see cref="BaseBullet.BulletType"/>: 1 flies straight, 2 in an arc. Any other value has no projectile, and hits at once.
    /// </summary>
    public int BulletType;
    public string BulletTrailResId = "";

    /// <summary>Not used by the client. 1 is meant to end a bullet that leaves the view.</summary>
    public int BulletDespawnType;

    public string CraterFxResId = "";
    public Dictionary<BiomeType, string> DicGroundHitDirtFxResId = [];
    public float HitGroundFxProbability, HitGroundFxArea, HitGroundMissLength, HitGroundMissWidth;

    /// <summary>Seconds from the start of the animation for firing to the shot.</summary>
    public float FireFxDelayDuration;

    /// <summary>Duration of the animation for firing in seconds.</summary>
    public float FireAnimDuration;

    /// <summary>Parameters of the projectile, such as its speed. Their meaning depends on <see cref="BulletType"/>.</summary>
    public List<float>? BulletParams;

    public string AudioSingleFire = "", AudioGroupFire = "";

    /// <summary>While this many figures are firing, further shots play only the sound of the group.</summary>
    public int NumLimitGroupAudio;

    public string BounceFxResId = "", BounceBulletResId = "";
    public float BounceProbability, RandomAngleProbability, BounceOffsetAngle, BouncedDisableAngle, BounceMaxDistance, BounceMinDistance;
    public Dictionary<BiomeType, string> DicBounceGroundHitDirtFxResId = [];
}
