namespace Trelm.Battle;

/// <summary>The kind of a figure, as given in the configuration of its mesh.</summary>
public enum ECombatUnitType
{
    None, Humanoid, Tank, Artillery, TankDestroyer, TowedArtillery, TowedTruck,

    /// <summary>A vehicle that is implemented as a towed gun, see <see cref="InstancedTowedArtillery"/>.</summary>
    BaseBuildingCar,
    Building = 1000, Officer = 1001,
}
