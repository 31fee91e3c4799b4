namespace Trelm.Battle;

/// <summary>The gun returns to its place in the troop.</summary>
public sealed class ArtilleryStateIdleReset : UnitStateIdleReset<InstancedArtillery>;
