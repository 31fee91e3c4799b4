using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The figure follows its path, point by point, until it is close to its place at the end of the path.</summary>
public abstract class UnitStateMove<T> : FSMStateBase<T> where T : InstancedFighter
{
    /// <summary>
    /// Distances from the final place, as fractions of the troop's radius: within the first the figure has arrived, within the second it
    /// stops.
    /// </summary>
    const float Arrived = 1f, Stopped = 0.2f;

    Vector3 _dir;
    float _time;
    bool _isArrived;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        if (param.boolVal1) _dir = param.vec3Val1;
        else if (Vector3.Dot(mAgent.GetMoveTargetPos(withOffset: true) - mAgent.m_position, _dir) < 0f) _dir = default;
        (_isArrived, _time) = (false, 0f);
        mAgent.CleanThresholdValue();
        mAgent.LookForBridges();
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        _time += dt;
        var way = mAgent.GetMoveDir(ref _dir);
        var ahead = mAgent.m_position + mAgent.KeepToWay(way) * ConstantDefine.kPhysicalBaseAttractionForce;
        var pull = InstancedForceManager.GetCohesionForce(ahead, mAgent.m_position, _time);
        // Ignore the forces of other figures in a column on a bridge: they would push this one off the path.
        var push = mAgent.IsInColumn ? default : mAgent.instForceManager.GetRepulsiveForce(blockOther: false);
        if (_isArrived && (Vector3.Dot(push, way) < 0f || mAgent.IsOverPos(mAgent.m_position, mAgent.GetFinalPos(withOffset: false), way) || mAgent.IsInTroopRadius(Stopped)))
        {
            FSM.ChangeState(UnitState.Idle);
            return;
        }
        if (mAgent.IsInTroopRadius(Arrived)) _isArrived = true;
        var pointsLeft = mAgent._moveTargetPoses.Count;
        mAgent.Move(pull + push, EMoveStyle.E_ForceDir, dt, isBattle: false);
        OnMoved(pull, dt);
        if (mAgent._moveTargetPoses.Count < pointsLeft)
        {
            // The figure was moved ahead on its path, so its direction has to be calculated again.
            _dir = default;
            return;
        }
        if (_isArrived || !mAgent.IsOverPos(mAgent.m_position, mAgent.GetMoveTargetPos(withOffset: false), way)) return;
        _dir = mAgent.GetNextMoveDir();
        mAgent.RemoveMoveTargetPos(0);
        _time = 0f;
    }

    /// <summary>Forgets the direction, because the next figure that uses this state has another path.</summary>
    public override void Destroy() => _dir = default;

    /// <summary>Called after each step of the figure.</summary>
    /// <param name="pull">The force that pulls the figure along its path.</param>
    protected virtual void OnMoved(Vector3 pull, float dt) { }
}
