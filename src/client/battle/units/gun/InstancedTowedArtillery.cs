using static Trelm.Battle.TowedArtilleryFSM;

namespace Trelm.Battle;

/// <summary>
/// A gun that is towed by a truck. The gun creates, updates and releases the truck, which is not in the troop's list of figures.
/// </summary>
public sealed partial class InstancedTowedArtillery : InstancedFighter
{
    /// <summary>Hit points of the truck. The server does not send any for it.</summary>
    const int TruckHp = 100;

    /// <summary>The state machine, taken from a pool in <see cref="OnInit"/> and returned in <see cref="OnDestroy"/>.</summary>
    internal TowedArtilleryFSM m_TowedArtilleryFSM = null!;

    /// <summary>The truck that tows the gun. Null only while the gun is in its pool.</summary>
    [NotExposed] public InstancedTowedTruck? m_towTruck;

    /// <summary>The gun's place in the emplacement, relative to the position of the troop. Zero while the gun has no place.</summary>
    internal Vector3 embattlePos;

    /// <summary>True while the gun stands at its place in the emplacement.</summary>
    internal bool isEmbattleComplete;

    protected override IFSM Machine => m_TowedArtilleryFSM;
    protected override int DeadState => (int)E_State.Dead;
    protected override int PerformState => (int)E_State.Perform;

    /// <summary>True while the gun is unfolded or unfolding.</summary>
    protected override bool IsFighting => m_TowedArtilleryFSM.State is >= E_State.Stretch and <= E_State.AttackMove;

    /// <summary>Creates the truck and starts the state machine. The gun is folded at first.</summary>
    public override void OnInit()
    {
        embattlePos = default;
        isEmbattleComplete = false;
        m_runSmokeFxObj = null;
        m_runSmokeFade = null;
        startSmoke = default;
        CreateTowTruck();
        m_TowedArtilleryFSM = FSMManager.instance.combatTowedArtilleryFSMPools.Get();
        m_TowedArtilleryFSM.SetAgent(this);
        m_TowedArtilleryFSM.InitState(E_State.Idle);
        animationSys.SetVehicleStateSOF(EStretchOrFold.E_Close);
    }

    /// <summary>Releases the gun and its truck.</summary>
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

    /// <summary>Puts the centre of the gun at the position, and the truck in front of the gun.</summary>
    public override void SetBornPosition(Vector3 pos)
    {
        var centreOffset = GetDummyPointRelativePos((int)ECombatUnitDummyPointSlot.TowedObjectCenter);
        base.SetBornPosition(pos - Vector3.Transform(centreOffset, m_rotation));
        PlaceTruck();
    }

    /// <summary>Sets the rotation of the truck, and turns the gun behind it in the same direction.</summary>
    public override void SetBornRotation(Quaternion rot)
    {
        base.SetBornRotation(rot * GetAttachedDir());
        m_towTruck?.rotation = rot;
        PlaceTruck();
    }

    public override void ChangeStateToMove(List<uint>? inPathIds, bool inIsStart, Vector3 inStartDir)
    {
        base.ChangeStateToMove(inPathIds, inIsStart, inStartDir);
        m_towTruck?.ChangeStateToMove(inPathIds, inIsStart, inStartDir);
    }

    /// <summary>Makes the gun unfold to fight, while its truck waits.</summary>
    public override void ChangeStateToAttack()
    {
        if (IsFighting) return;
        LoadWeapons();
        // In the state Stretch, the gun unfolds and digs in. floatVal1 is the time that is left until it may fire, and floatVal2 the whole
        // time, both in seconds.
        m_TowedArtilleryFSM.ChangeState(E_State.Stretch, new() { floatVal1 = CurBattleEnterTime, floatVal2 = TotalBattleEnterTime });
        m_towTruck?.ChangeStateToBinding();
    }

    public override void ChangeStateToIdle()
    {
        base.ChangeStateToIdle();
        m_towTruck?.ChangeStateToIdle();
    }

    /// <summary>Makes the gun unfold and dig in. This is called in each frame, so a gun that is already unfolded ignores it.</summary>
    [NotExposed]
    public override void ChangeStateToEntrenchment(FSMChangeStateParam param)
    {
        if (IsFighting) return;
        m_TowedArtilleryFSM.ChangeState(E_State.Stretch, param);
        // Stop the truck, because a truck that still drives would fold the gun again.
        m_towTruck?.ChangeStateToBinding();
    }

    /// <summary>Sends the truck to a position, so that it tows the gun there.</summary>
    public override void ChangeStateToPerform(Vector3 inTargetPos, Vector3? inTargetRot)
    {
        if (m_TowedArtilleryFSM.State != E_State.Perform) m_TowedArtilleryFSM.ChangeState(E_State.Perform);
        m_towTruck?.ChangeStateToPerform(inTargetPos, inTargetRot);
    }

    /// <summary>Destroys the gun. Its truck disappears.</summary>
    public override void ChangeStateToDead(EKillType killType)
    {
        if (m_towTruck is { } truck)
        {
            // The truck of a dead gun is not updated or drawn any more, so end its collider, sounds, smoke and rings here.
            truck.instForceManager.SetColliderEnable(false);
            truck.StopMove();
            truck.HandOverRunSmoke();
            truck.unitSelectedHalo.Destroy();
        }
        base.ChangeStateToDead(killType);
    }

    protected override void LoadWeapons() => MainWeapon.InitMaxClipCapacity();

    /// <summary>Creates the truck that tows the gun.</summary>
    void CreateTowTruck()
    {
        var truck = EntityAdminUtil.Cache.Get<InstancedTowedTruck>();
        m_towTruck = truck;
        truck.SetFollowUnit(this);
        truck.ownerId = ownerId;
        truck.uniqueId = uniqueId;
        truck.areaId = areaId;
        truck.Init(
            _troop, unitId: 0, MeshDataProxy.AttachedTruckArmyId, _guildId, soldierLevel: 1, serverHp: TruckHp, maxHp: TruckHp,
            isAttachedUnit: true);
        // The troop tells sounds apart by the ids of the figures, but all trucks have the id 0. So SoundId uses the id of this parent.
        truck._attachedParent = this;
        // The gun is not turned yet, so the truck only gets the rotation between the gun and the truck.
        truck.rotation = GetAttachedDir();
        // The gun and its truck stand so close together that they would push each other away, so let them ignore each other.
        truck.instForceManager.AddWhite(instForceManager.GetWhiteInstanceID());
        instForceManager.AddWhite(truck.instForceManager.GetWhiteInstanceID());
    }

    /// <summary>Puts the truck in front of the gun.</summary>
    void PlaceTruck()
    {
        DrawSelf();
        if (m_towTruck is not { } truck) return;
        truck.SetBornPosition(truck.GetTowingPosition(this) with { Y = 0f });
        truck.DrawSelf();
    }

    /// <summary>
    /// Updates the truck. The truck is visible while the gun is folded, and the crew while the gun is unfolded. Only the truck of a
    /// <see cref="ECombatUnitType.BaseBuildingCar"/> is always visible.
    /// </summary>
    void UpdateTowTruck(float dt)
    {
        if (m_towTruck is not { } truck) return;
        // In these states, the gun leaves all movement to its truck, so its own collider is off. Only a BaseBuildingCar keeps its collider.
        var isMovedByTruck = m_TowedArtilleryFSM.State is E_State.Idle or E_State.IdleReset or E_State.Move or E_State.Perform;
        var isBaseCar = uType == ECombatUnitType.BaseBuildingCar;
        instForceManager.SetColliderEnable(isBaseCar || !isMovedByTruck);
        truck.DrawSelf();
        truck.Update(dt, isDraw);
        // An idle gun can still be unfolded, so the animation decides whether the truck or the crew is visible.
        var isFolded = animationSys.CheckVehicleStateSOF(EStretchOrFold.E_Close);
        var isFolding = animationSys.CheckVehicleStateSOF(EStretchOrFold.E_Folding);
        var isTruckShown = isFolded || isFolding;
        if (!isBaseCar) truck.SetEnableDraw(isTruckShown);
        truck.unitSelectedHalo.SetEnable(isTruckShown);
        truck.instForceManager.SetColliderEnable(isTruckShown);
        var isCrewShown = !isTruckShown;
        TrySetAttachedEnableDraw(isCrewShown);
    }
}
