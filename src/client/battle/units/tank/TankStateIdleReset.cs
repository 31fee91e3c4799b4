namespace Trelm.Battle;

/// <summary>The tank returns to its place in the troop.</summary>
public sealed class TankStateIdleReset : UnitStateIdleReset<InstancedTank>;
