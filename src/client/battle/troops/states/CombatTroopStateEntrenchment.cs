namespace Trelm.Battle;

/// <summary>The guns of the troop dig in. Other figures ignore the order.</summary>
public sealed class CombatTroopStateEntrenchment : FSMStateBase<CombatTroopIns>
{
    public override void Update(float dt)
    {
        base.Update(dt);
        foreach (var unit in mAgent.m_units ?? []) unit.ChangeStateToEntrenchment(mParams);
    }
}
