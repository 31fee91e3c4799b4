namespace Trelm.Battle;

/// <summary>Nobody is left. It takes orders again once somebody lives.</summary>
public sealed class CombatTroopStateDead : FSMStateBase<CombatTroopIns>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.DeadNotifyLua();
    }

    public override bool CanChange(int iToStateID) => mAgent.IsAnyUnitAlive();
}
