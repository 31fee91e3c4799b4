namespace Trelm.Battle;

/// <summary>A gun that a truck tows. It owns the truck, which belongs to no troop.</summary>
public sealed class InstancedTowedArtillery : InstancedCombatUnit
{
    /// <summary>Lent from set-up to release.</summary>
    internal TowedArtilleryFSM m_TowedArtilleryFSM = null!;

    /// <summary>From set-up to release.</summary>
    [NotExposed] public InstancedTowedTruck? m_towTruck;

    /// <summary>Its place in the emplacement, from that of the troop; zero while it has none.</summary>
    internal Vector3 embattlePos;
    internal bool isEmbattleComplete;
}
