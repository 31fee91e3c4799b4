using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The figure stands in its place. However it comes here, it first walks there.</summary>
public abstract class UnitStateIdle<T> : FSMStateBase<T> where T : InstancedFighter
{
    Vector3 _targetPos;

    /// <summary>How it gives way to allies.</summary>
    protected virtual EMoveStyle Style => EMoveStyle.E_ForwardOrBack;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        _targetPos = mAgent.GetFinalPos(withOffset: true);
        if (iFromStateID != (int)UnitState.IdleReset) FSM.ChangeState(UnitState.IdleReset);
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        if (!mAgent.IsNear(_targetPos))
        {
            FSM.ChangeState(UnitState.IdleReset);
            return;
        }
        var speed = mAgent.Move(mAgent.instForceManager.GetRepulsiveForce(blockOther: true), Style, dt, isBattle: true);
        if (speed <= ConstantDefine.kMinMoveSpeed) mAgent.StopMove();
    }
}
