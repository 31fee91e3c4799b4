using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>
/// The truck that tows a gun. It drives in such a way that the gun, not the truck, stops at the gun's place in the troop.
/// </summary>
public sealed class InstancedTowedTruck : InstancedCombatUnit
{
    /// <summary>The named point of the truck to which the gun is attached.</summary>
    const int Hitch = (int)ECombatUnitDummyPointSlot.TowedArtilleryTowPoint;

    /// <summary>The named point of the gun that is attached to the hitch.</summary>
    const int GunHitchPoint = (int)ECombatUnitDummyPointSlot.TowedArtilleryFollowPoint;

    /// <summary>
    /// The force that moves the truck around its gun is reduced when less than this many degrees are left, so that the truck does not move
    /// too far.
    /// </summary>
    const float FullTurnAngle = 5f;

    /// <summary>The state machine, taken from a pool in <see cref="OnInit"/> and returned in <see cref="OnDestroy"/>.</summary>
    internal TowedTruckFSM m_TowedTruckFSM = null!;

    /// <summary>The gun that this truck tows.</summary>
    [NotExposed] public InstancedCombatUnit? m_followUnit;

    public void SetFollowUnit(InstancedCombatUnit unit) => m_followUnit = unit;

    /// <summary>True if the gun is folded. The truck can tow it only then.</summary>
    internal bool IsGunFolded => m_followUnit?.animationSys.CheckVehicleStateSOF(EStretchOrFold.E_Close) == true;

    /// <summary>The centre of the gun, in world space.</summary>
    internal Vector3 m_followUnitCenterPos => m_followUnit!.GetDummyPointPos((int)ECombatUnitDummyPointSlot.TowedObjectCenter);

    /// <summary>Starts the state machine. The truck has no signs of its own, because its gun has them.</summary>
    public override void OnInit()
    {
        SetUIEnable(false);
        m_runSmokeFxObj = null;
        m_runSmokeFade = null;
        startSmoke = default;
        m_TowedTruckFSM = FSMManager.instance.combatTowedTruckFSMPools.Get();
        m_TowedTruckFSM.SetAgent(this);
        m_TowedTruckFSM.InitState(TowedTruckFSM.E_State.Idle);
    }

    public override void OnDestroy()
    {
        HandOverRunSmoke();
        base.OnDestroy();
        FSMManager.instance.combatTowedTruckFSMPools.Release(m_TowedTruckFSM);
        m_TowedTruckFSM = null!;
        m_followUnit = null;
    }

    /// <summary>Updates the truck like any other figure.</summary>
    /// <param name="isDraw">Ignored: the truck checks by itself whether it is in view, because it stands apart from the gun.</param>
    public override bool Update(float dt, bool isDraw)
    {
        var layer = CamLayerUtil.CurLayer;
        // At a medium zoom level, only the leader of a troop is drawn. If the leader is the gun of this truck, the truck is drawn as well.
        var isGunLeader = m_followUnit is { isTroopLeader: true };
        var isShownAtThisZoom = isGunLeader ? layer <= CamLayerUtil.Layer3 : layer < CamLayerUtil.Layer3;
        var isVisible = isShownAtThisZoom && _troop is not { isForceHide: true } && IsInView();
        return base.Update(dt, isVisible);
    }

    public override void SpecialUpdate(float dt)
    {
        m_TowedTruckFSM.Update(dt);
        UpdateBattleEnterTime(dt);
    }

    /// <summary>
    /// Scales the truck like its gun. Returns true if the size has changed. In this case, the gun is attached to the hitch again.
    /// </summary>
    public override bool UpdateScale(bool isTroopLeader)
    {
        var isChanged = base.UpdateScale(m_followUnit is { isTroopLeader: true });
        if (isChanged) PlaceGun();
        return isChanged;
    }

    /// <summary>Shows the same light of a level-up or recovery as on the gun.</summary>
    public override void UpdateUnitScan(float dt)
    {
        if (m_followUnit is not { } gun) return;
        m_unitScanLvUpTime = gun.m_unitScanLvUpTime;
        m_unitScanIsRecover = gun.m_unitScanIsRecover;
        // The gun has already counted down the remaining time of the level-up light, so pass no time here.
        base.UpdateUnitScan(dt: 0f);
    }

    public override void ChangeStateToMove(List<uint>? inPathIds, bool inIsStart, Vector3 inStartDir)
    {
        base.ChangeStateToMove(inPathIds, inIsStart, inStartDir);
        // TowedTruckStateMove reads these parameters.
        m_TowedTruckFSM.ChangeState(TowedTruckFSM.E_State.Move, new() { vec3Val1 = inStartDir, boolVal1 = inIsStart });
    }

    public override void ChangeStateToIdle() => m_TowedTruckFSM.ChangeState(TowedTruckFSM.E_State.Idle);
    public override void ChangeStateToBinding() => m_TowedTruckFSM.ChangeState(TowedTruckFSM.E_State.Binding);

    /// <summary>Sends the truck to a position. A truck that is already on its way there continues.</summary>
    public override void ChangeStateToPerform(Vector3 inTargetPos, Vector3? inTargetRot)
    {
        if (m_TowedTruckFSM.State == TowedTruckFSM.E_State.Perform && IsPerformTarget(inTargetPos)) return;
        vec3PerformTargetPos = inTargetPos;
        // TowedTruckStatePerform reads these parameters.
        m_TowedTruckFSM.ChangeState(TowedTruckFSM.E_State.Perform, new()
        {
            vec3Val1 = inTargetPos,
            boolVal1 = inTargetRot is not null,
            vec3Val2 = inTargetRot ?? default,
        });
    }

    /// <summary>Returns the position where the truck has to stand so that its hitch touches the gun.</summary>
    internal Vector3 GetTowingPosition(InstancedCombatUnit gun)
    {
        var gunHitchPosition = gun.position + Vector3.Transform(gun.GetDummyPointRelativePos(GunHitchPoint), gun.rotation);
        return gunHitchPosition - Vector3.Transform(GetDummyPointRelativePos(Hitch), m_rotation);
    }

    /// <summary>Pulls the gun along: turns it towards the hitch and attaches it there.</summary>
    internal void UpdateFollowUnitTrans()
    {
        if (m_followUnit is not { } gun) return;
        gun.rotation = Rotation.Look(HitchPosition - gun.position) * gun.GetAttachedDir();
        PlaceGun();
    }

    /// <summary>Moves the truck for one frame, pulls the gun along, and returns the speed.</summary>
    internal float Tow(Vector3 force, EMoveStyle style, float dt, bool isBattle)
    {
        var speed = Move(force, style, dt, isBattle);
        if (speed > ConstantDefine.kMinMoveSpeed) UpdateFollowUnitTrans();
        return speed;
    }

    /// <summary>
    /// Returns a force that moves the truck around its gun until the gun, the truck and the target lie in one line, in this order.
    /// </summary>
    /// <param name="t">Seconds since the truck set out. The force grows with this time.</param>
    internal Vector3 GetTurnForce(Vector3 target, float t)
    {
        var gunPosition = m_followUnit!.position;
        var toTruck = m_position - gunPosition;
        var toTarget = target - gunPosition;
        // The force is at a right angle to the line from the gun to the truck. The axis makes it point to the side of the target.
        var axis = Vector3.Cross(toTruck, toTarget).Y > 0f ? -Vector3.UnitY : Vector3.UnitY;
        var direction = Vector3.Cross(toTruck, axis).Normalised();
        var fullForce = ConstantDefine.kPhysicalBaseResetAttractionForce + ConstantDefine.kPhysicalBaseResetAttractionRate * t;
        return direction * fullForce * Maths.Clamp01(Maths.Angle(toTruck, toTarget) / FullTurnAngle);
    }

    /// <summary>Starts to fold the gun, which has to be folded before the truck can tow it. Returns true once the gun is folded.</summary>
    internal bool FoldGun()
    {
        if (IsGunFolded) return true;
        m_followUnit?.animationSys.SetVehicleStateSOF(EStretchOrFold.E_Folding);
        return false;
    }

    /// <summary>The world position of the hitch.</summary>
    Vector3 HitchPosition => m_position + Vector3.Transform(GetDummyPointRelativePos(Hitch), m_rotation);

    /// <summary>Moves the gun so that it touches the hitch.</summary>
    void PlaceGun()
    {
        if (m_followUnit is not { } gun) return;
        var gunHitchOffset = Vector3.Transform(gun.GetDummyPointRelativePos(GunHitchPoint), gun.rotation);
        gun.SetPosition((HitchPosition - gunHitchOffset) with { Y = 0f });
    }

    /// <summary>Returns true if the truck itself is in view of the camera.</summary>
    bool IsInView() => BattleStage.IsInView(new(m_position, new(MeshDataProxy.IdleSize / 2f)));
}
