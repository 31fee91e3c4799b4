namespace Trelm.Battle;

/// <summary>The tank destroyer follows its way.</summary>
public sealed class TankDestroyerStateMove : VehicleStateMove<InstancedTankDestroyer>;
