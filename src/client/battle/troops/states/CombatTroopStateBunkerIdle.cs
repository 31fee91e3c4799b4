namespace Trelm.Battle;

/// <summary>The infantry of a troop waits in its bunker.</summary>
public sealed class CombatTroopStateBunkerIdle : CombatTroopStateInBunker
{
    /// <summary>Puts all soldiers in the middle of the bunker, where they are hidden.</summary>
    protected override void RefreshUnitToPerform()
    {
        SendUnitsTo(_targetPos, isAtOnce: true);
        mAgent.SetInfantryBunker(isInBunker: true);
    }
}
