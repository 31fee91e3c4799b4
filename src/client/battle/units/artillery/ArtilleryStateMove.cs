namespace Trelm.Battle;

/// <summary>The gun follows its path.</summary>
public sealed class ArtilleryStateMove : VehicleStateMove<InstancedArtillery>;
