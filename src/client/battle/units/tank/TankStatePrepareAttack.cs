namespace Trelm.Battle;

/// <summary>The tank looks for a target and turns to it.</summary>
public sealed class TankStatePrepareAttack : FSMStateBase<InstancedTank>;
