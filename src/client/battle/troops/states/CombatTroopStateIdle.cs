namespace Trelm.Battle;

/// <summary>The troop stands.</summary>
public sealed class CombatTroopStateIdle : FSMStateBase<CombatTroopIns>;
