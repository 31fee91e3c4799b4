namespace Trelm.Battle;

/// <summary>
/// The named points on the meshes of figures and buildings. They tell where effects start, where shots hit and where crew members sit.
/// </summary>
public enum ECombatUnitDummyPointSlot
{
    FireSmokePoint = 1, ExplodePoint, HurtPoint, EngineSmoke, ArtillerySoldierLeft, ArtillerySoldierRight, RunSmokePoint,
    ArtillerySoldierCenter,

    /// <summary>The hitch of a truck, and the point of a towed gun that is attached to the hitch.</summary>
    TowedArtilleryTowPoint, TowedArtilleryFollowPoint,
    TowedObjectCenter, BuildingHurtMiss, HardInjuredSmoke,

    /// <summary>The first muzzle of the main weapon. Its other muzzles have the numbers that follow.</summary>
    FirePoint = 101,
    SecondaryWeaponPoint = 201, OfficerSkillPoint = 301,
}
