namespace Trelm.Battle;

/// <summary>The tank goes where a scene needs it.</summary>
public sealed class TankStatePerform : FSMStateBase<InstancedTank>;
