namespace Trelm.Battle;

/// <summary>The troop is gone; it takes no more orders.</summary>
public sealed class CombatTroopStateDead : FSMStateBase<CombatTroopIns>;
