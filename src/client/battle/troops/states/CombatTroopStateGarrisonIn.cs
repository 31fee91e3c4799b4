namespace Trelm.Battle;

/// <summary>The troop goes into a garrison.</summary>
public class CombatTroopStateGarrisonIn : CombatTroopStatePlacing
{
    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.SetGarrisonState(isInGarrison: false);
    }

    protected override void RefreshUnitToPerform()
    {
        mAgent.SetGarrisonState(isInGarrison: true);
        SendUnitsTo(mParams.vec3Val1, isAtOnce: false);
    }
}
