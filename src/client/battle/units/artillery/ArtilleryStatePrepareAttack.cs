namespace Trelm.Battle;

/// <summary>The gun looks for a target and turns to it.</summary>
public sealed class ArtilleryStatePrepareAttack : FSMStateBase<InstancedArtillery>;
