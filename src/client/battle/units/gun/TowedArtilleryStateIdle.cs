namespace Trelm.Battle;

/// <summary>The gun stands in its place.</summary>
public sealed class TowedArtilleryStateIdle : FSMStateBase<InstancedTowedArtillery>;
