namespace Trelm.Battle;

/// <summary>The tank destroyer follows its path.</summary>
public sealed class TankDestroyerStateMove : VehicleStateMove<InstancedTankDestroyer>;
