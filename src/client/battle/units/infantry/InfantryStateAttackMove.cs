namespace Trelm.Battle;

/// <summary>The soldier wanders between two shots.</summary>
public sealed class InfantryStateAttackMove : FSMStateBase<InstancedInfantry>;
