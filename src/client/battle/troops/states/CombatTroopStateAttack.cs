namespace Trelm.Battle;

/// <summary>The troop fights. Leaving that, it fires one shot that waits for each figure, and applies the rest.</summary>
public sealed class CombatTroopStateAttack : FSMStateBase<CombatTroopIns>;
