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
        IdleAnimIndex = Missing, SpecialIdleAnimIndex = Missing, RunAnimIndex = Missing, RunLeftAnimIndex = Missing,
        RunRightAnimIndex = Missing, WalkAnimIndex = Missing, FireForwardAnimIndex = Missing, FireBackwardAnimIndex = Missing,
        FireLeftAnimIndex = Missing, FireRightAnimIndex = Missing, StopAnimIndex = Missing, DeadAnimIndex = Missing,
        Dead2AnimIndex = Missing, Dead2EndAnimIndex = Missing, Dead3AnimIndex = Missing, TowedArtilleryStretchAnimIndex = Missing,
        TowedArtilleryFoldAnimIndex = Missing, TowedArtilleryFoldIdleAnimIndex = Missing;

    /// <summary>Clip indices for infantry.</summary>
    [NotExposed]
    public int
        NormalIdleIndex = Missing, IdleHeadLeftRight = Missing, IdleDustedIndex = Missing, IdleTurnLeftRightIndex = Missing,
        IdleJumpIndex = Missing, IdleCheckGunIndex = Missing, StandAttackBeginIndex = Missing, StandAttackingIndex = Missing,
        StandAttackIdleIndex = Missing, StandAttackEndIndex = Missing, InfantryReloadingIndex = Missing, SquatAttackBeginIndex = Missing,
        SquatAttackingIndex = Missing, SquatAttackIdleIndex = Missing, SquatAttackEndIndex = Missing, InfantrySquatReloadingIndex = Missing,
        ProneAttackBeginIndex = Missing, ProneAttackingIndex = Missing, ProneAttackIdleIndex = Missing, ProneAttackEndIndex = Missing,
        InfantryProneReloadingIndex = Missing, InfantryProneTurnLeftIndex = Missing, InfantryProneTurnRightIndex = Missing,
        ThrowGrenadeIndex = Missing, RunFowardIndex1 = Missing, RunFowardIndex2 = Missing, RunForwardStopIndex = Missing,
        WalkForwardIndex1 = Missing, WalkForwardIndex2 = Missing, WalkForwardIndex3 = Missing, WalkBackwardIndex1 = Missing,
        WalkLeftIndex1 = Missing, WalkRightIndex1 = Missing, DeathIndex1 = Missing, DeathIndex2 = Missing, DeathIndex3 = Missing,
        DeathSquatIndex = Missing, DeathProneIndex = Missing, DeathFlyIndex1 = Missing, DeathFlyIndex2 = Missing, DeathFlySlide1 = Missing,
        DeathFlySlide2 = Missing, ArtillerymenFireIndex = Missing;

    public string? GetAnimationName(int animType) => animations?.GetValueOrDefault(animType);
    public int GetAnimationIndex(int animType) => GetAnimationIndex(GetAnimationName(animType));

    public int GetAnimationIndex(string? name) =>
        string.IsNullOrEmpty(name) ? Missing : character?.animationDataSet?.GetAnimationIndex(name) ?? Missing;

    /// <summary>Finds the indices of all clips. Called after their names were set.</summary>
    [NotExposed]
    public void PostInitAnimations()
    {
        if (UnitTypeId == (int)ECombatUnitType.Humanoid) FindInfantryClips();
        else FindVehicleClips();
    }

    /// <summary>Finds the indices of the clips for vehicles and guns by their names.</summary>
    void FindVehicleClips()
    {
        IdleAnimIndex = FindClip(VehicleIdleAnim);
        SpecialIdleAnimIndex = FindClip(VehicleSpecialIdleAnim);
        RunAnimIndex = FindClip(VehicleRunAnim);
        RunLeftAnimIndex = FindClip(VehicleRunLeftAnim);
        RunRightAnimIndex = FindClip(VehicleRunRightAnim);
        WalkAnimIndex = FindClip(VehicleWalkAnim);
        FireForwardAnimIndex = FindClip(VehicleFireForwardAnim);
        FireBackwardAnimIndex = FindClip(VehicleFireBackwardAnim);
        FireLeftAnimIndex = FindClip(VehicleFireLeftAnim);
        FireRightAnimIndex = FindClip(VehicleFireRightAnim);
        StopAnimIndex = FindClip(VehicleStopAnim);
        DeadAnimIndex = FindClip(VehicleDeadAnim);
        Dead2AnimIndex = FindClip(VehicleDead2Anim);
        Dead2EndAnimIndex = FindClip(VehicleDead2EndAnim);
        Dead3AnimIndex = FindClip(VehicleDead3Anim);
        TowedArtilleryStretchAnimIndex = FindClip(TowedArtilleryStretch);
        TowedArtilleryFoldAnimIndex = FindClip(TowedArtilleryFold);
        TowedArtilleryFoldIdleAnimIndex = FindClip(TowedArtilleryFoldIdle);
    }

    /// <summary>Finds the indices of the clips for infantry by their names.</summary>
    void FindInfantryClips()
    {
        NormalIdleIndex = FindClip(InfantryNormalIdle);
        IdleHeadLeftRight = FindClip(InfantryIdleHeadLeftRight);
        IdleDustedIndex = FindClip(InfantryIdleDusted);
        IdleTurnLeftRightIndex = FindClip(InfantryIdleTurnLeftRight);
        IdleJumpIndex = FindClip(InfantryIdleJump);
        IdleCheckGunIndex = FindClip(InfantryIdleCheckGun);
        StandAttackBeginIndex = FindClip(InfantryStandAttackBegin);
        StandAttackingIndex = FindClip(InfantryStandAttacking);
        StandAttackIdleIndex = FindClip(InfantryStandAttackIdle);
        StandAttackEndIndex = FindClip(InfantryStandAttackEnd);
        InfantryReloadingIndex = FindClip(InfantryReloading);
        SquatAttackBeginIndex = FindClip(InfantrySquatAttackBegin);
        SquatAttackingIndex = FindClip(InfantrySquatAttacking);
        SquatAttackIdleIndex = FindClip(InfantrySquatAttackIdle);
        SquatAttackEndIndex = FindClip(InfantrySquatAttackEnd);
        InfantrySquatReloadingIndex = FindClip(InfantrySquatReloading);
        ProneAttackBeginIndex = FindClip(InfantryProneAttackBegin);
        ProneAttackingIndex = FindClip(InfantryProneAttacking);
        ProneAttackIdleIndex = FindClip(InfantryProneAttackIdle);
        ProneAttackEndIndex = FindClip(InfantryProneAttackEnd);
        InfantryProneReloadingIndex = FindClip(InfantryProneReloading);
        InfantryProneTurnLeftIndex = FindClip(InfantryProneTurnLeft);
        InfantryProneTurnRightIndex = FindClip(InfantryProneTurnRight);
        ThrowGrenadeIndex = FindClip(InfantryThrowGrenade);
        RunFowardIndex1 = FindClip(InfantryRunFoward1);
        RunFowardIndex2 = FindClip(InfantryRunFoward2);
        RunForwardStopIndex = FindClip(InfantryRunForwardStop);
        WalkForwardIndex1 = FindClip(InfantryWalkForward1);
        WalkForwardIndex2 = FindClip(InfantryWalkForward2);
        WalkForwardIndex3 = FindClip(InfantryWalkForward3);
        WalkBackwardIndex1 = FindClip(InfantryWalkBackward1);
        WalkLeftIndex1 = FindClip(InfantryWalkLeft1);
        WalkRightIndex1 = FindClip(InfantryWalkRight1);
        DeathIndex1 = FindClip(InfantryDeath1);
        DeathIndex2 = FindClip(InfantryDeath2);
        DeathIndex3 = FindClip(InfantryDeath3);
        DeathSquatIndex = FindClip(InfantrySquatDeath);
        DeathProneIndex = FindClip(InfantryProneDeath);
        DeathFlyIndex1 = FindClip(InfantryDeathFly1);
        DeathFlyIndex2 = FindClip(InfantryDeathFly2);
        DeathFlySlide1 = FindClip(InfantryDeathFlySlide1);
        DeathFlySlide2 = FindClip(InfantryDeathFlySlide2);
        ArtillerymenFireIndex = FindClip(InfantryArtilleryFire);
    }

    int FindClip(ECombatUnitAnimationType type) => GetAnimationIndex((int)type);
}
