namespace Trelm.Battle;

/// <summary>What kind of figure a mesh is.</summary>
public enum ECombatUnitType
{
    None, Humanoid, Tank, Artillery, TankDestroyer, TowedArtillery, TowedTruck,

    /// <summary>Behaves as a towed gun.</summary>
    BaseBuildingCar,
    Building = 1000, Officer = 1001,
}
