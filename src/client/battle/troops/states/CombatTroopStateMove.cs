namespace Trelm.Battle;

/// <summary>The troop marches.</summary>
public sealed class CombatTroopStateMove : FSMStateBase<CombatTroopIns>;
