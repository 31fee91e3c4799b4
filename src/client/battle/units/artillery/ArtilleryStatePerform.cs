namespace Trelm.Battle;

/// <summary>The gun drives to a given position and stays there.</summary>
public sealed class ArtilleryStatePerform : UnitStatePerform<InstancedArtillery>;
