namespace Trelm.Battle;

/// <summary>The troop fights from its garrison.</summary>
public sealed class CombatTroopStateGarrisonAttack : FSMStateBase<CombatTroopIns>;
