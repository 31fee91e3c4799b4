using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Movement: steering, the path, and the place of the figure in its troop.</summary>
public partial class InstancedCombatUnit
{
    /// <summary>A steering force of this strength or more moves a figure at full speed.</summary>
    const float FullForce = 5f;

    /// <summary>The full speed of a figure without a troop.</summary>
    const float LoneSpeed = 3.7f;

    /// <summary>While the figure follows a path, a turn counts as complete when no more than this many degrees are left.</summary>
    const float TurnToleranceOnPath = 5f;

    /// <summary>At the end of the path, a turn counts as complete when no more than this many degrees are left.</summary>
    const float TurnToleranceAtEnd = 1f;

    /// <summary>
    /// A figure changes its speed to stay with its troop only if it moves roughly in the direction that it faces: the cosine of the angle
    /// between both directions has to be above this value.
    /// </summary>
    const float MinFacingCosineForChase = 0.9f;

    /// <summary>The speed factor of a figure that is so far ahead that it almost waits for its troop.</summary>
    const float MinChaseFactor = 0.1f;

    /// <summary>
    /// A figure is near the end of its path when its distance from its final place is less than the troop's radius times this value. From
    /// then on, it may stop before it has reached this place, for example when others are in the way.
    /// </summary>
    internal const float NearEndRatio = 1f;

    /// <summary>A figure stops when its distance from its final place is less than the troop's radius times this value.</summary>
    internal const float StopRatio = 0.2f;

    /// <summary>
    /// Distance of the point ahead to which a figure on a path is pulled. It is also the strength with which the pull starts.
    /// </summary>
    internal const float PullDistance = ConstantDefine.kPhysicalBaseAttractionForce;

    public Vector3 m_position;

    /// <summary>The remaining points of the path. Scripts can replace this list.</summary>
    public List<Vector3> _moveTargetPoses = null!;

    /// <summary>The end of the path. Zero stands for the position of the troop.</summary>
    public Vector3 _finalFindPath;

    /// <summary>Distance below which the figure counts as standing at its place.</summary>
    public float fNearbyDist = 1f;

    /// <summary>The last target position that <see cref="ChangeStateToPerform"/> was called with.</summary>
    public Vector3 vec3PerformTargetPos;

    /// <summary>The rotation of the turret in world space, which does not depend on the rotation of the body.</summary>
    public Quaternion _turretWorldRot = Quaternion.Identity;

    /// <summary>Calculates the steering forces that act on this figure.</summary>
    public InstancedForceManager instForceManager = null!;

    internal Quaternion m_rotation = Quaternion.Identity;

    /// <inheritdoc cref="VelocityDir"/>
    internal Vector3 _velocityDir = Vector3.One;

    /// <summary>The place of the figure in the formation, relative to the position of its troop.</summary>
    internal Vector3 _offsetInTroop;

    /// <summary>The direction of the last step, to notice when the figure turns back.</summary>
    internal Vector3 lastMoveDir;

    /// <summary>The map nodes of the points in <see cref="_moveTargetPoses"/>.</summary>
    internal List<uint> _moveTargetAreaId = null!;

    /// <summary>
    /// The smallest force that moves the figure. It grows while other figures push this one to and fro, until the figure stays where it is.
    /// </summary>
    internal float thresholdValue;

    /// <summary>The real time at which <see cref="thresholdValue"/> was last raised.</summary>
    internal float thresholdValueTimeStamp;

    /// <summary>The speed that an accelerating vehicle has reached.</summary>
    internal float _lastSpeed;

    /// <summary>The speed factor with which the figure keeps up with its troop.</summary>
    internal float _chasePercent = 1f;
    internal string m_TeleportFxId = "";

    public Vector3 position => m_position;
    public Vector3 positionXZPlane => m_position with { Y = 0f };
    public Vector2 position2D => new(m_position.X, m_position.Z);

    public Quaternion rotation
    {
        get => m_rotation;
        set => m_rotation = value;
    }

    /// <summary>
    /// The direction to which the figure turned in the last step. It is the direction of the steering force, or the opposite direction if
    /// the figure moved backwards.
    /// </summary>
    public Vector3 VelocityDir => _velocityDir;

    /// <summary>Only for scripts: the speed of a figure that stands still. It does not change when the figure moves.</summary>
    public float CurMoveSpeed => ConstantDefine.kStopSpeed;

    /// <summary>The full speed of the figure, which is that of its troop.</summary>
    public float MaxSpeed => _troop is { moveSpeed: > ConstantDefine.kStopSpeedMul } troop ? troop.moveSpeed : LoneSpeed;

    /// <summary>Moves and turns the figure for one frame and returns its speed.</summary>
    /// <param name="force">The steering force. Its length determines the speed.</param>
    /// <param name="isBattle">
    /// Selects how fast the figure turns: false while it travels (<see cref="CombatUnitDataProxy.RotSpeed"/>), and true while it fights or
    /// keeps its place in the troop (<see cref="CombatUnitDataProxy.FightRotSpeed"/>).
    /// </param>
    public float Move(Vector3 force, EMoveStyle style, float dt, bool isBattle)
    {
        var strength = force.Length();
        GetDirections(force.Normalised(), style, out var moveDirection, out var faceDirection);
        _velocityDir = faceDirection;
        var speed = IsStrongEnough(strength, moveDirection, dt) ? CalMoveSpeed(strength) : 0f;
        if (speed < ConstantDefine.kStopSpeedMul)
        {
            // The figure is too slow to count as moving.
            StopMove();
            return ConstantDefine.kStopSpeed;
        }

        // A figure that is too far away from its troop is moved there at once.
        var chasePosition = GetChasePos();
        var toChasePosition = chasePosition - m_position;
        if (toChasePosition.Length() > ConstantDefine.kUnitMoveChaseMaxBlinkDistance)
        {
            RemovePathPointsBefore(chasePosition);
            SetPosition(chasePosition);
            return speed;
        }

        // A truck has no place of its own in the column, because the troop's list contains only its gun.
        var keepsColumn = IsInColumn && _combatUnitType != ECombatUnitType.TowedTruck;
        _chasePercent = keepsColumn ? ColumnSpeedFactor(moveDirection) : ChaseSpeedFactor(toChasePosition, moveDirection, faceDirection);

        // _lastSpeed limits the speed of vehicles and guns, which have to accelerate. Soldiers reach full speed at once.
        _lastSpeed += _combatUnitMeshData.Acceleration * dt;
        if (_combatUnitType != ECombatUnitType.Humanoid)
        {
            speed = MathF.Min(speed, _lastSpeed);
            _lastSpeed = speed;
        }
        var distance = speed * dt * _chasePercent;
        if (IsInColumn) distance = MathF.Min(distance, LongestStep);
        SetPosition((m_position + moveDirection * distance) with { Y = 0f });

        if (style != EMoveStyle.E_ForceDirNoRot)
        {
            var rotationSpeed = isBattle ? _combatUnitMeshData.FightRotSpeed : _combatUnitMeshData.RotSpeed;
            // A figure that hurries to catch up with its troop turns faster, too.
            UpdateRot(faceDirection, rotationSpeed * dt * _chasePercent);
        }
        _animationSystem.SetMoveSpeed(speed);
        TrySetAttachedCombatUnitsMoveSpeed(speed);
        PlayAudioMoving(isActive: true);
        return speed;
    }

    /// <summary>Sets the speed to zero and ends the animation and sound of movement.</summary>
    public void StopMove()
    {
        _lastSpeed = ConstantDefine.kStopSpeed;
        _animationSystem?.SetMoveSpeed(ConstantDefine.kStopSpeed);
        TrySetAttachedCombatUnitsMoveSpeed(ConstantDefine.kStopSpeed);
        PlayAudioMoving(isActive: false);
    }

    /// <summary>Returns the speed for a steering force. It grows with the force up to <see cref="MaxSpeed"/>.</summary>
    public float CalMoveSpeed(float force) => Maths.Clamp01(force / FullForce) * MaxSpeed;

    /// <summary>
    /// Returns the position from which the figure must not get too far away: the position of its troop, or for a truck, its own place in
    /// the troop.
    /// </summary>
    public Vector3 GetChasePos()
    {
        if (_troop is not { } troop) return m_position;
        var isTruck = _combatUnitType == ECombatUnitType.TowedTruck;
        return isTruck ? troop.GetPosition() + _offsetInTroop : troop.GetPosition();
    }

    /// <summary>Resets <see cref="thresholdValue"/>, so that the figure reacts to weak forces again.</summary>
    public void CleanThresholdValue() => thresholdValue = 0f;

    /// <summary>
    /// Turns the figure towards a direction. Returns true while the figure is still turning, including the call in which it reaches the
    /// direction.
    /// </summary>
    public bool UpdateRot(Vector3 targetDir, float maxDegrees)
    {
        var angleBeforeTurn = Maths.Angle(GetForwardXZPlane(), targetDir);
        m_rotation = Rotation.Towards(m_rotation, Rotation.Look(targetDir), maxDegrees);
        var isOnTheWay = _moveTargetPoses is { Count: > 0 };
        return angleBeforeTurn > (isOnTheWay ? TurnToleranceOnPath : TurnToleranceAtEnd);
    }

    public void RotTo(Vector3 dir) => m_rotation = Rotation.Look(dir);

    /// <summary>Turns the figure to a direction at once. A direction of zero length is ignored.</summary>
    public void SetForward(Vector3 dir)
    {
        if (dir.LengthSquared() >= 1e-6f) RotTo(dir);
    }

    public Vector3 GetForward() => m_rotation.Forward();
    public Vector3 GetBackward() => -m_rotation.Forward();
    public Vector3 GetForwardXZPlane() => Maths.Normalised(GetForward() with { Y = 0f });

    /// <summary>Returns the direction to another figure, without the difference in height.</summary>
    internal Vector3 HorizontalDirectionTo(InstancedCombatUnit other) => (other.positionXZPlane - positionXZPlane).Normalised();

    /// <summary>
    /// Returns in which direction the figure moves, relative to its body. Only a movement almost straight ahead counts as forward.
    /// </summary>
    public ECombatUnitDir GetMoveDirection()
    {
        const float MaxForwardAngle = 15f, MaxSideAngle = 135f;
        var forward = GetForward();
        var angle = Maths.Angle(_velocityDir, forward);
        if (angle <= MaxForwardAngle) return ECombatUnitDir.Forward;
        if (angle > MaxSideAngle) return ECombatUnitDir.Backward;
        return SideOf(_velocityDir, forward);
    }

    /// <summary>Returns in which direction the turret points, relative to the body.</summary>
    public ECombatUnitDir GetTurretToBodyAngleDegree()
    {
        const float MinSideAngle = 45f, MaxSideAngle = 135f;
        if (!IsHaveTurret()) return ECombatUnitDir.Forward;
        var angle = Rotation.Angle(_turretWorldRot, m_rotation);
        if (angle < MinSideAngle) return ECombatUnitDir.Forward;
        if (angle > MaxSideAngle) return ECombatUnitDir.Backward;
        return SideOf(_turretWorldRot.Forward(), GetForward());
    }

    public void InitSetTurretForward(Quaternion rotation) => _turretWorldRot = rotation;

    /// <summary>Makes the figure follow a path.</summary>
    /// <param name="inPathIds">Ids of the map nodes on the path.</param>
    /// <param name="inIsStart">True for a new path, false for one that continues the current path.</param>
    /// <param name="inStartDir">The direction in which a new path begins.</param>
    public virtual void ChangeStateToMove(List<uint>? inPathIds, bool inIsStart, Vector3 inStartDir)
    {
        if (inIsStart) ClearMoveTargetPos();
        AddPathRange(inPathIds);
        if (_moveTargetPoses is [.., var last]) _finalFindPath = last;
    }

    /// <summary>
    /// Continues the path with new map nodes. They replace the old ones from the first common node on: the path 1-2-3 and the new nodes
    /// 2-5-6 result in 1-2-5-6.
    /// </summary>
    /// <param name="pathAreaIds">
    /// The new nodes. This method replaces and adds nodes, but removes none. So if the old path is longer, its last nodes stay.
    /// </param>
    public void AddPathRange(List<uint>? pathAreaIds)
    {
        if (pathAreaIds is not { Count: > 0 } || _moveTargetPoses is null) return;
        // IndexOf returns -1 if the first new node is not part of the path, for example because the figure has already passed it. Then the
        // new nodes overwrite the path from its beginning.
        var firstIndex = Math.Max(0, _moveTargetAreaId.IndexOf(pathAreaIds[0]));
        var existingCount = _moveTargetAreaId.Count;
        for (var i = 0; i < pathAreaIds.Count; i++)
        {
            var areaId = pathAreaIds[i];
            var position = AreaUtil.CalcAreaPos(areaId);
            var index = firstIndex + i;
            if (index < existingCount)
            {
                _moveTargetPoses[index] = position;
                _moveTargetAreaId[index] = areaId;
            }
            else AddMoveTargetPos(position, areaId);
        }
    }

    public void AddMoveTargetPos(Vector3 pos, uint areaId)
    {
        _moveTargetPoses?.Add(pos);
        _moveTargetAreaId?.Add(areaId);
    }

    /// <summary>Removes a point from the path. An invalid index is ignored.</summary>
    public void RemoveMoveTargetPos(int index)
    {
        if (_moveTargetPoses is null) return;
        var count = Math.Min(_moveTargetPoses.Count, _moveTargetAreaId.Count);
        if (index < 0 || index >= count) return;
        _moveTargetPoses.RemoveAt(index);
        _moveTargetAreaId.RemoveAt(index);
    }

    public void ClearMoveTargetPos()
    {
        _moveTargetPoses?.Clear();
        _moveTargetAreaId?.Clear();
    }

    /// <summary>Returns the id of the next map node on the path, or an invalid id at the end of the path.</summary>
    public uint GetNextMoveAreaId() => _moveTargetAreaId is [var next, ..] ? next : ConstantDefine.kInvalidAreaId;

    /// <summary>Returns the end of the path, or the position of the troop if the figure has no path.</summary>
    /// <param name="withOffset">True to return the figure's own place in the formation there.</param>
    public Vector3 GetFinalPos(bool withOffset)
    {
        var position = _finalFindPath == Vector3.Zero ? GetTroopPos() : _finalFindPath;
        return withOffset ? position + _offsetInTroop : position;
    }

    public virtual void ClearFinalPos() => _finalFindPath = default;

    /// <summary>Returns the next point of the path, or the figure's final place if no point is left.</summary>
    /// <param name="withOffset">True to add the figure's offset in the formation to the point.</param>
    public Vector3 GetMoveTargetPos(bool withOffset)
    {
        if (_moveTargetPoses is not [var next, ..]) return GetFinalPos(withOffset: true);
        return withOffset ? next + _offsetInTroop : next;
    }

    /// <summary>Returns the direction of the current section of the path.</summary>
    /// <param name="defaultDir">
    /// Holds the direction between calls, so that it stays the same along the whole section. It is calculated only while this is zero.
    /// </param>
    public Vector3 GetMoveDir(ref Vector3 defaultDir)
    {
        if (defaultDir == Vector3.Zero) defaultDir = (GetMoveTargetPos(withOffset: true) - m_position).Normalised();
        // A figure that stands exactly at the next point has no direction to it, so use the section after this point.
        if (defaultDir == Vector3.Zero) defaultDir = GetNextMoveDir();
        return defaultDir;
    }

    /// <summary>Returns the direction of the next section of the path, or zero if there is none.</summary>
    public Vector3 GetNextMoveDir()
    {
        if (_moveTargetPoses is not [var first, var second, ..]) return default;
        // The points of a path are one map cell apart. A figure that is more than two cells away from the second point is not on the path,
        // so it heads directly for this point.
        var isOffPath = Vector3.Distance(second, m_position) > ConstantDefine.kBaseDistDoublePerCell;
        var start = isOffPath ? m_position : first;
        return (second - start).Normalised();
    }

    /// <summary>Returns true if the figure is less than about 0.32 away from the next point of its path.</summary>
    public bool IsReachMoveTarget()
    {
        // Here, the limit of 0.1 applies to the squared distance, so the distance itself can be up to 0.32.
        var squaredDistance = MathUtils.LengthSquareXZ(GetMoveTargetPos(withOffset: true), m_position);
        return squaredDistance < ConstantDefine.kCombatReachPosDist;
    }

    /// <summary>Returns true if the figure is less than 0.1 away from a position.</summary>
    public bool IsApproachPos(Vector3 pos) => Vector2.Distance(pos.XZ(), position2D) < ConstantDefine.kCombatReachPosDist;

    /// <summary>Returns true if <see cref="ChangeStateToPerform"/> has already sent the figure to this position.</summary>
    internal bool IsPerformTarget(Vector3 position) =>
        Vector2.Distance(vec3PerformTargetPos.XZ(), position.XZ()) <= ConstantDefine.kCombatReachPosDist;

    /// <summary>
    /// Returns true if a figure at <paramref name="origin"/> that moves in the given direction has already passed the target.
    /// </summary>
    public bool IsOverPos(Vector3 origin, Vector3 target, Vector3 dir) => Vector3.Dot(target - origin, dir) <= 0f;

    /// <summary>Returns true if the figure is close to its final position.</summary>
    /// <param name="ratio">The largest distance, as a fraction of the troop's radius.</param>
    public bool IsInTroopRadius(float ratio)
    {
        if (_troop is not { } troop) return false;
        var distance = Vector2.Distance(GetFinalPos(withOffset: true).XZ(), position2D);
        return distance < troop.GetTroopRadius(isForced: false) * ratio;
    }

    /// <summary>Moves the figure together with its health bar, its rings on the ground, its sounds and its smoke.</summary>
    public virtual void SetPosition(Vector3 pos)
    {
        SetPositionAndSigns(pos);
        if (_indexAudioTurretRot >= 0) BattleStage.Sounds?.SetAudioPostion(_combatUnitMeshData.strAudoTurretRot, _indexAudioTurretRot, pos);
        hardInjuredFxMgr?.UpdatePos(forceDraw: false);
    }

    /// <summary>Sets the first position of a figure that has just been created.</summary>
    public virtual void SetBornPosition(Vector3 pos)
    {
        SetPositionAndSigns(pos);
        hardInjuredFxMgr?.UpdatePos(forceDraw: true);
    }

    public virtual void SetBornRotation(Quaternion rot) => m_rotation = rot;
    public virtual Vector3 GetBornPosition() => m_position;
    public virtual Quaternion GetBornRotation() => m_rotation;

    public virtual void SetOffsetPosInTroop(Vector3 offset) => _offsetInTroop = offset with { Y = 0f };
    public Vector3 GetOffsetPosInTroop() => _offsetInTroop;

    /// <summary>The position of the troop, or zero if the figure has none.</summary>
    public virtual Vector3 GetTroopPos() => _troop?.GetPosition() ?? default;
    public virtual Vector3 GetBasePos() => GetTroopPos();

    /// <summary>The position of the rings that mark a selected or attacked figure.</summary>
    public virtual Vector3 GetHaloPos() => m_position;

    /// <summary>Shows the flash of a teleport. Only the player's own figures have one, and only while the camera is near.</summary>
    public void ShowTeleportFx(Vector3 pos)
    {
        if (m_TeleportFxId.Length == 0 || !isEnableDraw || _troop is not { isForceHide: false }) return;
        if (CamLayerUtil.CurLayer > CamLayerUtil.Layer1 || !MapUnitUtil.IsSelfOwned(ownerId)) return;
        ResourcesUtil.SpawnFromResId(m_TeleportFxId, null, pos, Quaternion.Identity, m_scale);
    }

    /// <summary>Returns whether a direction points to the left or to the right of <paramref name="forward"/>.</summary>
    static ECombatUnitDir SideOf(Vector3 direction, Vector3 forward)
    {
        var isLeft = Vector3.Cross(direction, forward).Y > 0f;
        return isLeft ? ECombatUnitDir.Left : ECombatUnitDir.Right;
    }

    /// <summary>Returns in which direction a force moves the figure, depending on the style of the movement.</summary>
    /// <param name="faceDirection">
    /// The direction to which the figure should turn. With <see cref="EMoveStyle.E_ForceDirNoRot"/>, <see cref="Move"/> does not turn it.
    /// </param>
    void GetDirections(Vector3 forceDirection, EMoveStyle style, out Vector3 moveDirection, out Vector3 faceDirection)
    {
        faceDirection = forceDirection;
        switch (style)
        {
            case EMoveStyle.E_ForceDir or EMoveStyle.E_ForceDirNoRot:
                moveDirection = forceDirection;
                break;
            case EMoveStyle.E_ForwardOrBack when Vector3.Dot(forceDirection, GetForward()) < 0f:
                // The force points behind the figure. So the figure moves backwards, and turns its back towards the force.
                moveDirection = GetBackward();
                faceDirection = -forceDirection;
                break;
            case EMoveStyle.E_Forward or EMoveStyle.E_ForwardOrBack:
                moveDirection = GetForward();
                break;
            default:
                moveDirection = Vector3.Zero;
                break;
        }
    }

    /// <summary>
    /// Returns true if the force is strong enough to move the figure: it has to reach <see cref="thresholdValue"/>. This method raises that
    /// value each time the figure turns back, so a figure that others push to and fro soon stays where it is.
    /// </summary>
    bool IsStrongEnough(float force, Vector3 moveDirection, float dt)
    {
        var now = Clock.RealTime;
        var isThresholdOutdated = now - thresholdValueTimeStamp > ConstantDefine.kPhysicalBaseThresholdResetTime;
        if (isThresholdOutdated) thresholdValue = 0f;
        if (force < thresholdValue) return false;
        var keepsDirection = Vector3.Dot(moveDirection, lastMoveDir) >= 0f;
        if (keepsDirection) thresholdValue = 0f;
        else
        {
            thresholdValueTimeStamp = now;
            thresholdValue += ConstantDefine.kPhysicalBaseThresholdForce * dt;
        }
        lastMoveDir = moveDirection;
        return true;
    }

    /// <summary>
    /// Returns the speed factor that keeps the figure close to its troop. The factor is 1 as long as the figure is close enough, above 1 if
    /// it is too far behind, and below 1 if it is too far ahead. It is also 1 for a figure that does not face where it moves.
    /// </summary>
    static float ChaseSpeedFactor(Vector3 toChasePosition, Vector3 moveDirection, Vector3 faceDirection)
    {
        var excessDistance = toChasePosition.Length() - ConstantDefine.kUnitMoveChaseMaxDistance;
        if (excessDistance <= 0f || Vector3.Dot(faceDirection, moveDirection) <= MinFacingCosineForChase) return 1f;
        var isBehind = Vector3.Dot(toChasePosition, moveDirection) > 0f;
        var change = (isBehind ? excessDistance : -excessDistance) * ConstantDefine.kUnitMoveChaseFactor;
        return Math.Clamp(1f + change, MinChaseFactor, ConstantDefine.kUnitMoveChaseMaxPercent);
    }

    /// <summary>
    /// Removes the path points that a figure skips when it is moved ahead to a place at once. Otherwise the figure would turn back to them.
    /// </summary>
    void RemovePathPointsBefore(Vector3 place)
    {
        // Find the section of the path that is closest to the place. Where the path crosses itself, two sections are equally close, and
        // this margin selects the earlier one.
        const float Margin = 0.1f;
        var sectionStart = position2D;
        var closestSection = 0;
        var closestDistance = float.MaxValue;
        for (var i = 0; i < _moveTargetPoses.Count; i++)
        {
            var sectionEnd = _moveTargetPoses[i].XZ();
            var distance = MathUtils.PointToSegment(place.XZ(), sectionStart, sectionEnd);
            if (distance < closestDistance - Margin)
            {
                closestSection = i;
                closestDistance = distance;
            }
            sectionStart = sectionEnd;
        }

        // Section i ends at point i. Remove all points before the end of the closest section.
        for (var i = 0; i < closestSection; i++) RemoveMoveTargetPos(0);
    }

    /// <summary>Moves the figure, its health bar and its rings on the ground.</summary>
    void SetPositionAndSigns(Vector3 pos)
    {
        m_position = pos;
        m_UI?.UpdatePos();
        unitSelectedHalo?.UpdatePos();
    }
}
