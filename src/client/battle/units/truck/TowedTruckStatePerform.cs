namespace Trelm.Battle;

/// <summary>The truck goes where a scene needs it.</summary>
public sealed class TowedTruckStatePerform : FSMStateBase<InstancedTowedTruck>;
