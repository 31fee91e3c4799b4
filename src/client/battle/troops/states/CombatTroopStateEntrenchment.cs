namespace Trelm.Battle;

/// <summary>Guns dig in; the other figures don't.</summary>
public sealed class CombatTroopStateEntrenchment : FSMStateBase<CombatTroopIns>
{
    public override void Update(float dt)
    {
        base.Update(dt);
        foreach (var unit in mAgent.m_units ?? []) unit.ChangeStateToEntrenchment(mParams);
    }
}
