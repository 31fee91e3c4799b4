namespace Trelm.Battle;

/// <summary>The troop comes out of a garrison. Its figures walk to the target in the same way as when they go into one.</summary>
public sealed class CombatTroopStateGarrisonOut : CombatTroopStateGarrisonIn;
