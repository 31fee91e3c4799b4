namespace Trelm.Battle;

/// <summary>The soldier fires as long as it has a target.</summary>
public sealed class InfantryStateAttack : FSMStateBase<InstancedInfantry>;
