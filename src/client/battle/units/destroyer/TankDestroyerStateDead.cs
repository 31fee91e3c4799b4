namespace Trelm.Battle;

/// <summary>The tank destroyer is destroyed.</summary>
public sealed class TankDestroyerStateDead : VehicleStateDead<InstancedTankDestroyer>;
