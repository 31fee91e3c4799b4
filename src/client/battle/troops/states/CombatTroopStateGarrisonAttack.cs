namespace Trelm.Battle;

/// <summary>The troop fights from a garrison, where its figures are hidden.</summary>
public sealed class CombatTroopStateGarrisonAttack : CombatTroopStatePlacing
{
    public override void Update(float dt)
    {
        base.Update(dt);
        foreach (var unit in mAgent.m_units ?? []) unit.ChangeStateToAttack();
    }

    /// <summary>Shows the figures again, and applies the hits that they have not shown yet.</summary>
    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.SetGarrisonState(isInGarrison: false);
        mAgent.SetUnitsDrawEnable(enable: true);
        mAgent.SettleFight();
    }

    /// <summary>Hides the figures, and moves the army and all figures to the garrison.</summary>
    protected override void RefreshUnitToPerform()
    {
        mAgent.SetGarrisonState(isInGarrison: true);
        mAgent.SetUnitsDrawEnable(enable: false);
        mAgent.BindedArmy?.SetObjPos(mParams.vec3Val1);
        mAgent.SetUnitsPos(mParams.vec3Val1);
    }
}
