namespace Trelm.Battle;

/// <summary>The animations of a figure. The configuration assigns a clip to each of them.</summary>
public enum ECombatUnitAnimationType
{
    InfantryNormalIdle = 1, InfantryIdleHeadLeftRight, InfantryIdleDusted, InfantryIdleTurnLeftRight, InfantryIdleJump,
    InfantryIdleCheckGun,
    InfantryRunFoward1 = 10, InfantryRunFoward2, InfantryRunForwardStop, InfantryWalkForward1, InfantryWalkForward2, InfantryWalkForward3,
    InfantryWalkBackward1, InfantryWalkLeft1, InfantryWalkRight1,
    InfantryStandAttackBegin = 20, InfantryStandAttacking, InfantryStandAttackEnd, InfantryStandAttackIdle, InfantryThrowGrenade,
    InfantryReloading,
    InfantrySquatAttackBegin = 30, InfantrySquatAttacking, InfantrySquatAttackEnd, InfantrySquatAttackIdle, InfantrySquatReloading = 35,
    InfantryProneAttackBegin = 40, InfantryProneAttacking, InfantryProneAttackEnd, InfantryProneAttackIdle, InfantryProneReloading = 45,
    InfantryProneTurnLeft, InfantryProneTurnRight,
    InfantryDeath1 = 50, InfantryDeath2, InfantrySquatDeath, InfantryProneDeath, InfantryDeath3,
    InfantryDeathFly1 = 60, InfantryDeathFly2, InfantryDeathFlySlide1, InfantryDeathFlySlide2,
    InfantryArtilleryFire = 70,

    VehicleIdleAnim = 101, VehicleSpecialIdleAnim, VehicleRunAnim, VehicleRunLeftAnim, VehicleRunRightAnim, VehicleWalkAnim,
    VehicleStopAnim = 109, VehicleDeadAnim, VehicleDead2Anim, VehicleDead2EndAnim, VehicleDead3Anim,
    VehicleFireForwardAnim = 120, VehicleFireBackwardAnim, VehicleFireLeftAnim, VehicleFireRightAnim,
    TowedArtilleryStretch = 130, TowedArtilleryFold, TowedArtilleryFoldIdle,
}
