namespace Trelm.Battle;

/// <summary>A tank destroyer, or a rack of rockets.</summary>
public sealed class InstancedTankDestroyer : InstancedCombatUnit
{
    /// <summary>Lent from set-up to release.</summary>
    internal TankDestroyerFSM m_TankDestroyerFSM = null!;
}
