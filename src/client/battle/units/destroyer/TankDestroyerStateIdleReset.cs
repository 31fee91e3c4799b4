namespace Trelm.Battle;

/// <summary>The tank destroyer returns to its place in the troop.</summary>
public sealed class TankDestroyerStateIdleReset : UnitStateIdleReset<InstancedTankDestroyer>;
