namespace Trelm.Battle;

/// <summary>The troop fights, until the army has left the battle and each figure has acted out what was reported.</summary>
public sealed class CombatTroopStateAttack : FSMStateBase<CombatTroopIns>
{
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        Order();
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        // who has dropped out of the fight joins in again
        Order();
        if (mAgent.BindedArmy is { IsBattle: false })
        {
            if (HasEvents()) return;
            mAgent.ChangeStateToIdle();
            // leaving the fight may have ended the troop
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

    void Order()
    {
        foreach (var unit in mAgent.m_units ?? []) unit.ChangeStateToAttack();
    }

    bool HasEvents()
    {
        foreach (var unit in mAgent.m_units ?? [])
            if (unit.m_damageMgr.Count > 0) return true;
        return false;
    }
}
