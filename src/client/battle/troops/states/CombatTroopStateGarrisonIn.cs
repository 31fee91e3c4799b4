namespace Trelm.Battle;

/// <summary>The troop enters its garrison.</summary>
public sealed class CombatTroopStateGarrisonIn : FSMStateBase<CombatTroopIns>;
