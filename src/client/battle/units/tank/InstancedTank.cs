namespace Trelm.Battle;

/// <summary>A tank: hull and turret turn by themselves.</summary>
public sealed class InstancedTank : InstancedCombatUnit
{
    /// <summary>Lent from set-up to release.</summary>
    internal TankFSM m_TankFSM = null!;

    /// <summary>True while the turret was not yet there before this step.</summary>
    [NotExposed] public bool RotTurretTowardsTarget(Vector3 direction, float maxDegrees) => false;
}
