namespace Trelm.Battle;

/// <summary>The tank stands at its place in the troop.</summary>
public sealed class TankStateIdle : UnitStateIdle<InstancedTank>;
