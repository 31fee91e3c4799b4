using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The truck tows its gun along the path.</summary>
public sealed class TowedTruckStateMove : FSMStateBase<InstancedTowedTruck>
{
    /// <summary>Direction of the current section of the path. Zero if it has to be calculated again.</summary>
    Vector3 _dir;

    /// <summary>Seconds since the truck set out or passed a point of its path. The pull to the next point grows with this time.</summary>
    float _time;

    /// <summary>
    /// True once the truck is near the end of its path, see <see cref="InstancedCombatUnit.NearEndRatio"/>. The truck can still
    /// move on to its final place.
    /// </summary>
    bool _isArrived;

    /// <summary>Starts a new path, or continues the current one with new points.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        // A truck that gets a new path while it drives enters this state again. Then its engine does not start, so there is no new smoke.
        if (iFromStateID != StateID) mAgent.GenerateStartEngineSmoke();
        var isNewPath = param.boolVal1;
        var startDirection = param.vec3Val1;
        _dir = isNewPath ? startDirection : mAgent.GetNextMoveDir();
        _isArrived = false;
        _time = 0f;
        // While others push the truck to and fro, it starts to ignore weak forces. Now it has to react to all forces again.
        mAgent.CleanThresholdValue();
        mAgent.LookForBridges();
    }

    /// <summary>Tows the gun along the path, and goes on to the next point when one is reached.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        // The truck can move only with a folded gun. FoldGun starts to fold the gun if necessary.
        if (!mAgent.FoldGun()) return;
        mAgent.UpdateRunSmoke();
        _time += dt;
        var direction = mAgent.GetMoveDir(ref _dir);
        var pointAhead = mAgent.position + mAgent.GetSteeringDirection(direction) * InstancedCombatUnit.PullDistance;
        // Ignore the forces of other figures in a column on a bridge: they would push the truck off the path.
        var push = mAgent.IsInColumn ? default : mAgent.instForceManager.GetRepulsiveForce(blockOther: false);
        if (_isArrived && ShouldStop(push, direction))
        {
            FSM.ChangeState(TowedTruckFSM.E_State.Idle);
            return;
        }
        if (mAgent.IsInTroopRadius(InstancedCombatUnit.NearEndRatio)) _isArrived = true;

        // A BaseBuildingCar moves only in the direction that it faces, so it drives in a curve. All other trucks can also move sideways.
        var isBaseCar = mAgent.m_followUnit?.uType == ECombatUnitType.BaseBuildingCar;
        var style = isBaseCar ? EMoveStyle.E_Forward : EMoveStyle.E_ForceDir;
        // The longer the truck needs for this section of the path, the more strongly it is pulled.
        var pull = InstancedForceManager.GetCohesionForce(pointAhead, mAgent.position, _time);
        var previousPointCount = mAgent._moveTargetPoses.Count;
        mAgent.Tow(pull + push, style, dt, isBattle: false);
        var wasMovedAhead = mAgent._moveTargetPoses.Count < previousPointCount;
        if (wasMovedAhead)
        {
            // The truck was so far behind its troop that Tow has skipped points of the path. So calculate the direction again.
            _dir = default;
            return;
        }
        // Keep the current point of the path until the truck has passed it. Near the end of the path (_isArrived), go on to no further
        // point, because ShouldStop decides when the truck stops.
        if (_isArrived || !mAgent.IsOverPos(mAgent.position, mAgent.GetMoveTargetPos(withOffset: true), direction)) return;

        // The next point has been reached, so go on to the one after it.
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
        || mAgent.IsInTroopRadius(InstancedCombatUnit.StopRatio);
}
