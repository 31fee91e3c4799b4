using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// Configuration of weapons. <see cref="WeaponData"/> describes the values. Each method creates the configuration of the weapon if it is
/// missing, so scripts can call these methods in any order.
/// </summary>
public static partial class DataCacheUtil
{
    /// <summary>
    /// Returns the configuration of a weapon. If it is missing, the scripts are asked to create it. Returns null when they do not, or for
    /// the id 0, which means no weapon.
    /// </summary>
    public static WeaponData? TryGetWeaponData(uint weaponId)
    {
        if (weaponId == 0) return null;
        if (Cache.weaponDatas.TryGetValue(weaponId, out var weapon)) return weapon;
        return AskScripts(Cache.weaponDatas, weaponId, LuaMgr.Running?.LuaFuncTryCreateCacheWeaponData);
    }

    [NotExposed] public static WeaponData GetWeaponData(uint weaponId) => GetOrCreate(Cache.weaponDatas, weaponId);

    /// <summary>Sets how many shots a weapon fires before it reloads, how long this takes, and the time between two shots.</summary>
    public static void CreateWeaponClip(uint weaponId, int clipCapacity, float clipReloadTime, float shootInterval)
    {
        var weapon = GetWeaponData(weaponId);
        weapon.id = weaponId;
        weapon.clipCapacity = clipCapacity;
        weapon.clipReloadTime = clipReloadTime;
        weapon.shootInterval = shootInterval;
    }

    /// <summary>Sets the effects of a weapon's shots: the muzzle flash, and a hit on each kind of target.</summary>
    /// <param name="vehicleBreak">Effect of a heavy hit on a vehicle, in place of <paramref name="vehicleHurt"/>.</param>
    public static void CreateWeaponFx(
        uint weaponId, string? weaponMeshId, string? muzzleFlash, string? humanoidHurt, string? vehicleHurt, string? bunkerHurt,
        string? buildingHurt, string? vehicleBreak)
    {
        var weapon = GetWeaponData(weaponId);
        weapon.WeaponMeshId = weaponMeshId ?? "";
        SetHitFx(weapon, muzzleFlash, humanoidHurt, vehicleHurt, bunkerHurt, buildingHurt);
        weapon.VehicleBreakFxResId = Fx(vehicleBreak);
    }

    /// <summary>Sets the number of muzzles, whether the shots explode (1) or not, and the style of the damage numbers.</summary>
    public static void CreateWeaponAttr(uint weaponId, int firePointNum, int isFry, int damageNumType)
    {
        var weapon = GetWeaponData(weaponId);
        weapon.FirePointNum = firePointNum;
        weapon.IsFry = isFry == 1;
        weapon.EDamageNumType = damageNumType;
    }

    public static void CreateWeaponBullet(uint weaponId, int bulletType, string? trail, int despawnType)
    {
        var weapon = GetWeaponData(weaponId);
        weapon.BulletType = bulletType;
        weapon.BulletTrailResId = Fx(trail);
        weapon.BulletDespawnType = despawnType;
    }

    public static void CreateWeaponCrater(uint weaponId, string? crater) => GetWeaponData(weaponId).CraterFxResId = Fx(crater);

    public static void CreateWeaponHitGroundFx(uint weaponId, string? grass, string? snow, string? desert, string? wasteland) =>
        GetWeaponData(weaponId).DicGroundHitDirtFxResId = FxByGround(grass, snow, desert, wasteland);

    /// <summary>Sets how far from the target a shot can land that misses: along and across the line of fire.</summary>
    /// <param name="probability">Not used.</param>
    public static void CreateWeaponHitGround(uint weaponId, float probability, float missLength, float missWidth)
    {
        var weapon = GetWeaponData(weaponId);
        weapon.HitGroundFxProbability = probability;
        weapon.HitGroundMissLength = missLength;
        weapon.HitGroundMissWidth = missWidth;
    }

    public static void CreateWeaponFireAnim(uint weaponId, float fireFxDelay, float fireAnimDuration)
    {
        var weapon = GetWeaponData(weaponId);
        weapon.FireFxDelayDuration = fireFxDelay;
        weapon.FireAnimDuration = fireAnimDuration;
    }

    public static void CreateWeaponAudio(uint weaponId, string? singleFire, string? groupFire, int groupLimit)
    {
        var weapon = GetWeaponData(weaponId);
        weapon.AudioSingleFire = singleFire ?? "";
        weapon.AudioGroupFire = groupFire ?? "";
        weapon.NumLimitGroupAudio = groupLimit;
    }

    public static void CreateWeaponBulletParams(uint weaponId) => GetWeaponData(weaponId).BulletParams = [];
    public static void AddWeaponBulletParams(uint weaponId, float value) => GetWeaponData(weaponId).BulletParams?.Add(value);

    /// <summary>Sets how the hull of a vehicle deflects the weapon's bullets. Angles are in degrees.</summary>
    /// <param name="probability">Probability that the hull deflects a bullet, from 0 to 1.</param>
    /// <param name="randomAngleProbability">
    /// 1 when deflected bullets fly in any direction away from the hull, 0 when they fly roughly in the direction of their reflection.
    /// </param>
    /// <param name="offsetAngle">Largest angle between the direction of a deflected bullet and its exact reflection.</param>
    /// <param name="maxDisableAngle">Smallest angle between the hull and a random direction.</param>
    /// <param name="minDistance">Smallest distance from the hull at which a deflected bullet hits the ground.</param>
    /// <param name="maxDistance">Largest distance from the hull at which a deflected bullet hits the ground.</param>
    public static void CreateBounceData(
        uint weaponId, string? bounceFx, string? bounceBullet, float probability, int randomAngleProbability, int offsetAngle,
        int maxDisableAngle, float minDistance, float maxDistance)
    {
        var weapon = GetWeaponData(weaponId);
        weapon.BounceFxResId = Fx(bounceFx);
        weapon.BounceBulletResId = Fx(bounceBullet);
        weapon.BounceProbability = probability;
        weapon.RandomAngleProbability = randomAngleProbability;
        weapon.BounceOffsetAngle = offsetAngle;
        weapon.BouncedDisableAngle = maxDisableAngle;
        weapon.BounceMinDistance = minDistance;
        weapon.BounceMaxDistance = maxDistance;
    }

    public static void CreateBounceHitGroundFx(uint weaponId, string? normal, string? snow, string? desert, string? wasteland) =>
        GetWeaponData(weaponId).DicBounceGroundHitDirtFxResId = FxByGround(normal, snow, desert, wasteland);

    /// <summary>Sets the muzzle flash, and the effect of a hit on each kind of target.</summary>
    static void SetHitFx(
        WeaponData weapon, string? muzzleFlash, string? humanoidHurt, string? vehicleHurt, string? bunkerHurt, string? buildingHurt)
    {
        weapon.MuzzleFlashFxResId = Fx(muzzleFlash);
        weapon.HumoidHurtResId = Fx(humanoidHurt);
        weapon.VehicleHurtResId = Fx(vehicleHurt);
        weapon.BunkerHurtResId = Fx(bunkerHurt);
        weapon.BuildingHurtResId = Fx(buildingHurt);
    }
}
