namespace Trelm.Battle;

/// <summary>The troop leaves its garrison.</summary>
public sealed class CombatTroopStateGarrisonOut : FSMStateBase<CombatTroopIns>;
