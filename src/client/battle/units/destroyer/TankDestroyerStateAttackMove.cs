namespace Trelm.Battle;

/// <summary>The tank destroyer moves in the middle of a fight.</summary>
public sealed class TankDestroyerStateAttackMove : VehicleStateAttackMove<InstancedTankDestroyer>;
