namespace Trelm.Battle;

/// <summary>The troop comes out of a garrison.</summary>
public sealed class CombatTroopStateGarrisonOut : CombatTroopStatePlacing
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
