namespace Trelm.Battle;

/// <summary>The gun follows its way.</summary>
public sealed class ArtilleryStateMove : VehicleStateMove<InstancedArtillery>;
