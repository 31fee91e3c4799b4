namespace Trelm.Battle;

/// <summary>During a fight, the soldier walks about a little, or returns to its troop if it is too far away.</summary>
public sealed class InfantryStateAttackMove : FSMStateBase<InstancedInfantry>
{
    /// <summary>Seconds since the soldier began to move.</summary>
    float _time;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        _time = 0f;
    }

    /// <summary>
    /// Moves the soldier back to its troop, or lets it walk about. When neither is necessary any more, the soldier fights on.
    /// </summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        _time += dt;
        var reason = mAgent.IsNeedAttackMove();
        if (reason == InstancedInfantry.AttackMove.None)
        {
            FSM.ChangeState(InfantryFSM.E_State.PrepareAttack);
            return;
        }
        // A soldier that walks about is pulled in a random direction, which was chosen at the beginning of the fight. A soldier that is too
        // far away from its troop is pulled back to the troop.
        var pull = reason == InstancedInfantry.AttackMove.Wander
            ? InstancedForceManager.GetCohesionForce(mAgent.m_attackMoveDir, _time)
            : InstancedForceManager.GetCohesionForce(mAgent.TroopPlace, mAgent.m_position, _time);
        // A soldier may walk about only for some seconds in each fight. IsNeedAttackMove checks how much of this time is left.
        mAgent.m_attackMoveTime -= dt;
        var push = mAgent.instForceManager.GetRepulsiveForce(blockOther: false);
        mAgent.Move(pull + push, EMoveStyle.E_ForceDir, dt, isBattle: true);
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.StopMove();
    }
}
