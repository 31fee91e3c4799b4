namespace Trelm.Battle;

/// <summary>The tank is hit for the last time.</summary>
public sealed class TankStateDead : FSMStateBase<InstancedTank>;
