namespace Trelm.Battle;

/// <summary>The gun moves in the middle of a fight.</summary>
public sealed class ArtilleryStateAttackMove : VehicleStateAttackMove<InstancedArtillery>;
