namespace Trelm.Battle;

/// <summary>The figures of the troop stand in formation.</summary>
public sealed class CombatTroopStateIdle : FSMStateBase<CombatTroopIns>
{
    /// <summary>Removes the bunker, and sends the figures to their places in the formation.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.m_infantryBunker?.Reset();
        foreach (var unit in mAgent.m_units ?? [])
        {
            unit.ClearFinalPos();
            unit.ChangeStateToIdle();
        }
        mAgent.SetDefaultMoveSpeed();
    }
}
