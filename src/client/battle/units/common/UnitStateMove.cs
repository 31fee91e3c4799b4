using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The figure follows its path, point by point, until it is close to its place at the end of the path.</summary>
public abstract class UnitStateMove<T> : FSMStateBase<T> where T : InstancedFighter
{
    /// <summary>Direction of the current section of the path. Zero if it has to be calculated again.</summary>
    Vector3 _dir;

    /// <summary>Seconds since the figure set out or passed a point of its path. The pull to the next point grows with this time.</summary>
    float _time;

    /// <summary>
    /// True once the figure is near the end of its path, see <see cref="InstancedCombatUnit.NearEndRatio"/>. The figure can still
    /// move on to its final place.
    /// </summary>
    bool _isArrived;

    /// <summary>Starts a new path, or continues the current one with new points.</summary>
    public override void OnActive(int iFromStateID, FSMChangeStateParam param)
    {
        base.OnActive(iFromStateID, param);
        var isNewPath = param.boolVal1;
        var startDirection = param.vec3Val1;
        if (isNewPath) _dir = startDirection;
        else
        {
            var toNextPoint = mAgent.GetMoveTargetPos(withOffset: true) - mAgent.m_position;
            // A path that continues the current one keeps its direction. Only if the next point now lies behind the figure, clear the
            // direction, so that Update calculates it again.
            var isNextPointBehind = Vector3.Dot(toNextPoint, _dir) < 0f;
            if (isNextPointBehind) _dir = default;
        }
        _isArrived = false;
        _time = 0f;
        // While others push the figure to and fro, it starts to ignore weak forces. Now it has to react to all forces again.
        mAgent.CleanThresholdValue();
        mAgent.LookForBridges();
    }

    /// <summary>Moves the figure along its path, and goes on to the next point when one is reached.</summary>
    public override void Update(float dt)
    {
        base.Update(dt);
        _time += dt;
        var direction = mAgent.GetMoveDir(ref _dir);
        // Pull the figure towards a point ahead of it. The longer the figure needs for this section of the path, the stronger the pull.
        var pointAhead = mAgent.m_position + mAgent.GetSteeringDirection(direction) * InstancedCombatUnit.PullDistance;
        var pull = InstancedForceManager.GetCohesionForce(pointAhead, mAgent.m_position, _time);
        // Ignore the forces of other figures in a column on a bridge: they would push this one off the path.
        var push = mAgent.IsInColumn ? default : mAgent.instForceManager.GetRepulsiveForce(blockOther: false);
        if (_isArrived && ShouldStop(push, direction))
        {
            FSM.ChangeState(UnitState.Idle);
            return;
        }
        // IsInTroopRadius measures the distance from the figure's final place, not from the troop.
        var isNearFinalPlace = mAgent.IsInTroopRadius(InstancedCombatUnit.NearEndRatio);
        if (isNearFinalPlace) _isArrived = true;

        var previousPointCount = mAgent._moveTargetPoses.Count;
        mAgent.Move(pull + push, EMoveStyle.E_ForceDir, dt, isBattle: false);
        OnMoved(pull, dt);
        var wasMovedAhead = mAgent._moveTargetPoses.Count < previousPointCount;
        if (wasMovedAhead)
        {
            // The figure was so far behind its troop that Move has skipped points of the path. So calculate the direction again.
            _dir = default;
            return;
        }
        if (_isArrived || !mAgent.IsOverPos(mAgent.m_position, mAgent.GetMoveTargetPos(withOffset: false), direction)) return;

        // The next point has been reached, so go on to the one after it.
        _dir = mAgent.GetNextMoveDir();
        mAgent.RemoveMoveTargetPos(0);
        _time = 0f;
    }

    /// <summary>Forgets the direction, because the next figure that uses this state has another path.</summary>
    public override void Destroy() => _dir = default;

    /// <summary>Called after each step of the figure.</summary>
    /// <param name="pull">The force that pulls the figure along its path.</param>
    protected virtual void OnMoved(Vector3 pull, float dt) { }

    /// <summary>Returns true if others push the figure back, or if it has passed its final position or is very close to it.</summary>
    bool ShouldStop(Vector3 push, Vector3 direction) =>
        Vector3.Dot(push, direction) < 0f
        || mAgent.IsOverPos(mAgent.m_position, mAgent.GetFinalPos(withOffset: false), direction)
        || mAgent.IsInTroopRadius(InstancedCombatUnit.StopRatio);
}
