namespace Trelm.Battle;

/// <summary>The troop waits in a garrison, where its figures are hidden.</summary>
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
