namespace Trelm.Battle;

/// <summary>The troop goes into its bunker.</summary>
public sealed class CombatTroopStateBunkerIn : FSMStateBase<CombatTroopIns>;
