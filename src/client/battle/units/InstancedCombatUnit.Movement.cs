using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Steering, the path, and the place in the troop.</summary>
public partial class InstancedCombatUnit
{
    public Vector3 m_position;

    /// <summary>The way that is left. Scripts assign a new list.</summary>
    public List<Vector3> _moveTargetPoses = null!;

    /// <summary>Where the way ends; zero for the troop's place.</summary>
    public Vector3 _finalFindPath;

    /// <summary>This near to its place, it stands there.</summary>
    public float fNearbyDist = 1f;

    /// <summary>Where it was last sent by <see cref="ChangeStateToPerform"/>.</summary>
    public Vector3 vec3PerformTargetPos;
    public Quaternion _turretWorldRot = Quaternion.Identity;

    /// <summary>What pulls and pushes it.</summary>
    public InstancedForceManager instForceManager = null!;

    internal Quaternion m_rotation = Quaternion.Identity;
    internal Vector3 _velocityDir = Vector3.One, _offsetInTroop, lastMoveDir;

    /// <summary>The nodes of the points in <see cref="_moveTargetPoses"/>.</summary>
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

    /// <summary>Where the last step went.</summary>
    public Vector3 VelocityDir => _velocityDir;

    public float CurMoveSpeed => ConstantDefine.kStopSpeed;
    public float MaxSpeed => 0f;

    /// <summary>One step; the speed that it had.</summary>
    public float Move(Vector3 force, EMoveStyle style, float dt, bool isBattle) => 0f;

    public void StopMove() { }
    public float CalMoveSpeed(float force) => 0f;

    /// <summary>What it keeps up with.</summary>
    public Vector3 GetChasePos() => m_position;

    /// <summary>A new way begins: earlier turns back are forgotten.</summary>
    public void CleanThresholdValue() => thresholdValue = 0f;

    /// <summary>Turns towards a direction; true while it was not yet there before this step.</summary>
    public bool UpdateRot(Vector3 targetDir, float maxDegrees) => false;

    public void RotTo(Vector3 dir) { }

    /// <summary>The same, but nothing happens for a zero direction.</summary>
    public void SetForward(Vector3 dir) { }

    public Vector3 GetForward() => m_rotation.Forward();
    public Vector3 GetBackward() => -m_rotation.Forward();
    public Vector3 GetForwardXZPlane() => Maths.Normalised(GetForward() with { Y = 0f });

    /// <summary>Where it moves to, seen from its body.</summary>
    public ECombatUnitDir GetMoveDirection() => ECombatUnitDir.None;

    /// <summary>Where the turret looks, seen from the body.</summary>
    public ECombatUnitDir GetTurretToBodyAngleDegree() => ECombatUnitDir.Forward;

    public void InitSetTurretForward(Quaternion rotation) => _turretWorldRot = rotation;

    /// <param name="inPathIds">Nodes on the way.</param>
    /// <param name="inIsStart">The way begins anew.</param>
    public virtual void ChangeStateToMove(List<uint>? inPathIds, bool inIsStart, Vector3 inStartDir) { }

    public void AddPathRange(List<uint>? pathAreaIds) { }
    public void AddMoveTargetPos(Vector3 pos, uint areaId) { }
    public void RemoveMoveTargetPos(int index) { }
    public void ClearMoveTargetPos() { }
    public uint GetNextMoveAreaId() => ConstantDefine.kInvalidAreaId;
    public Vector3 GetFinalPos(bool withOffset) => default;
    public virtual void ClearFinalPos() => _finalFindPath = default;
    public Vector3 GetMoveTargetPos(bool withOffset) => default;

    /// <summary>The direction of this part of the way, which is kept in the argument.</summary>
    public Vector3 GetMoveDir(ref Vector3 defaultDir) => defaultDir;

    /// <summary>The direction of the next part.</summary>
    public Vector3 GetNextMoveDir() => default;

    public bool IsReachMoveTarget() => false;
    public bool IsApproachPos(Vector3 pos) => false;

    /// <summary>Whether the target lies behind, seen along a direction.</summary>
    public bool IsOverPos(Vector3 origin, Vector3 target, Vector3 dir) => Vector3.Dot(target - origin, dir) <= 0f;

    public bool IsInTroopRadius(float ratio) => false;

    /// <summary>Moves the figure with all that goes with it.</summary>
    public virtual void SetPosition(Vector3 pos) { }

    /// <summary>Places a figure that appears.</summary>
    public virtual void SetBornPosition(Vector3 pos) { }
    public virtual void SetBornRotation(Quaternion rot) => m_rotation = rot;
    public virtual Vector3 GetBornPosition() => m_position;
    public virtual Quaternion GetBornRotation() => m_rotation;

    public virtual void SetOffsetPosInTroop(Vector3 offset) => _offsetInTroop = offset with { Y = 0f };
    public Vector3 GetOffsetPosInTroop() => _offsetInTroop;

    /// <summary>The place of its troop; zero without one.</summary>
    public virtual Vector3 GetTroopPos() => default;
    public virtual Vector3 GetBasePos() => default;

    /// <summary>Where its rings lie.</summary>
    public virtual Vector3 GetHaloPos() => m_position;
    public void ShowTeleportFx(Vector3 pos) { }
}
