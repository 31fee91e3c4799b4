using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The truck tows its gun along the path.</summary>
public sealed class TowedTruckStateMove : FSMStateBase<InstancedTowedTruck>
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
        if (iFromStateID != StateID) mAgent.GenerateStartEngineSmoke();
        _dir = param.boolVal1 ? param.vec3Val1 : mAgent.GetNextMoveDir();
        (_isArrived, _time) = (false, 0f);
        mAgent.CleanThresholdValue();
        mAgent.LookForBridges();
    }

    public override void Update(float dt)
    {
        base.Update(dt);
        if (!mAgent.FoldGun()) return;
        mAgent.UpdateRunSmoke();
        _time += dt;
        var way = mAgent.GetMoveDir(ref _dir);
        var ahead = mAgent.position + mAgent.KeepToWay(way) * ConstantDefine.kPhysicalBaseAttractionForce;
        var push = mAgent.IsInColumn ? default : mAgent.instForceManager.GetRepulsiveForce(blockOther: false);
        if (_isArrived && (Vector3.Dot(push, way) < 0f || mAgent.IsOverPos(mAgent.position, mAgent.GetFinalPos(withOffset: true), way) || mAgent.IsInTroopRadius(Stopped)))
        {
            FSM.ChangeState(TowedTruckFSM.E_State.Idle);
            return;
        }
        if (mAgent.IsInTroopRadius(Arrived)) _isArrived = true;
        var style = mAgent.m_followUnit?.uType == ECombatUnitType.BaseBuildingCar ? EMoveStyle.E_Forward : EMoveStyle.E_ForceDir;
        var pointsLeft = mAgent._moveTargetPoses.Count;
        mAgent.Tow(InstancedForceManager.GetCohesionForce(ahead, mAgent.position, _time) + push, style, dt, isBattle: false);
        if (mAgent._moveTargetPoses.Count < pointsLeft)
        {
            // The figure was moved ahead on its path, so its direction has to be calculated again.
            _dir = default;
            return;
        }
        if (_isArrived || !mAgent.IsOverPos(mAgent.position, mAgent.GetMoveTargetPos(withOffset: true), way)) return;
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
}
