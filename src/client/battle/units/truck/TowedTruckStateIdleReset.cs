namespace Trelm.Battle;

/// <summary>The truck returns to its place.</summary>
public sealed class TowedTruckStateIdleReset : FSMStateBase<InstancedTowedTruck>;
