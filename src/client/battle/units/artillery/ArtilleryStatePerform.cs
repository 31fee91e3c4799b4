namespace Trelm.Battle;

/// <summary>The gun goes where a scene needs it.</summary>
public sealed class ArtilleryStatePerform : UnitStatePerform<InstancedArtillery>;
