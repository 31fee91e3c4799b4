namespace Trelm.Battle;

/// <summary>The tank fires as long as it has a target.</summary>
public sealed class TankStateAttack : FSMStateBase<InstancedTank>;
