namespace Trelm.Battle;

/// <summary>The troop waits at its garrison.</summary>
public sealed class CombatTroopStateGarrisonWait : FSMStateBase<CombatTroopIns>;
