namespace Trelm.Battle;

/// <summary>The tank destroyer looks for a target.</summary>
public sealed class TankDestroyerStatePrepareAttack : VehicleStatePrepareAttack<InstancedTankDestroyer>;
