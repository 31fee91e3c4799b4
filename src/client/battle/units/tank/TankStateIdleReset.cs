namespace Trelm.Battle;

/// <summary>The tank returns to its place.</summary>
public sealed class TankStateIdleReset : UnitStateIdleReset<InstancedTank>;
