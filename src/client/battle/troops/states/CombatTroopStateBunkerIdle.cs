namespace Trelm.Battle;

/// <summary>The troop sits in its bunker.</summary>
public sealed class CombatTroopStateBunkerIdle : FSMStateBase<CombatTroopIns>;
