namespace Trelm.Battle;

/// <summary>The troop comes out of its bunker.</summary>
public sealed class CombatTroopStateBunkerOut : FSMStateBase<CombatTroopIns>;
