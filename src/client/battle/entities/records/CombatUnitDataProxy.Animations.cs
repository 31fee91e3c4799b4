using static Trelm.Battle.ECombatUnitAnimationType;

namespace Trelm.Battle;

/// <summary>
/// Animation clips of the figures: their configured names, and their indices in the animation data, or -1 for a missing clip.
/// </summary>
public sealed partial class CombatUnitDataProxy
{
    /// <summary>Names of the clips, by <see cref="ECombatUnitAnimationType"/>.</summary>
    public Dictionary<int, string>? animations;

    /// <summary>Clip indices for vehicles and guns.</summary>
    [NotExposed]
    public int
        IdleAnimIndex = Missing, SpecialIdleAnimIndex = Missing, RunAnimIndex = Missing, RunLeftAnimIndex = Missing, RunRightAnimIndex = Missing,
        WalkAnimIndex = Missing, FireForwardAnimIndex = Missing, FireBackwardAnimIndex = Missing, FireLeftAnimIndex = Missing,
        FireRightAnimIndex = Missing, StopAnimIndex = Missing, DeadAnimIndex = Missing, Dead2AnimIndex = Missing, Dead2EndAnimIndex = Missing,
        Dead3AnimIndex = Missing, TowedArtilleryStretchAnimIndex = Missing, TowedArtilleryFoldAnimIndex = Missing,
        TowedArtilleryFoldIdleAnimIndex = Missing;

    /// <summary>Clip indices for infantry.</summary>
    [NotExposed]
    public int
        NormalIdleIndex = Missing, IdleHeadLeftRight = Missing, IdleDustedIndex = Missing, IdleTurnLeftRightIndex = Missing, IdleJumpIndex = Missing,
        IdleCheckGunIndex = Missing, StandAttackBeginIndex = Missing, StandAttackingIndex = Missing, StandAttackIdleIndex = Missing,
        StandAttackEndIndex = Missing, InfantryReloadingIndex = Missing, SquatAttackBeginIndex = Missing, SquatAttackingIndex = Missing,
        SquatAttackIdleIndex = Missing, SquatAttackEndIndex = Missing, InfantrySquatReloadingIndex = Missing, ProneAttackBeginIndex = Missing,
        ProneAttackingIndex = Missing, ProneAttackIdleIndex = Missing, ProneAttackEndIndex = Missing, InfantryProneReloadingIndex = Missing,
        InfantryProneTurnLeftIndex = Missing, InfantryProneTurnRightIndex = Missing, ThrowGrenadeIndex = Missing, RunFowardIndex1 = Missing,
        RunFowardIndex2 = Missing, RunForwardStopIndex = Missing, WalkForwardIndex1 = Missing, WalkForwardIndex2 = Missing, WalkForwardIndex3 = Missing,
        WalkBackwardIndex1 = Missing, WalkLeftIndex1 = Missing, WalkRightIndex1 = Missing, DeathIndex1 = Missing, DeathIndex2 = Missing,
        DeathIndex3 = Missing, DeathSquatIndex = Missing, DeathProneIndex = Missing, DeathFlyIndex1 = Missing, DeathFlyIndex2 = Missing,
        DeathFlySlide1 = Missing, DeathFlySlide2 = Missing, ArtillerymenFireIndex = Missing;

    public string? GetAnimationName(int animType) => animations?.GetValueOrDefault(animType);
    public int GetAnimationIndex(int animType) => GetAnimationIndex(GetAnimationName(animType));

    public int GetAnimationIndex(string? name) => string.IsNullOrEmpty(name) ? Missing : character?.animationDataSet?.GetAnimationIndex(name) ?? Missing;

    /// <summary>Finds the indices of all clips. Called after their names were set.</summary>
    [NotExposed]
    public void PostInitAnimations()
    {
        if (UnitTypeId == (int)ECombatUnitType.Humanoid) FindInfantryClips();
        else FindVehicleClips();
    }

    void FindVehicleClips()
    {
        IdleAnimIndex = ClipOf(VehicleIdleAnim);
        SpecialIdleAnimIndex = ClipOf(VehicleSpecialIdleAnim);
        RunAnimIndex = ClipOf(VehicleRunAnim);
        RunLeftAnimIndex = ClipOf(VehicleRunLeftAnim);
        RunRightAnimIndex = ClipOf(VehicleRunRightAnim);
        WalkAnimIndex = ClipOf(VehicleWalkAnim);
        FireForwardAnimIndex = ClipOf(VehicleFireForwardAnim);
        FireBackwardAnimIndex = ClipOf(VehicleFireBackwardAnim);
        FireLeftAnimIndex = ClipOf(VehicleFireLeftAnim);
        FireRightAnimIndex = ClipOf(VehicleFireRightAnim);
        StopAnimIndex = ClipOf(VehicleStopAnim);
        DeadAnimIndex = ClipOf(VehicleDeadAnim);
        Dead2AnimIndex = ClipOf(VehicleDead2Anim);
        Dead2EndAnimIndex = ClipOf(VehicleDead2EndAnim);
        Dead3AnimIndex = ClipOf(VehicleDead3Anim);
        TowedArtilleryStretchAnimIndex = ClipOf(TowedArtilleryStretch);
        TowedArtilleryFoldAnimIndex = ClipOf(TowedArtilleryFold);
        TowedArtilleryFoldIdleAnimIndex = ClipOf(TowedArtilleryFoldIdle);
    }

    void FindInfantryClips()
    {
        NormalIdleIndex = ClipOf(InfantryNormalIdle);
        IdleHeadLeftRight = ClipOf(InfantryIdleHeadLeftRight);
        IdleDustedIndex = ClipOf(InfantryIdleDusted);
        IdleTurnLeftRightIndex = ClipOf(InfantryIdleTurnLeftRight);
        IdleJumpIndex = ClipOf(InfantryIdleJump);
        IdleCheckGunIndex = ClipOf(InfantryIdleCheckGun);
        StandAttackBeginIndex = ClipOf(InfantryStandAttackBegin);
        StandAttackingIndex = ClipOf(InfantryStandAttacking);
        StandAttackIdleIndex = ClipOf(InfantryStandAttackIdle);
        StandAttackEndIndex = ClipOf(InfantryStandAttackEnd);
        InfantryReloadingIndex = ClipOf(InfantryReloading);
        SquatAttackBeginIndex = ClipOf(InfantrySquatAttackBegin);
        SquatAttackingIndex = ClipOf(InfantrySquatAttacking);
        SquatAttackIdleIndex = ClipOf(InfantrySquatAttackIdle);
        SquatAttackEndIndex = ClipOf(InfantrySquatAttackEnd);
        InfantrySquatReloadingIndex = ClipOf(InfantrySquatReloading);
        ProneAttackBeginIndex = ClipOf(InfantryProneAttackBegin);
        ProneAttackingIndex = ClipOf(InfantryProneAttacking);
        ProneAttackIdleIndex = ClipOf(InfantryProneAttackIdle);
        ProneAttackEndIndex = ClipOf(InfantryProneAttackEnd);
        InfantryProneReloadingIndex = ClipOf(InfantryProneReloading);
        InfantryProneTurnLeftIndex = ClipOf(InfantryProneTurnLeft);
        InfantryProneTurnRightIndex = ClipOf(InfantryProneTurnRight);
        ThrowGrenadeIndex = ClipOf(InfantryThrowGrenade);
        RunFowardIndex1 = ClipOf(InfantryRunFoward1);
        RunFowardIndex2 = ClipOf(InfantryRunFoward2);
        RunForwardStopIndex = ClipOf(InfantryRunForwardStop);
        WalkForwardIndex1 = ClipOf(InfantryWalkForward1);
        WalkForwardIndex2 = ClipOf(InfantryWalkForward2);
        WalkForwardIndex3 = ClipOf(InfantryWalkForward3);
        WalkBackwardIndex1 = ClipOf(InfantryWalkBackward1);
        WalkLeftIndex1 = ClipOf(InfantryWalkLeft1);
        WalkRightIndex1 = ClipOf(InfantryWalkRight1);
        DeathIndex1 = ClipOf(InfantryDeath1);
        DeathIndex2 = ClipOf(InfantryDeath2);
        DeathIndex3 = ClipOf(InfantryDeath3);
        DeathSquatIndex = ClipOf(InfantrySquatDeath);
        DeathProneIndex = ClipOf(InfantryProneDeath);
        DeathFlyIndex1 = ClipOf(InfantryDeathFly1);
        DeathFlyIndex2 = ClipOf(InfantryDeathFly2);
        DeathFlySlide1 = ClipOf(InfantryDeathFlySlide1);
        DeathFlySlide2 = ClipOf(InfantryDeathFlySlide2);
        ArtillerymenFireIndex = ClipOf(InfantryArtilleryFire);
    }

    int ClipOf(ECombatUnitAnimationType type) => GetAnimationIndex((int)type);
}
