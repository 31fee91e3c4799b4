using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>
/// The figure stands at its place in the troop. If it may not be there yet, this state first changes to <see cref="UnitState.IdleReset"/>,
/// which moves it there and then returns to this state.
/// </summary>
public abstract class UnitStateIdle<T> : FSMStateBase<T> where T : InstancedFighter
{
    Vector3 _targetPos;

    /// <summary>How the figure moves when allies push it aside.</summary>
    protected virtual EMoveStyle Style => EMoveStyle.E_ForwardOrBack;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        _targetPos = mAgent.GetFinalPos(withOffset: true);
        if (iFromStateID != (int)UnitState.IdleReset) FSM.ChangeState(UnitState.IdleReset);
    }

    /// <summary>
    /// Moves the figure when allies push it. If it was pushed too far away from its place in the troop, the next state brings it back.
    /// </summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (!mAgent.IsNear(_targetPos))
        {
            FSM.ChangeState(UnitState.IdleReset);
            return;
        }
        // Only allies can push a standing figure. All other figures that touch it are blocked.
        var push = mAgent.instForceManager.GetRepulsiveForce(blockOther: true);
        // With isBattle: true, the figure turns at the speed for figures that fight or keep their place in the troop.
        var speed = mAgent.Move(push, Style, dt, isBattle: true);
        if (speed <= ConstantDefine.kMinMoveSpeed) mAgent.StopMove();
    }
}
