namespace Trelm.Battle;

/// <summary>The turret of a dead tank flies off.</summary>
public sealed class TankStateDeadTurretParabola : FSMStateBase<InstancedTank>;
