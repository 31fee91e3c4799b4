namespace Trelm.Battle;

/// <summary>The gun stands at its place in the troop.</summary>
public sealed class ArtilleryStateIdle : UnitStateIdle<InstancedArtillery>;
