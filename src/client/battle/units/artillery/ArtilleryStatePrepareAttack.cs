namespace Trelm.Battle;

/// <summary>The gun looks for a target.</summary>
public sealed class ArtilleryStatePrepareAttack : VehicleStatePrepareAttack<InstancedArtillery>;
