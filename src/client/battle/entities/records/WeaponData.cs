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

    /// <summary>Not used by the client itself, but scripts can read it.</summary>
    public string WeaponMeshId = "";
    public string MuzzleFlashFxResId = "";

    /// <summary>The effect that a heavy hit has on a vehicle, in place of the usual one. The server decides which hits are heavy.</summary>
    public string VehicleBreakFxResId = "";

    /// <summary>The effects of a hit on each kind of target.</summary>
    public string HumoidHurtResId = "", VehicleHurtResId = "", BunkerHurtResId = "", BuildingHurtResId = "";

    /// <summary>Number of muzzles, which fire in turn.</summary>
    public int FirePointNum;

    /// <summary>True when hits explode, which can throw soldiers through the air.</summary>
    public bool IsFry;

    /// <summary>The style of the damage numbers, a <see cref="BattleConst.DamageNumType"/>.</summary>
    public int EDamageNumType;

    /// <summary>
    /// A <see cref="BaseBullet.BulletType"/>: 1 flies straight, 2 in an arc. Any other value has no projectile, and hits at once.
    /// </summary>
    public int BulletType;
    public string BulletTrailResId = "";

    /// <summary>Not used by the client. 1 is meant to end a bullet that leaves the view.</summary>
    public int BulletDespawnType;

    public string CraterFxResId = "";

    /// <summary>The effect of a shot that hits the ground, by the kind of ground.</summary>
    public Dictionary<BiomeType, string> DicGroundHitDirtFxResId = [];

    /// <summary>Not used by the client itself, but scripts can read these values.</summary>
    public float HitGroundFxProbability, HitGroundFxArea;

    /// <summary>
    /// The largest distances by which a shot misses its target: along the line from the attacker to the target, and to either side of it.
    /// </summary>
    public float HitGroundMissLength, HitGroundMissWidth;

    /// <summary>Seconds from the start of the animation for firing to the shot.</summary>
    public float FireFxDelayDuration;

    /// <summary>Duration of the animation for firing in seconds.</summary>
    public float FireAnimDuration;

    /// <summary>Parameters of the projectile, such as its speed. Their meaning depends on <see cref="BulletType"/>.</summary>
    public List<float>? BulletParams;

    public string AudioSingleFire = "", AudioGroupFire = "";

    /// <summary>While this many figures are firing, further shots play only the sound of the group.</summary>
    public int NumLimitGroupAudio;

    /// <summary>The effect on a hull that deflects a bullet, and the deflected bullet itself.</summary>
    public string BounceFxResId = "", BounceBulletResId = "";

    /// <summary>The probability that the hull of a vehicle deflects a bullet.</summary>
    public float BounceProbability;

    /// <summary>
    /// The probability that a deflected bullet flies in any direction away from the hull, instead of roughly in the direction of its exact
    /// reflection.
    /// </summary>
    public float RandomAngleProbability;

    /// <summary>The largest angle, in degrees, between the direction of a deflected bullet and its exact reflection.</summary>
    public float BounceOffsetAngle;

    /// <summary>The smallest angle, in degrees, between the hull and the random direction of a deflected bullet.</summary>
    public float BouncedDisableAngle;

    /// <summary>The largest and the smallest distance from the hull at which a deflected bullet hits the ground.</summary>
    public float BounceMaxDistance, BounceMinDistance;

    /// <summary>The effect of a deflected bullet that hits the ground, by the kind of ground.</summary>
    public Dictionary<BiomeType, string> DicBounceGroundHitDirtFxResId = [];
}
