namespace Trelm.Battle;

/// <summary>The truck waits while its gun is unfolded.</summary>
public sealed class TowedTruckStateBinding : FSMStateBase<InstancedTowedTruck>;
