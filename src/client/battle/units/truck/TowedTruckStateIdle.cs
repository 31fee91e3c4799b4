namespace Trelm.Battle;

/// <summary>The truck stands in its place.</summary>
public sealed class TowedTruckStateIdle : FSMStateBase<InstancedTowedTruck>;
