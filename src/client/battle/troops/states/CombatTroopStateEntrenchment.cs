namespace Trelm.Battle;

/// <summary>The guns of the troop dig in.</summary>
public sealed class CombatTroopStateEntrenchment : FSMStateBase<CombatTroopIns>;
