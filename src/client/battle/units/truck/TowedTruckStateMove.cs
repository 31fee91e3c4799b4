namespace Trelm.Battle;

/// <summary>The truck follows its way, with the gun behind it.</summary>
public sealed class TowedTruckStateMove : FSMStateBase<InstancedTowedTruck>;
