namespace Trelm.Battle;

/// <summary>The troop goes into a garrison.</summary>
public class CombatTroopStateGarrisonIn : CombatTroopStatePlacing
{
    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.SetGarrisonState(false);
    }

    protected override void RefreshUnitToPerform()
    {
        mAgent.SetGarrisonState(true);
        SendUnitsTo(mParams.vec3Val1, isAtOnce: false);
    }
}
