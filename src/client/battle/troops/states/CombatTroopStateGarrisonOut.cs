namespace Trelm.Battle;

/// <summary>The troop comes out of a garrison, in the way that it went in.</summary>
public sealed class CombatTroopStateGarrisonOut : CombatTroopStateGarrisonIn;
