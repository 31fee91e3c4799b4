namespace Trelm.Battle;

/// <summary>The gun returns to its place.</summary>
public sealed class ArtilleryStateIdleReset : UnitStateIdleReset<InstancedArtillery>;
