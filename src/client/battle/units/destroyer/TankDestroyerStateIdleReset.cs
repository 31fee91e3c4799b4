namespace Trelm.Battle;

/// <summary>The tank destroyer returns to its place.</summary>
public sealed class TankDestroyerStateIdleReset : UnitStateIdleReset<InstancedTankDestroyer>;
