using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Movement: steering, the path, and the place of the figure in its troop.</summary>
public partial class InstancedCombatUnit
{
    /// <summary>The force from which on a figure moves at full speed, and the full speed of a figure without a troop.</summary>
    const float FullForce = 5f, LoneSpeed = 3.7f;

    /// <summary>
    /// A turn counts as complete when fewer degrees than this are left: the first value applies along the path, the second at its end.
    /// </summary>
    const float TurnedOnTheWay = 5f, TurnedAtTheEnd = 1f;

    const float FacingTheWay = 0.9f, SlowestChase = 0.1f;

    public Vector3 m_position;

    /// <summary>The remaining points of the path. Scripts can replace this list.</summary>
    public List<Vector3> _moveTargetPoses = null!;

    /// <summary>The end of the path. Zero stands for the position of the troop.</summary>
    public Vector3 _finalFindPath;

    /// <summary>Distance below which the figure counts as standing at its place.</summary>
    public float fNearbyDist = 1f;

    /// <summary>The last target position that <see cref="ChangeStateToPerform"/> was called with.</summary>
    public Vector3 vec3PerformTargetPos;
    public Quaternion _turretWorldRot = Quaternion.Identity;

    /// <summary>Calculates the steering forces that act on this figure.</summary>
    public InstancedForceManager instForceManager = null!;

    internal Quaternion m_rotation = Quaternion.Identity;
    internal Vector3 _velocityDir = Vector3.One, _offsetInTroop, lastMoveDir;

    /// <summary>The map nodes of the points in <see cref="_moveTargetPoses"/>.</summary>
    internal List<uint> _moveTargetAreaId = null!;
    internal float thresholdValue, thresholdValueTimeStamp, _lastSpeed, _chasePercent = 1f;
    internal string m_TeleportFxId = "";

    public Vector3 position => m_position;
    public Vector3 positionXZPlane => m_position with { Y = 0f };
    public Vector2 position2D => new(m_position.X, m_position.Z);

    public Quaternion rotation
    {
        get => m_rotation;
        set => m_rotation = value;
    }

    /// <summary>Direction of the steering force in the last step, or its opposite if the figure moved backwards.</summary>
    public Vector3 VelocityDir => _velocityDir;

    public float CurMoveSpeed => ConstantDefine.kStopSpeed;
    public float MaxSpeed => _troop is { moveSpeed: > ConstantDefine.kStopSpeedMul } troop ? troop.moveSpeed : LoneSpeed;

    /// <summary>Moves the figure for one frame and returns its speed.</summary>
    public float Move(Vector3 force, EMoveStyle style, float dt, bool isBattle)
    {
        var (direction, strength) = (force.Normalised(), force.Length());
        var (way, facing) = style switch
        {
            EMoveStyle.E_ForceDir or EMoveStyle.E_ForceDirNoRot => (direction, direction),
            EMoveStyle.E_ForwardOrBack when Vector3.Dot(direction, GetForward()) < 0f => (GetBackward(), -direction),
            EMoveStyle.E_Forward or EMoveStyle.E_ForwardOrBack => (GetForward(), direction),
            _ => (Vector3.Zero, direction),
        };
        _velocityDir = facing;
        var speed = Overcomes(strength, way, dt) ? CalMoveSpeed(strength) : 0f;
        if (speed < ConstantDefine.kStopSpeedMul)
        {
            StopMove();
            return ConstantDefine.kStopSpeed;
        }

        var chased = GetChasePos();
        var gap = chased - m_position;
        if (gap.Length() > ConstantDefine.kUnitMoveChaseMaxBlinkDistance)
        {
            LeaveOutWayTo(chased);
            SetPosition(chased);
            return speed;
        }
        _chasePercent = IsInColumn && _combatUnitType != ECombatUnitType.TowedTruck ? KeepDistance(way) : Catch(gap, way, facing);
        _lastSpeed += _combatUnitMeshData.Acceleration * dt;
        // Soldiers reach full speed at once. All others accelerate.
        if (_combatUnitType != ECombatUnitType.Humanoid) _lastSpeed = speed = MathF.Min(speed, _lastSpeed);
        var step = speed * dt * _chasePercent;
        if (IsInColumn) step = MathF.Min(step, LongestStep);
        SetPosition((m_position + way * step) with { Y = 0f });
        if (style != EMoveStyle.E_ForceDirNoRot)
            UpdateRot(facing, (isBattle ? _combatUnitMeshData.FightRotSpeed : _combatUnitMeshData.RotSpeed) * dt * _chasePercent);
        _animationSystem.SetMoveSpeed(speed);
        TrySetAttachedCombatUnitsMoveSpeed(speed);
        PlayAudioMoving(isActive: true);
        return speed;
    }

    public void StopMove()
    {
        _lastSpeed = ConstantDefine.kStopSpeed;
        _animationSystem?.SetMoveSpeed(ConstantDefine.kStopSpeed);
        TrySetAttachedCombatUnitsMoveSpeed(ConstantDefine.kStopSpeed);
        PlayAudioMoving(isActive: false);
    }

    public float CalMoveSpeed(float force) => Maths.Clamp01(force / FullForce) * MaxSpeed;

    /// <summary>
    /// Returns the position that the figure keeps up with. This is the position of the troop, for a truck with its own offset in the troop.
    /// </summary>
    public Vector3 GetChasePos() => _troop is not { } troop ? m_position
        : _combatUnitType == ECombatUnitType.TowedTruck ? troop.GetPosition() + _offsetInTroop : troop.GetPosition();

    /// <summary>Resets the force that is needed to move a figure that was pushed to and fro. Called when a new path begins.</summary>
    public void CleanThresholdValue() => thresholdValue = 0f;

    /// <summary>Turns the figure towards a direction. Returns true if the figure did not face that direction before this call.</summary>
    public bool UpdateRot(Vector3 targetDir, float maxDegrees)
    {
        var angle = Maths.Angle(GetForwardXZPlane(), targetDir);
        m_rotation = Rotation.Towards(m_rotation, Rotation.Look(targetDir), maxDegrees);
        return angle > (_moveTargetPoses is { Count: > 0 } ? TurnedOnTheWay : TurnedAtTheEnd);
    }

    public void RotTo(Vector3 dir) => m_rotation = Rotation.Look(dir);

    /// <summary>Turns the figure to a direction at once, like <see cref="RotTo"/>, but ignores a zero direction.</summary>
    public void SetForward(Vector3 dir)
    {
        if (dir.LengthSquared() >= 1e-6f) RotTo(dir);
    }

    public Vector3 GetForward() => m_rotation.Forward();
    public Vector3 GetBackward() => -m_rotation.Forward();
    public Vector3 GetForwardXZPlane() => Maths.Normalised(GetForward() with { Y = 0f });

    /// <summary>Returns in which direction the figure moves, relative to its body.</summary>
    public ECombatUnitDir GetMoveDirection()
    {
        var forward = GetForward();
        var angle = Maths.Angle(_velocityDir, forward);
        return angle <= 15f ? ECombatUnitDir.Forward : angle > 135f ? ECombatUnitDir.Backward : SideOf(_velocityDir, forward);
    }

    /// <summary>Returns in which direction the turret points, relative to the body.</summary>
    public ECombatUnitDir GetTurretToBodyAngleDegree()
    {
        if (!IsHaveTurret()) return ECombatUnitDir.Forward;
        var angle = Rotation.Angle(_turretWorldRot, m_rotation);
        return angle < 45f ? ECombatUnitDir.Forward : angle > 135f ? ECombatUnitDir.Backward : SideOf(_turretWorldRot.Forward(), GetForward());
    }

    public void InitSetTurretForward(Quaternion rotation) => _turretWorldRot = rotation;

    /// <param name="inPathIds">The map nodes of the path.</param>
    /// <param name="inIsStart">True for a new path, false for one that continues the current path.</param>
    public virtual void ChangeStateToMove(List<uint>? inPathIds, bool inIsStart, Vector3 inStartDir)
    {
        if (inIsStart) ClearMoveTargetPos();
        AddPathRange(inPathIds);
        if (_moveTargetPoses is [.., var last]) _finalFindPath = last;
    }

    /// <summary>
    /// Adds map nodes to the path. If the first node is already part of the path, the new nodes overwrite the points from there on.
    /// Otherwise they overwrite the path from its beginning.
    /// </summary>
    public void AddPathRange(List<uint>? pathAreaIds)
    {
        if (pathAreaIds is not { Count: > 0 } || _moveTargetPoses is null) return;
        var from = Math.Max(0, _moveTargetAreaId.IndexOf(pathAreaIds[0]));
        var known = _moveTargetAreaId.Count;
        for (var i = 0; i < pathAreaIds.Count; i++)
        {
            var (place, areaId) = (AreaUtil.CalcAreaPos(pathAreaIds[i]), pathAreaIds[i]);
            if (from + i < known) (_moveTargetPoses[from + i], _moveTargetAreaId[from + i]) = (place, areaId);
            else AddMoveTargetPos(place, areaId);
        }
    }

    public void AddMoveTargetPos(Vector3 pos, uint areaId)
    {
        _moveTargetPoses?.Add(pos);
        _moveTargetAreaId?.Add(areaId);
    }

    public void RemoveMoveTargetPos(int index)
    {
        if (_moveTargetPoses is null || (uint)index >= (uint)Math.Min(_moveTargetPoses.Count, _moveTargetAreaId.Count)) return;
        _moveTargetPoses.RemoveAt(index);
        _moveTargetAreaId.RemoveAt(index);
    }

    public void ClearMoveTargetPos()
    {
        _moveTargetPoses?.Clear();
        _moveTargetAreaId?.Clear();
    }

    public uint GetNextMoveAreaId() => _moveTargetAreaId is [var next, ..] ? next : ConstantDefine.kInvalidAreaId;

    public Vector3 GetFinalPos(bool withOffset) =>
        (_finalFindPath == Vector3.Zero ? GetTroopPos() : _finalFindPath) + (withOffset ? _offsetInTroop : Vector3.Zero);

    public virtual void ClearFinalPos() => _finalFindPath = default;
    public Vector3 GetMoveTargetPos(bool withOffset) =>
        _moveTargetPoses is [var next, ..] ? next + (withOffset ? _offsetInTroop : Vector3.Zero) : GetFinalPos(withOffset: true);

    /// <summary>
    /// Returns the direction of the current section of the path. The direction is calculated only if the argument is zero, and then kept
    /// there.
    /// </summary>
    public Vector3 GetMoveDir(ref Vector3 defaultDir)
    {
        if (defaultDir == Vector3.Zero) defaultDir = (GetMoveTargetPos(withOffset: true) - m_position).Normalised();
        if (defaultDir == Vector3.Zero) defaultDir = GetNextMoveDir();
        return defaultDir;
    }

    /// <summary>Returns the direction of the next section of the path, or zero if there is none.</summary>
    public Vector3 GetNextMoveDir() => _moveTargetPoses is not [var first, var second, ..] ? default
        : (second - (Vector3.Distance(second, m_position) > ConstantDefine.kBaseDistDoublePerCell ? m_position : first)).Normalised();

    public bool IsReachMoveTarget() => MathUtils.LengthSquareXZ(GetMoveTargetPos(withOffset: true), m_position) < ConstantDefine.kCombatReachPosDist;
    public bool IsApproachPos(Vector3 pos) => Vector2.Distance(pos.XZ(), position2D) < ConstantDefine.kCombatReachPosDist;

    /// <summary>Returns true if the target lies behind the origin for somebody who looks in the given direction.</summary>
    public bool IsOverPos(Vector3 origin, Vector3 target, Vector3 dir) => Vector3.Dot(target - origin, dir) <= 0f;

    public bool IsInTroopRadius(float ratio) =>
        _troop is { } troop && Vector2.Distance(GetFinalPos(withOffset: true).XZ(), position2D) < troop.GetTroopRadius(isForced: false) * ratio;

    /// <summary>Moves the figure together with its signs, sounds and smoke.</summary>
    public virtual void SetPosition(Vector3 pos)
    {
        PlaceSigns(pos);
        if (_indexAudioTurretRot >= 0) BattleStage.Sounds?.SetAudioPostion(_combatUnitMeshData.strAudoTurretRot, _indexAudioTurretRot, pos);
        hardInjuredFxMgr?.UpdatePos(forceDraw: false);
    }

    /// <summary>Sets the position of a figure that has just been created.</summary>
    public virtual void SetBornPosition(Vector3 pos)
    {
        PlaceSigns(pos);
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
        if (m_TeleportFxId.Length == 0 || !isEnableDraw || _troop is not { isForceHide: false } || CamLayerUtil.CurLayer > CamLayerUtil.Layer1 || !MapUnitUtil.IsSelfOwned(ownerId)) return;
        ResourcesUtil.SpawnFromResId(m_TeleportFxId, null, pos, Quaternion.Identity, m_scale);
    }

    static ECombatUnitDir SideOf(Vector3 direction, Vector3 forward) => Vector3.Cross(direction, forward).Y > 0f ? ECombatUnitDir.Left : ECombatUnitDir.Right;

    /// <summary>
    /// Returns whether the force is strong enough to move the figure. The strength that is needed grows while the figure turns back again
    /// and again, so that a figure that is pushed to and fro comes to rest.
    /// </summary>
    bool Overcomes(float force, Vector3 way, float dt)
    {
        var now = Clock.RealTime;
        if (now - thresholdValueTimeStamp > ConstantDefine.kPhysicalBaseThresholdResetTime) thresholdValue = 0f;
        if (force < thresholdValue) return false;
        if (Vector3.Dot(way, lastMoveDir) >= 0f) thresholdValue = 0f;
        else
        {
            thresholdValueTimeStamp = now;
            thresholdValue += ConstantDefine.kPhysicalBaseThresholdForce * dt;
        }
        lastMoveDir = way;
        return true;
    }

    /// <summary>
    /// Returns the speed factor that keeps the figure close to its troop: above 1 if it is far behind, below 1 if it is far ahead.
    /// </summary>
    static float Catch(Vector3 gap, Vector3 way, Vector3 facing)
    {
        var tooFar = gap.Length() - ConstantDefine.kUnitMoveChaseMaxDistance;
        if (tooFar <= 0f || Vector3.Dot(facing, way) <= FacingTheWay) return 1f;
        var side = Vector3.Dot(gap, way) > 0f ? 1f : -1f;
        return Math.Clamp(side * tooFar * ConstantDefine.kUnitMoveChaseFactor + 1f, SlowestChase, ConstantDefine.kUnitMoveChaseMaxPercent);
    }

    /// <summary>
    /// Removes the path points that lie before a place to which the figure is moved at once. Otherwise the figure would turn back to these
    /// points.
    /// </summary>
    void LeaveOutWayTo(Vector3 place)
    {
        // Where the path crosses itself, two sections are equally close. This margin makes the figure continue on the earlier one.
        const float Margin = 0.1f;
        var (last, next, least) = (position2D, 0, float.MaxValue);
        for (var i = 0; i < _moveTargetPoses.Count; i++)
        {
            var distance = MathUtils.PointToSegment(place.XZ(), last, _moveTargetPoses[i].XZ());
            if (distance < least - Margin) (next, least) = (i, distance);
            last = _moveTargetPoses[i].XZ();
        }
        for (; next > 0; next--) RemoveMoveTargetPos(0);
    }

    void PlaceSigns(Vector3 pos)
    {
        m_position = pos;
        m_UI?.UpdatePos();
        unitSelectedHalo?.UpdatePos();
    }
}
