namespace Trelm.Battle;

/// <summary>The troop fights until its army has left the battle and its figures have played all reported hits.</summary>
public sealed class CombatTroopStateAttack : FSMStateBase<CombatTroopIns>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        OrderAttack();
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        // Repeat the order at every update, for figures that have left the fight in between.
        OrderAttack();
        if (mAgent.BindedArmy is { IsBattle: false })
        {
            if (HasReportedHits()) return;
            mAgent.ChangeStateToIdle();
            // Leaving this state applies the remaining hits, which may release the troop.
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

    void OrderAttack()
    {
        foreach (var unit in mAgent.m_units ?? []) unit.ChangeStateToAttack();
    }

    bool HasReportedHits()
    {
        foreach (var unit in mAgent.m_units ?? [])
            if (unit.m_damageMgr.Count > 0) return true;
        return false;
    }
}
