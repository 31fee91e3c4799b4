namespace Trelm.Battle;

/// <summary>The gun returns to its place during a fight.</summary>
public sealed class ArtilleryStateAttackMove : VehicleStateAttackMove<InstancedArtillery>;
