namespace Trelm.Battle;

/// <summary>The tank stands in its place.</summary>
public sealed class TankStateIdle : UnitStateIdle<InstancedTank>;
