namespace Trelm.Battle;

/// <summary>The figures of the troop stand in formation.</summary>
public sealed class CombatTroopStateIdle : FSMStateBase<CombatTroopIns>
{
    /// <summary>Removes the bunker and makes the figures idle. Idle figures walk to their places in the formation on their own.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        mAgent.m_infantryBunker?.Reset();
        foreach (var unit in mAgent.m_units ?? [])
        {
            // Forget the end of the last march. Otherwise the figure would go there and not to its place around the troop.
            unit.ClearFinalPos();
            unit.ChangeStateToIdle();
        }
        mAgent.SetDefaultMoveSpeed();
    }
}
