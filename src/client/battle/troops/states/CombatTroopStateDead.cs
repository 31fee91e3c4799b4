namespace Trelm.Battle;

/// <summary>All figures of the troop are dead. The troop ignores all orders until it gets a living figure again.</summary>
public sealed class CombatTroopStateDead : FSMStateBase<CombatTroopIns>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.DeadNotifyLua();
    }

    public override bool CanChange(int iToStateID) => mAgent.IsAnyUnitAlive();
}
