namespace Trelm.Battle;

/// <summary>The infantry of a troop waits in its bunker.</summary>
public sealed class CombatTroopStateBunkerIdle : CombatTroopStateInBunker
{
    protected override void RefreshUnitToPerform()
    {
        SendUnitsTo(_targetPos, isAtOnce: true);
        mAgent.SetInfantryBunker(true);
    }
}
