namespace Trelm.Battle;

/// <summary>The tank destroyer is hit for the last time.</summary>
public sealed class TankDestroyerStateDead : VehicleStateDead<InstancedTankDestroyer>;
