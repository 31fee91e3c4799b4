namespace Trelm.Battle;

/// <summary>The tank looks for a target.</summary>
public sealed class TankStatePrepareAttack : VehicleStatePrepareAttack<InstancedTank>;
