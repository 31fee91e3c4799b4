namespace Trelm.Battle;

/// <summary>The named places on figures and buildings.</summary>
public enum ECombatUnitDummyPointSlot
{
    FireSmokePoint = 1, ExplodePoint, HurtPoint, EngineSmoke, ArtillerySoldierLeft, ArtillerySoldierRight, RunSmokePoint, ArtillerySoldierCenter,

    /// <summary>The hitch of a truck, and the place on a gun that is held there.</summary>
    TowedArtilleryTowPoint, TowedArtilleryFollowPoint,
    TowedObjectCenter, BuildingHurtMiss, HardInjuredSmoke,

    /// <summary>The first muzzle of the main weapon; the others follow.</summary>
    FirePoint = 101,
    SecondaryWeaponPoint = 201, OfficerSkillPoint = 301,
}
