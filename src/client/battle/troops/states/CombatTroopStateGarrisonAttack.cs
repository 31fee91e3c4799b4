namespace Trelm.Battle;

/// <summary>The troop fights from a garrison, where its figures are hidden.</summary>
public sealed class CombatTroopStateGarrisonAttack : CombatTroopStatePlacing
{
    public override void Update(float dt)
    {
        base.Update(dt);
        foreach (var unit in mAgent.m_units ?? []) unit.ChangeStateToAttack();
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.SetGarrisonState(false);
        mAgent.SetUnitsDrawEnable(true);
        mAgent.SettleFight();
    }

    protected override void RefreshUnitToPerform()
    {
        mAgent.SetGarrisonState(true);
        mAgent.SetUnitsDrawEnable(false);
        mAgent.BindedArmy?.SetObjPos(mParams.vec3Val1);
        mAgent.SetUnitsPos(mParams.vec3Val1);
    }
}
