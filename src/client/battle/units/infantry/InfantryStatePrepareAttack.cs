namespace Trelm.Battle;

/// <summary>The soldier looks for a target and turns to it.</summary>
public sealed class InfantryStatePrepareAttack : FSMStateBase<InstancedInfantry>;
