namespace Trelm.Battle;

/// <summary>
/// The troop leaves a garrison. This works like entering one: the figures walk to a target position, which now lies outside.
/// </summary>
public sealed class CombatTroopStateGarrisonOut : CombatTroopStateGarrisonIn;
