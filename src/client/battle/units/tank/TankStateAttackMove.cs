namespace Trelm.Battle;

/// <summary>The tank moves in the middle of a fight.</summary>
public sealed class TankStateAttackMove : FSMStateBase<InstancedTank>;
