namespace Trelm.Battle;

/// <summary>
/// The troop fights. This state ends when the army has left the battle and the figures have shown all hits that the server has reported.
/// </summary>
public sealed class CombatTroopStateAttack : FSMStateBase<CombatTroopIns>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        OrderAttack();
    }

    /// <summary>Keeps the figures fighting, and ends this state when the fight is over.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        // Repeat the order in every update, so that figures which have left the fight join it again.
        OrderAttack();
        if (mAgent.BindedArmy is { IsBattle: false })
        {
            // The figures go on until they have shown all hits.
            if (HasReportedHits()) return;
            mAgent.ChangeStateToIdle();
            // Leaving this state applies the remaining hits. Scripts that react to them may have released the troop.
            if (mAgent is null) return;
        }
        mAgent.FaceBattleTarget();
        mAgent.selectedHalo?.UpdateRot(dt, mAgent.forward);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.SettleFight();
    }

    /// <summary>Makes all figures attack. Nothing changes for figures that are already fighting.</summary>
    void OrderAttack()
    {
        foreach (var unit in mAgent.m_units ?? []) unit.ChangeStateToAttack();
    }

    /// <summary>Returns true when the figures still have to show hits that the server has reported.</summary>
    bool HasReportedHits()
    {
        foreach (var unit in mAgent.m_units ?? [])
            if (unit.m_damageMgr.Count > 0) return true;
        return false;
    }
}
