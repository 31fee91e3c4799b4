using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The truck tows its gun along the path.</summary>
public sealed class TowedTruckStateMove : FSMStateBase<InstancedTowedTruck>
{
    /// <summary>The truck has arrived when it is this close to its final place, as a fraction of the troop's radius.</summary>
    const float Arrived = 1f;

    /// <summary>An arrived truck stops when it is this close to its final place, as a fraction of the troop's radius.</summary>
    const float Stopped = 0.2f;

    Vector3 _dir;
    float _time;
    bool _isArrived;

    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        if (iFromStateID != StateID) mAgent.GenerateStartEngineSmoke();
        var isNewPath = param.boolVal1;
        _dir = isNewPath ? param.vec3Val1 : mAgent.GetNextMoveDir();
        _isArrived = false;
        _time = 0f;
        mAgent.CleanThresholdValue();
        mAgent.LookForBridges();
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        if (!mAgent.FoldGun()) return;
        mAgent.UpdateRunSmoke();
        _time += dt;
        var direction = mAgent.GetMoveDir(ref _dir);
        var pointAhead = mAgent.position + mAgent.KeepToWay(direction) * ConstantDefine.kPhysicalBaseAttractionForce;
        // Ignore the forces of other figures in a column on a bridge: they would push this one off the path.
        var push = mAgent.IsInColumn ? default : mAgent.instForceManager.GetRepulsiveForce(blockOther: false);
        if (_isArrived && ShouldStop(push, direction))
        {
            FSM.ChangeState(TowedTruckFSM.E_State.Idle);
            return;
        }
        if (mAgent.IsInTroopRadius(Arrived)) _isArrived = true;

        var isBaseCar = mAgent.m_followUnit?.uType == ECombatUnitType.BaseBuildingCar;
        var style = isBaseCar ? EMoveStyle.E_Forward : EMoveStyle.E_ForceDir;
        var pull = InstancedForceManager.GetCohesionForce(pointAhead, mAgent.position, _time);
        var previousPointCount = mAgent._moveTargetPoses.Count;
        mAgent.Tow(pull + push, style, dt, isBattle: false);
        var wasMovedAhead = mAgent._moveTargetPoses.Count < previousPointCount;
        if (wasMovedAhead)
        {
            // The figure was moved ahead on its path, so its direction has to be calculated again.
            _dir = default;
            return;
        }
        if (_isArrived || !mAgent.IsOverPos(mAgent.position, mAgent.GetMoveTargetPos(withOffset: true), direction)) return;

        // The next point has been reached.
        mAgent.RemoveMoveTargetPos(0);
        _dir = mAgent.GetMoveTargetPos(withOffset: true) - mAgent.position;
        _time = 0f;
    }

    public override void OnExit(int iToStateID)
    {
        base.OnExit(iToStateID);
        mAgent.GenerateStopEngineSmoke();
        mAgent.StopMove();
    }

    /// <summary>Returns true if others push the truck back, or if it has passed its final position or is very close to it.</summary>
    bool ShouldStop(Vector3 push, Vector3 direction) =>
        Vector3.Dot(push, direction) < 0f
        || mAgent.IsOverPos(mAgent.position, mAgent.GetFinalPos(withOffset: true), direction)
        || mAgent.IsInTroopRadius(Stopped);
}
