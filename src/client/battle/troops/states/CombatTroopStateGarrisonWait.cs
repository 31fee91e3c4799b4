namespace Trelm.Battle;

/// <summary>The troop sits in a garrison, unseen.</summary>
public sealed class CombatTroopStateGarrisonWait : CombatTroopStatePlacing
{
    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.SetGarrisonState(false);
        mAgent.SetUnitsDrawEnable(true);
    }

    protected override void RefreshUnitToPerform()
    {
        mAgent.SetGarrisonState(true);
        mAgent.SetUnitsDrawEnable(false);
        SendUnitsTo(mParams.vec3Val1, isAtOnce: true);
    }
}
