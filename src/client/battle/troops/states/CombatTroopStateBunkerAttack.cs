namespace Trelm.Battle;

/// <summary>The troop fires from its bunker.</summary>
public sealed class CombatTroopStateBunkerAttack : FSMStateBase<CombatTroopIns>;
