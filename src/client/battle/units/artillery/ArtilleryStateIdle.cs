namespace Trelm.Battle;

/// <summary>The gun stands in its place.</summary>
public sealed class ArtilleryStateIdle : UnitStateIdle<InstancedArtillery>;
