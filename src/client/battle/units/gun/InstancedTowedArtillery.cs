using static Trelm.Battle.TowedArtilleryFSM;

namespace Trelm.Battle;

/// <summary>A gun that a truck tows. It owns the truck, which belongs to no troop.</summary>
public sealed partial class InstancedTowedArtillery : InstancedFighter
{
    const int TruckHp = 100;

    /// <summary>Lent from set-up to release.</summary>
    internal TowedArtilleryFSM m_TowedArtilleryFSM = null!;

    /// <summary>From set-up to release.</summary>
    [NotExposed] public InstancedTowedTruck? m_towTruck;

    /// <summary>Its place in the emplacement, from that of the troop; zero while it has none.</summary>
    internal Vector3 embattlePos;
    internal bool isEmbattleComplete;

    protected override IFSM Machine => m_TowedArtilleryFSM;
    protected override int DeadState => (int)E_State.Dead;
    protected override int PerformState => (int)E_State.Perform;

    /// <summary>Unfolded, or about to be.</summary>
    protected override bool IsFighting => m_TowedArtilleryFSM.State is >= E_State.Stretch and <= E_State.AttackMove;

    public override void OnInit()
    {
        (embattlePos, isEmbattleComplete, m_runSmokeFxObj, m_runSmokeFade, startSmoke) = (default, false, null, null, default);
        CreateTowTruck();
        m_TowedArtilleryFSM = FSMManager.instance.combatTowedArtilleryFSMPools.Get();
        m_TowedArtilleryFSM.SetAgent(this);
        m_TowedArtilleryFSM.InitState(E_State.Idle);
        animationSys.SetVehicleStateSOF(EStretchOrFold.E_Close);
    }

    public override void OnDestroy()
    {
        HandOverRunSmoke();
        base.OnDestroy();
        FSMManager.instance.combatTowedArtilleryFSMPools.Release(m_TowedArtilleryFSM);
        m_TowedArtilleryFSM = null!;
        m_towTruck?.OnDestroy();
        MapUnitUtil.RecycleInstancedCombatUnit(m_towTruck);
        m_towTruck = null;
    }

    public override void SpecialUpdate(float dt)
    {
        base.SpecialUpdate(dt);
        if (m_character is not null && IsAlive) UpdateTowTruck(dt);
    }

    public override void SetEnableDraw(bool enable)
    {
        base.SetEnableDraw(enable);
        m_towTruck?.SetEnableDraw(enable);
    }

    public override void SetGuild(uint guild)
    {
        base.SetGuild(guild);
        m_towTruck?.SetGuild(guild);
    }

    public override void SetGarrison(bool isIn)
    {
        base.SetGarrison(isIn);
        m_towTruck?.SetGarrison(isIn);
        foreach (var member in attachedInstancedCombatUnit ?? []) member.SetGarrison(isIn);
    }

    public override void SetOffsetPosInTroop(Vector3 offset)
    {
        base.SetOffsetPosInTroop(offset);
        m_towTruck?.SetOffsetPosInTroop(offset);
    }

    public override void ClearFinalPos()
    {
        base.ClearFinalPos();
        m_towTruck?.ClearFinalPos();
    }

    public override Vector3 GetHaloPos() => GetDummyPointPos((int)ECombatUnitDummyPointSlot.TowedObjectCenter);
    public override Vector3 GetBornPosition() => m_towTruck?.position ?? m_position;
    public override Quaternion GetBornRotation() => m_towTruck?.rotation ?? m_rotation;

    /// <summary>Places the middle of the gun, and the truck before it.</summary>
    public override void SetBornPosition(Vector3 pos)
    {
        base.SetBornPosition(pos - Vector3.Transform(GetDummyPointRelativePos((int)ECombatUnitDummyPointSlot.TowedObjectCenter), m_rotation));
        Hitch();
    }

    /// <summary>The truck looks there, and the gun as it hangs behind it.</summary>
    public override void SetBornRotation(Quaternion rot)
    {
        base.SetBornRotation(rot * GetAttachedDir());
        m_towTruck?.rotation = rot;
        Hitch();
    }

    public override void ChangeStateToMove(List<uint>? inPathIds, bool inIsStart, Vector3 inStartDir)
    {
        base.ChangeStateToMove(inPathIds, inIsStart, inStartDir);
        m_towTruck?.ChangeStateToMove(inPathIds, inIsStart, inStartDir);
    }

    public override void ChangeStateToAttack()
    {
        if (IsFighting) return;
        LoadWeapons();
        m_TowedArtilleryFSM.ChangeState(E_State.Stretch, new() { floatVal1 = CurBattleEnterTime, floatVal2 = TotalBattleEnterTime });
        m_towTruck?.ChangeStateToBinding();
    }

    public override void ChangeStateToIdle()
    {
        base.ChangeStateToIdle();
        m_towTruck?.ChangeStateToIdle();
    }

    /// <summary>Asked in every frame; a gun that is unfolded has done it.</summary>
    [NotExposed]
    public override void ChangeStateToEntrenchment(FSMChangeStateParam param)
    {
        if (IsFighting) return;
        m_TowedArtilleryFSM.ChangeState(E_State.Stretch, param);
        // one that still drives would fold the gun again
        m_towTruck?.ChangeStateToBinding();
    }

    public override void ChangeStateToPerform(Vector3 inTargetPos, Vector3? inTargetRot)
    {
        if (m_TowedArtilleryFSM.State != E_State.Perform) m_TowedArtilleryFSM.ChangeState(E_State.Perform);
        m_towTruck?.ChangeStateToPerform(inTargetPos, inTargetRot);
    }

    public override void ChangeStateToDead(EKillType killType)
    {
        if (m_towTruck is { } truck)
        {
            // nobody steps or draws it any more
            truck.instForceManager.SetColliderEnable(false);
            truck.StopMove();
            truck.HandOverRunSmoke();
            truck.unitSelectedHalo.Destroy();
        }
        base.ChangeStateToDead(killType);
    }

    protected override void LoadWeapons() => MainWeapon.InitMaxClipCapacity();

    void CreateTowTruck()
    {
        var truck = m_towTruck = EntityAdminUtil.Cache.Get<InstancedTowedTruck>();
        truck.SetFollowUnit(this);
        (truck.ownerId, truck.uniqueId, truck.areaId) = (ownerId, uniqueId, areaId);
        truck.Init(_troop, 0, MeshDataProxy.AttachedTruckArmyId, _guildId, 1, TruckHp, TruckHp, isAttachedUnit: true);
        // its sounds carry the gun's id
        truck._attachedParent = this;
        truck.rotation = GetAttachedDir();
        truck.instForceManager.AddWhite(instForceManager.GetWhiteInstanceID());
        instForceManager.AddWhite(truck.instForceManager.GetWhiteInstanceID());
    }

    void Hitch()
    {
        DrawSelf();
        if (m_towTruck is not { } truck) return;
        truck.SetBornPosition(truck.PlaceBefore(this) with { Y = 0f });
        truck.DrawSelf();
    }

    /// <summary>The truck is there while the gun is folded, and the crew while it isn't.</summary>
    void UpdateTowTruck(float dt)
    {
        if (m_towTruck is not { } truck) return;
        var isCar = uType == ECombatUnitType.BaseBuildingCar;
        instForceManager.SetColliderEnable(isCar || m_TowedArtilleryFSM.State is not (E_State.Idle or E_State.IdleReset or E_State.Move or E_State.Perform));
        truck.DrawSelf();
        truck.Update(dt, isDraw);
        var isFolded = animationSys.CheckVehicleStateSOF(EStretchOrFold.E_Close) || animationSys.CheckVehicleStateSOF(EStretchOrFold.E_Folding);
        if (!isCar) truck.SetEnableDraw(isFolded);
        truck.unitSelectedHalo.SetEnable(isFolded);
        truck.instForceManager.SetColliderEnable(isFolded);
        TrySetAttachedEnableDraw(!isFolded);
    }
}
