namespace Trelm.Battle;

/// <summary>The truck returns the gun to its place; nothing is left for the gun to do.</summary>
public sealed class TowedArtilleryStateIdleReset : FSMStateBase<InstancedTowedArtillery>;
