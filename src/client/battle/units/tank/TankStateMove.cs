namespace Trelm.Battle;

/// <summary>The tank follows its way.</summary>
public sealed class TankStateMove : FSMStateBase<InstancedTank>;
