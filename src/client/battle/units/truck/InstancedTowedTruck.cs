namespace Trelm.Battle;

/// <summary>The truck of a towed gun.</summary>
public sealed class InstancedTowedTruck : InstancedCombatUnit
{
    /// <summary>Lent from set-up to release.</summary>
    internal TowedTruckFSM m_TowedTruckFSM = null!;

    /// <summary>The gun behind it.</summary>
    [NotExposed] public InstancedCombatUnit? m_followUnit;
}
