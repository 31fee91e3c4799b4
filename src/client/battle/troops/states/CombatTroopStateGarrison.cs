namespace Trelm.Battle;

/// <summary>The troop stands in its garrison.</summary>
public sealed class CombatTroopStateGarrison : FSMStateBase<CombatTroopIns>;
