namespace Trelm.Battle;

/// <summary>The gun is hit for the last time.</summary>
public sealed class ArtilleryStateDead : FSMStateBase<InstancedArtillery>;
