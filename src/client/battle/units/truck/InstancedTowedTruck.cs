using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>The truck of a towed gun. It drives for both, so that the gun comes to its place.</summary>
public sealed class InstancedTowedTruck : InstancedCombatUnit
{
    const int Hitch = (int)ECombatUnitDummyPointSlot.TowedArtilleryTowPoint, HeldPoint = (int)ECombatUnitDummyPointSlot.TowedArtilleryFollowPoint;

    /// <summary>Degrees between truck and target, seen from the gun, from which on it swings with full force.</summary>
    const float FullSwing = 5f;

    /// <summary>Lent from set-up to release.</summary>
    internal TowedTruckFSM m_TowedTruckFSM = null!;

    /// <summary>The gun behind it.</summary>
    [NotExposed] public InstancedCombatUnit? m_followUnit;

    public void SetFollowUnit(InstancedCombatUnit unit) => m_followUnit = unit;

    /// <summary>Both can drive.</summary>
    internal bool IsGunFolded => m_followUnit?.animationSys.CheckVehicleStateSOF(EStretchOrFold.E_Close) == true;

    /// <summary>The middle of the gun.</summary>
    internal Vector3 m_followUnitCenterPos => m_followUnit!.GetDummyPointPos((int)ECombatUnitDummyPointSlot.TowedObjectCenter);

    public override void OnInit()
    {
        SetUIEnable(false);
        (m_runSmokeFxObj, m_runSmokeFade, startSmoke) = (null, null, default);
        m_TowedTruckFSM = FSMManager.instance.combatTowedTruckFSMPools.Get();
        m_TowedTruckFSM.SetAgent(this);
        m_TowedTruckFSM.InitState(TowedTruckFSM.E_State.Idle);
    }

    public override void OnDestroy()
    {
        HandOverRunSmoke();
        base.OnDestroy();
        FSMManager.instance.combatTowedTruckFSMPools.Release(m_TowedTruckFSM);
        (m_TowedTruckFSM, m_followUnit) = (null!, null);
    }

    /// <param name="isDraw">Not asked: it has a place of its own in view.</param>
    public override bool Update(float dt, bool isDraw)
    {
        var layer = CamLayerUtil.CurLayer;
        var isNear = layer < CamLayerUtil.Layer3 || layer == CamLayerUtil.Layer3 && m_followUnit is { isTroopLeader: true };
        return base.Update(dt, isNear && _troop is not { isForceHide: true } && BattleStage.IsInView(new(m_position, new(MeshDataProxy.IdleSize / 2f))));
    }

    public override void SpecialUpdate(float dt)
    {
        m_TowedTruckFSM.Update(dt);
        UpdateBattleEnterTime(dt);
    }

    /// <summary>It is as large as its gun, which must hang on the same hitch then.</summary>
    public override bool UpdateScale(bool isTroopLeader)
    {
        var isChanged = base.UpdateScale(m_followUnit is { isTroopLeader: true });
        if (isChanged) PlaceGun();
        return isChanged;
    }

    /// <summary>The light that runs over the gun runs over it, too.</summary>
    public override void UpdateUnitScan(float dt)
    {
        if (m_followUnit is not { } gun) return;
        (m_unitScanLvUpTime, m_unitScanIsRecover) = (gun.m_unitScanLvUpTime, gun.m_unitScanIsRecover);
        base.UpdateUnitScan(0f);
    }

    public override void ChangeStateToMove(List<uint>? inPathIds, bool inIsStart, Vector3 inStartDir)
    {
        base.ChangeStateToMove(inPathIds, inIsStart, inStartDir);
        m_TowedTruckFSM.ChangeState(TowedTruckFSM.E_State.Move, new() { vec3Val1 = inStartDir, boolVal1 = inIsStart });
    }

    public override void ChangeStateToIdle() => m_TowedTruckFSM.ChangeState(TowedTruckFSM.E_State.Idle);
    public override void ChangeStateToBinding() => m_TowedTruckFSM.ChangeState(TowedTruckFSM.E_State.Binding);

    public override void ChangeStateToPerform(Vector3 inTargetPos, Vector3? inTargetRot)
    {
        if (m_TowedTruckFSM.State == TowedTruckFSM.E_State.Perform && Vector2.Distance(vec3PerformTargetPos.XZ(), inTargetPos.XZ()) <= ConstantDefine.kCombatReachPosDist) return;
        vec3PerformTargetPos = inTargetPos;
        m_TowedTruckFSM.ChangeState(TowedTruckFSM.E_State.Perform, new() { vec3Val1 = inTargetPos, boolVal1 = inTargetRot is not null, vec3Val2 = inTargetRot ?? default });
    }

    /// <summary>Where the truck stands with its hitch at the gun.</summary>
    internal Vector3 PlaceBefore(InstancedCombatUnit gun) =>
        gun.position + Vector3.Transform(gun.GetDummyPointRelativePos(HeldPoint), gun.rotation) - Vector3.Transform(GetDummyPointRelativePos(Hitch), m_rotation);

    /// <summary>Drags the gun along: it turns to the hitch and hangs there.</summary>
    internal void UpdateFollowUnitTrans()
    {
        if (m_followUnit is not { } gun) return;
        gun.rotation = Rotation.Look(HitchPlace - gun.position) * gun.GetAttachedDir();
        PlaceGun();
    }

    /// <summary>One step; the gun follows.</summary>
    internal float Tow(Vector3 force, EMoveStyle style, float dt, bool isBattle)
    {
        var speed = Move(force, style, dt, isBattle);
        if (speed > ConstantDefine.kMinMoveSpeed) UpdateFollowUnitTrans();
        return speed;
    }

    /// <summary>Swings the truck about its gun, until the target lies before both.</summary>
    internal Vector3 GetTurnForce(Vector3 target, float t)
    {
        var gun = m_followUnit!.position;
        Vector3 toTruck = m_position - gun, toTarget = target - gun;
        var axis = Vector3.Cross(toTruck, toTarget).Y > 0f ? -Vector3.UnitY : Vector3.UnitY;
        var swing = Vector3.Cross(toTruck, axis).Normalised() * (ConstantDefine.kPhysicalBaseResetAttractionForce + ConstantDefine.kPhysicalBaseResetAttractionRate * t);
        return swing * Maths.Clamp01(Maths.Angle(toTruck, toTarget) / FullSwing);
    }

    /// <summary>Before both can drive, the gun must fold; true once it has.</summary>
    internal bool FoldGun()
    {
        if (IsGunFolded) return true;
        m_followUnit?.animationSys.SetVehicleStateSOF(EStretchOrFold.E_Folding);
        return false;
    }

    Vector3 HitchPlace => m_position + Vector3.Transform(GetDummyPointRelativePos(Hitch), m_rotation);

    void PlaceGun()
    {
        if (m_followUnit is { } gun) gun.SetPosition((HitchPlace - Vector3.Transform(gun.GetDummyPointRelativePos(HeldPoint), gun.rotation)) with { Y = 0f });
    }
}
