namespace Trelm.Battle;

/// <summary>The tank destroyer returns to its place during a fight.</summary>
public sealed class TankDestroyerStateAttackMove : VehicleStateAttackMove<InstancedTankDestroyer>;
