using System.Globalization;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>A figure of a troop, or a building: it acts out what the server has said. Each kind derives its own.</summary>
/// <remarks>
/// Figures come from pools that reset nothing: <see cref="Init"/> sets every field. What is not nullable here is there from set-up to release.
/// Public members are the scripts' as well.
/// </remarks>
[Exposed]
public partial class InstancedCombatUnit : InstancedCharacter
{
    /// <summary>How much of the way to its size the leader grows in a frame.</summary>
    const float GrowingShare = 0.3f;

    const float LevelUpTime = 2.5f, TrackPictureStep = 0.5f, TrackStepLength = 1f;

    static readonly Vector4 recoverScan = new(-0.45f, 2f, 0f, 0f), levelUpScan = new(-1f, 1f, 0f, 0f);

    /// <summary>By these the server names it: its owner, the unit of the map, and itself; 0 for a building or a crew.</summary>
    public uint ownerId, uniqueId, id;

    /// <summary>The node that it came from.</summary>
    public uint areaId;

    public ArmyData? ArmyDataProxy;
    public uint _armyDataId;
    public int SoldierLevel;

    /// <summary>It leads its troop: from afar it alone is drawn.</summary>
    public bool isTroopLeader;

    /// <summary>How much larger the leader is from near.</summary>
    public float CamLv1Scale = 1f;

    /// <summary>Size of its effects.</summary>
    public Vector3 FxScale = Vector3.One;

    /// <summary>It is drawn in this frame; it may be drawn; its effects are shown even so.</summary>
    public bool isDraw, isEnableDraw = true, isFxForcedDraw;
    public bool isInGarrison;

    /// <summary>It belongs to another figure, and does not count in the troop.</summary>
    public bool isAttachedUnit;

    /// <summary>Rings on the ground.</summary>
    public UnitSelectedHalo unitSelectedHalo = null!;

    /// <summary>Only of vehicles that can be badly hit.</summary>
    public HardInjuredSmoke? hardInjuredFxMgr;

    internal CombatTroopIns? _troop;
    internal uint _guildId;

    /// <summary>An empty record where there is none, as for buildings.</summary>
    internal CombatUnitDataProxy _combatUnitMeshData = CombatUnitDataProxy.DefaultVal;
    internal int m_armyMeshId;
    internal ECombatUnitType _combatUnitType;
    internal AnimationSystem _animationSystem = null!;
    internal bool _isAnimFinished, m_isDead;
    internal Vector3 DefaultMeshScale = Vector3.One, m_scale = Vector3.One, DefaultFxScale = Vector3.One;
    internal float m_scaleFromCam = 1f, _power = 1f;
    internal int troopUnitCount, _uTypeCount;

    /// <summary>Bar, badge and numbers over it.</summary>
    internal UnitSign m_UI = null!;

    internal bool ms_generateTrail = true;
    internal GroundTrailsManager.TrailInstance? m_trailInstance;

    internal E_UnitScan m_unitScanType;

    /// <summary>Seconds that the light of a new level still runs over it.</summary>
    internal float m_unitScanLvUpTime;
    internal bool m_unitScanIsRecover;

    public CombatTroopIns? Troop
    {
        get => _troop;
        set => _troop = value;
    }

    public CombatUnitDataProxy MeshDataProxy => _combatUnitMeshData;
    public AnimationSystem animationSys => _animationSystem;
    public uint ArmId => _armyDataId;
    public int armyMeshId => m_armyMeshId;
    public ECombatUnitType uType => _combatUnitType;

    /// <summary>How many of its kind are in its troop, for sounds.</summary>
    public int uTypeCount
    {
        get
        {
            if (_troop?.m_units is not { } units || units.Count == troopUnitCount) return _uTypeCount;
            (troopUnitCount, _uTypeCount) = (units.Count, 0);
            foreach (var unit in units)
                if (unit._combatUnitType == _combatUnitType) _uTypeCount++;
            return _uTypeCount;
        }
    }

    public bool IsAlive => !m_isDead;
    public bool IsAnimationFinished => _isAnimFinished;
    public float Power => _power;

    /// <summary>The camera is too far away for single figures.</summary>
    public bool isZoomHide => CamLayerUtil.CurLayer >= CamLayerUtil.Layer4;

    public bool isAllianceMonster => _troop?.BindedArmy is { isAllianceMonster: true };

    public Vector3 scale
    {
        get => m_scale;
        set => m_scale = value;
    }

    /// <summary>Sets a figure from the pool up for a troop. Owner, unit and node are set before, its place after.</summary>
    [NotExposed]
    public void Init(CombatTroopIns? troop, uint unitId, uint armyDataId, uint guildId, int soldierLevel, int serverHp, int maxHp, bool isAttachedUnit)
    {
        var cache = EntityAdminUtil.Cache;
        (_troop, this.isAttachedUnit, id, _armyDataId, _guildId) = (troop, isAttachedUnit, unitId, armyDataId, guildId);
        ArmyDataProxy = DataCacheUtil.TryGetArmyData(armyDataId);
        m_armyMeshId = ArmyDataProxy?.combatUnitMeshs is [var mesh, ..] ? mesh : 0;
        InitWeapon((int)EWeaponDataType.E_MainWeapon, 0);
        InitWeapon((int)EWeaponDataType.E_SecondaryWeapon, 0);

        (_moveTargetPoses, _moveTargetAreaId) = (cache.Get<List<Vector3>>(), cache.Get<List<uint>>());
        ClearMoveTargetPos();
        ClearFinalPos();

        TakeMesh(TintOf(troop?.BindedArmy, guildId));
        SetAlive(isAttachedUnit);
        TakePlace();
        _animationSystem = AnimationSystem.Create(this);

        (RecoverSpeed, _power, SoldierLevel, CacheHealHp, isDoomed) = (0f, 0f, soldierLevel, 0, false);
        (ServerHp, MaxHp) = (serverHp, maxHp);
        CalculateLogicHP();
        UIHp = LogicHp;
        (m_UI = cache.Get<UnitSign>()).Init(this, UIHp, MaxHp, soldierLevel);

        _attachedParent = null;
        TryCreateAttachedCombatUnits();
        instForceManager = new(this);
        (m_damageMgr = cache.Get<DamageMgr>()).Init(this);
        (unitSelectedHalo = cache.Get<UnitSelectedHalo>()).Init(this);
        ForgetFight();
        (m_unitScanType, m_unitScanLvUpTime, m_unitScanIsRecover) = (E_UnitScan.none, 0f, false);
        (ms_generateTrail, isAudioMovingPlay, _indexAudioTurretRot) = (true, false, -1);
        (TotalBattleEnterTime, CurBattleEnterTime, fReloadingPastTime) = (0f, 0f, 0f);
        (troopUnitCount, _uTypeCount) = (0, 0);
        OnInit();
    }

    /// <summary>The end of <see cref="Init"/>, for the kind.</summary>
    public virtual void OnInit() { }

    /// <summary>Gives back all that it holds. Who calls it then gives the figure back to the pool of its kind.</summary>
    public virtual void OnDestroy()
    {
        var cache = EntityAdminUtil.Cache;
        ReleaseCrew();
        // a sound that nobody stops goes on for ever
        PlayAudioTurretRot(isActive: false);
        PlayAudioMoving(isActive: false);
        m_character?.OnRecycled();
        cache.Push(m_character);
        m_character = null;

        cache.Push(_moveTargetPoses);
        ClearFinalPos();
        cache.Push(_moveTargetAreaId);
        (_moveTargetPoses, _moveTargetAreaId) = (null!, null!);

        // what is left of its events is applied now, in which scripts and other figures may run
        m_damageMgr.Destroy();
        cache.Push(m_damageMgr);
        m_damageMgr = null!;
        unitSelectedHalo.Destroy();
        cache.Push(unitSelectedHalo);
        unitSelectedHalo = null!;
        hardInjuredFxMgr?.Destroy();
        cache.Push(hardInjuredFxMgr);
        hardInjuredFxMgr = null;

        AnimationSystem.Release(_animationSystem);
        _animationSystem = null!;
        m_trailInstance?.BreakTrails();
        m_trailInstance = null;
        instForceManager.Destroy();
        instForceManager = null!;
        m_UI.Destroy();
        cache.Push(m_UI);
        m_UI = null!;

        MapUnitUtil.RemoveInstancedCombatId(ownerId, uniqueId, id, this);
        cache.Push(MainWeapon);
        cache.Push(SecondaryWeapon);
        (MainWeapon, SecondaryWeapon) = (null!, null!);
        cache.Push(unitBoundBox);
        unitBoundBox = null;
        ForgetFight();
        (m_isDead, m_IsUnitUpdateResidual, _guildId, CacheHealHp, m_scaleFromCam, _troop) = (true, true, 0, 0, 1f, null);
        DataCacheUtil.DestroyMeshData(m_armyMeshId);
    }

    public override bool Update(float dt, bool isDraw)
    {
        this.isDraw = isDraw = isDraw && isEnableDraw;
        _isAnimFinished = base.Update(dt, isDraw);
        _animationSystem.OnUpdate(dt);
        // a shot may end in a death, that in a script, and that in the release of this very figure
        if (m_character is null) return false;
        m_damageMgr.Update(dt);
        if (m_character is null) return false;
        unitSelectedHalo.Update();
        SpecialUpdate(dt);
        if (m_character is null) return false;
        UpdateScale(isTroopLeader);
        instForceManager.Update(dt);
        fReloadingPastTime += dt;
        UpdateTrail(isDraw);
        UpdateUnitScan(dt);
        m_UI.Update(dt);
        hardInjuredFxMgr?.Update();
        unitBoundBox?.UpdateTransform(m_position, m_rotation, m_scale);
        return _isAnimFinished;
    }

    /// <summary>The kind's part of each update: its state machine and timers.</summary>
    public virtual void SpecialUpdate(float dt) { }

    /// <summary>Hands its place over to its character; for a figure that is ready.</summary>
    public void DrawSelf()
    {
        if (m_character is not { } character) return;
        var angle = (Rotation.ToEuler(_turretWorldRot).Y - Rotation.ToEuler(m_rotation).Y) * Maths.DegToRad;
        for (var i = 0; i < character.meshCount; i++)
        {
            character.SetTransform(i, m_position, m_rotation, m_scale);
            character.SetMainWeaponAngle(i, angle);
        }
    }

    /// <summary>Follows the camera's zoom; true where its size changed.</summary>
    public virtual bool UpdateScale(bool isTroopLeader)
    {
        var old = m_scaleFromCam;
        if (!isTroopLeader) m_scaleFromCam = MathF.Min(m_scaleFromCam, 1f);
        else if (m_scaleFromCam != CamLv1Scale && CamLayerUtil.CurLayer < CamLayerUtil.Layer3) m_scaleFromCam = Maths.Lerp(m_scaleFromCam, CamLv1Scale, GrowingShare);
        m_scale = DefaultMeshScale * m_scaleFromCam;
        FxScale = DefaultFxScale * m_scaleFromCam;
        return m_scaleFromCam != old;
    }

    public virtual void UpdateUnitScan(float dt)
    {
        if (m_unitScanLvUpTime > 0f) m_unitScanLvUpTime -= dt;
        var wanted = m_unitScanLvUpTime > 0f ? E_UnitScan.lvUp : m_unitScanIsRecover ? E_UnitScan.hpRecover : E_UnitScan.none;
        if (wanted == m_unitScanType) return;
        m_unitScanType = wanted;
        SetUnitScanParam(wanted switch { E_UnitScan.lvUp => levelUpScan, E_UnitScan.hpRecover => recoverScan, _ => default });
    }

    public void UpdateTrail(bool isDraw)
    {
        if (!ms_generateTrail || !isDraw) return;
        if (m_trailInstance is not null)
        {
            m_trailInstance.UpdatePosition(m_position, m_rotation, isBreak: false);
            return;
        }
        var world = World2D.Instance;
        var material = _combatUnitType == ECombatUnitType.Humanoid ? world?.GetHumanoidFootPrintMat() : world?.GetVehicleFootPrintMat();
        ms_generateTrail = material != null;
        if (material != null) m_trailInstance = new(material, m_position, m_rotation) { m_texCoordStep = TrackPictureStep, m_trackingStepLength = TrackStepLength };
    }

    public virtual void SetEnableDraw(bool enable) => isEnableDraw = enable;
    public virtual void SetFxForcedDraw(bool isForced) => isFxForcedDraw = isForced;
    public virtual void SetGarrison(bool isIn) => isInGarrison = isIn;
    public void SetUIEnable(bool enable) => m_UI?.SetEnable(enable);

    public void SetSoldierLv(int level)
    {
        SoldierLevel = level;
        m_UI?.SetLv(level);
    }

    public virtual Vector3 GetFxScale() => FxScale;

    /// <summary>Lets the light of a new level run over it.</summary>
    public void PlayAnimationLvUp() => m_unitScanLvUpTime = LevelUpTime;
    public void SetUnitScanParam(Vector4 scan) => m_character?.SetScanParam(scan);

    /// <summary>Ends the light at once, whatever is asked.</summary>
    public void CloseUnitScan(bool shouldWait, float waitTime) => SetUnitScanParam(default);
    public void ResetAnimationState() => _animationSystem?.ResetAnimationState();

    public virtual void SetGuild(uint guild)
    {
        _guildId = guild;
        foreach (var member in attachedInstancedCombatUnit ?? []) member.SetGuild(guild);
    }

    public uint GetGuild() => _guildId;

    public void UpdateArmyData(uint armyDataId)
    {
        if (_armyDataId == armyDataId) return;
        _armyDataId = armyDataId;
        ArmyDataProxy = DataCacheUtil.TryGetArmyData(armyDataId);
    }

    /// <summary>Takes the mesh that the scripts now name for its army.</summary>
    public void ChangeMesh(bool isEnemy)
    {
        if (_troop?.BindedArmy is not { } army) return;
        var ask = LuaMgr.Running?.LuaFuncGetConfigDataCombatUnitArmyMeshId;
        var meshId = LuaFunctionCallUtil.Invoke(ask, _armyDataId.ToString(CultureInfo.InvariantCulture), army.ownerId);
        if (meshId == m_armyMeshId) return;
        // they go by names that the next mesh may not have; who moves or turns is heard again
        PlayAudioTurretRot(isActive: false);
        PlayAudioMoving(isActive: false);
        ReleaseCrew();
        m_character?.OnRecycled();
        EntityAdminUtil.Cache.Push(m_character);
        DataCacheUtil.DestroyMeshData(m_armyMeshId);
        m_armyMeshId = meshId;
        TakeMesh(isEnemy ? ConstantDefine.kCombatUnitEnemyColor : ConstantDefine.kCombatUnitFriendColor);
        _animationSystem = _animationSystem.Renew();
        TryCreateAttachedCombatUnits();
        TrySetAttachedEnableDraw(isEnableDraw);
        PlayAnimationLvUp();
    }

    /// <summary>The connection is back.</summary>
    public void OnReconnect()
    {
        m_attackTarget = null;
        instForceManager?.OnReconnect();
    }

    public bool IsHaveTurret() => _combatUnitType == ECombatUnitType.Tank;

    // orders, which the kinds carry out

    public virtual void ChangeStateToAttack() { }
    public virtual void ChangeStateToIdle() { }

    /// <summary>A gun is hitched to its truck.</summary>
    public virtual void ChangeStateToBinding() { }

    /// <summary>A gun digs in.</summary>
    [NotExposed] public virtual void ChangeStateToEntrenchment(FSMChangeStateParam param) { }

    /// <summary>Walks to a place, and then looks along a direction, if one is given.</summary>
    public virtual void ChangeStateToPerform(Vector3 inTargetPos, Vector3? inTargetRot) { }

    [NotExposed]
    public static Color TintOf(BaseUnit? army, uint guildId) =>
        army is { isAllianceMonster: true } && !MapUnitUtil.IsSelfGuild(guildId) ? ConstantDefine.kCombatUnitEnemyColor : ConstantDefine.kCombatUnitFriendColor;

    /// <summary>The record of its mesh, and a character that looks so.</summary>
    void TakeMesh(Color color)
    {
        _combatUnitMeshData = DataCacheUtil.InitMeshData(m_armyMeshId, color) ?? CombatUnitDataProxy.DefaultVal;
        if (_combatUnitMeshData.MeshNames is null && EntityAdminUtil.MyEntityAdmin.dataCacheComp.unseenArmies.Add(_armyDataId))
            DebugUtil.LogE($"Army {_armyDataId} can't be seen: there is no mesh {m_armyMeshId}.");
        _combatUnitType = (ECombatUnitType)_combatUnitMeshData.UnitTypeId;
        m_character = EntityAdminUtil.Cache.Get<InstancedThread.Character>();
        m_character.Init(_combatUnitMeshData.MeshNames ?? [], color);
        m_unitScanType = E_UnitScan.none;
        if (_troop?.BindedArmy is { isAllianceMonster: false } army) SetEnemyDesaturate(army.isMonster);
        InitAttachments(_combatUnitMeshData.AttachmentDatas);
    }

    void TakePlace()
    {
        m_position = Vector3.Zero;
        (m_rotation, _turretWorldRot) = (Quaternion.Identity, Quaternion.Identity);
        m_scale = DefaultMeshScale = new(_combatUnitMeshData.MeshScale);
        FxScale = DefaultFxScale = new(_combatUnitMeshData.FxScale);
        (isTroopLeader, isDraw, m_scaleFromCam, CamLv1Scale) = (false, true, 1f, 1f);
        fNearbyDist = _combatUnitMeshData.IdleSize * ConstantDefine.kFinalPosNearbyFactor;
        (_velocityDir, lastMoveDir, _offsetInTroop) = (Vector3.One, Vector3.Zero, Vector3.Zero);
        (thresholdValue, thresholdValueTimeStamp, _lastSpeed, _chasePercent) = (0f, 0f, 0f, 1f);
    }

    void ForgetFight()
    {
        m_attackTarget = null;
        (_serverAttackTargetOwnerId, _serverAttackTargetUniqueId, _serverAttackTargetUnitId) = (0, 0, 0);
        (IsAoe, m_isFirstDeadSink, m_isDeadSink) = (false, false, false);
        (isEnableDraw, isInGarrison, isFxForcedDraw) = (true, false, false);
    }
}
