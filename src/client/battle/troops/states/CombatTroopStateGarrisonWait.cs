namespace Trelm.Battle;

/// <summary>The troop waits in a garrison, where its figures are hidden.</summary>
public sealed class CombatTroopStateGarrisonWait : CombatTroopStatePlacing
{
    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.SetGarrisonState(isInGarrison: false);
        mAgent.SetUnitsDrawEnable(enable: true);
    }

    /// <summary>Hides the figures, and moves the army and all figures to the garrison.</summary>
    protected override void RefreshUnitToPerform()
    {
        mAgent.SetGarrisonState(isInGarrison: true);
        mAgent.SetUnitsDrawEnable(enable: false);
        SendUnitsTo(mParams.vec3Val1, isAtOnce: true);
    }
}
