namespace Trelm.Battle;

/// <summary>The truck brings the gun back to its place. The gun itself has nothing to do.</summary>
public sealed class TowedArtilleryStateIdleReset : FSMStateBase<InstancedTowedArtillery>;
