namespace Trelm.Battle;

/// <summary>The truck tows the gun to a given position. The gun itself has nothing to do.</summary>
public sealed class TowedArtilleryStatePerform : FSMStateBase<InstancedTowedArtillery>;
