namespace Trelm.Battle;

/// <summary>The gun fires as long as it has a target.</summary>
public sealed class TowedArtilleryStateAttack : FSMStateBase<InstancedTowedArtillery>;
