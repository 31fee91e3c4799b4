namespace Trelm.Battle;

/// <summary>The soldier throws a grenade.</summary>
public sealed class InfantryStateSecondaryAttack : FSMStateBase<InstancedInfantry>;
