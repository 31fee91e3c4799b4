namespace Trelm.Battle;

/// <summary>The gun unfolds and digs in.</summary>
public sealed class TowedArtilleryStateStretch : FSMStateBase<InstancedTowedArtillery>;
