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

    /// <summary>Returns to the place in the troop if the figure was pushed too far away from there.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        if (!mAgent.IsNear(_targetPos))
        {
            FSM.ChangeState(UnitState.IdleReset);
            return;
        }
        var push = mAgent.instForceManager.GetRepulsiveForce(blockOther: true);
        // Allies that touch the figure can push it a little away from its place.
        var speed = mAgent.Move(push, Style, dt, isBattle: true);
        if (speed <= ConstantDefine.kMinMoveSpeed) mAgent.StopMove();
    }
}
