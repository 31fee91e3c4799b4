using System.Globalization;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// One figure in a battle: a soldier, a vehicle or a building. The server decides how a battle ends, and the figure only shows it. Each
/// kind of figure has its own subclass.
/// </summary>
/// <remarks>
/// Figures are pooled. The pools do not reset them, so <see cref="Init"/> has to set every field. Fields of a type that is not nullable are
/// valid from <see cref="Init"/> to <see cref="OnDestroy"/>. Scripts use the public members, too.
/// </remarks>
[Exposed]
public partial class InstancedCombatUnit : InstancedCharacter
{
    /// <summary>In each frame, the troop leader grows by this fraction of the difference to its full size.</summary>
    const float GrowthPerFrame = 0.3f;

    /// <summary>Seconds for which the level-up light is shown.</summary>
    const float LevelUpTime = 2.5f;

    /// <summary>The figure's tracks on the ground get a new point each time the figure has moved by this distance.</summary>
    const float TrackStepLength = 1f;

    /// <summary>The part of the track texture that is drawn between two points of the tracks: half of the texture.</summary>
    const float TrackPictureStep = 0.5f;

    /// <summary>
    /// Shader parameters of the band of light that rises over a recovering figure. X shifts its movement in time, and Y = 2 selects the
    /// look for a recovery.
    /// </summary>
    static readonly Vector4 recoverScan = new(x: -0.45f, y: 2f, z: 0f, w: 0f);

    /// <summary>
    /// Shader parameters of the band of light that rises over a figure after a level-up. X shifts its movement in time, and Y = 1 selects
    /// the look for a level-up.
    /// </summary>
    static readonly Vector4 levelUpScan = new(x: -1f, y: 1f, z: 0f, w: 0f);

    /// <summary>Id of the player who owns the figure.</summary>
    public uint ownerId;

    /// <summary>Id of the army or building on the map to which the figure belongs.</summary>
    public uint uniqueId;

    /// <summary>Id of the figure within its army. 0 for buildings, crew members and trucks.</summary>
    public uint id;

    /// <summary>Id of the map node on which the figure's army or building stands.</summary>
    public uint areaId;

    /// <summary>Configuration shared by all figures of the same type of army, or null if there is none for this type.</summary>
    public ArmyData? ArmyDataProxy;

    /// <summary>Id of <see cref="ArmyDataProxy"/>.</summary>
    public uint _armyDataId;
    public int SoldierLevel;

    /// <summary>
    /// True for the leader of the troop. At a medium zoom level the leader is the only figure of the troop that is drawn.
    /// </summary>
    public bool isTroopLeader;

    /// <summary>Scale factor to which the troop leader grows while the camera is near.</summary>
    public float CamLv1Scale = 1f;

    /// <summary>Scale of the effects that this figure spawns.</summary>
    public Vector3 FxScale = Vector3.One;

    /// <summary>True if the figure is drawn in this frame.</summary>
    public bool isDraw;

    /// <summary>False for a figure that must not be drawn, for instance in a garrison.</summary>
    public bool isEnableDraw = true;

    /// <summary>True for a figure in a bunker: the figure is hidden, but the shots that it fires or receives are shown.</summary>
    public bool isFxForcedDraw;
    public bool isInGarrison;

    /// <summary>True for a crew member or a truck. They belong to another figure and do not count as members of the troop.</summary>
    public bool isAttachedUnit;

    /// <summary>The rings on the ground that mark a selected or attacked figure.</summary>
    public UnitSelectedHalo unitSelectedHalo = null!;

    /// <summary>Smoke of a badly damaged vehicle. Null for all figures that never show such smoke.</summary>
    public HardInjuredSmoke? hardInjuredFxMgr;

    internal CombatTroopIns? _troop;
    internal uint _guildId;

    /// <summary>Configuration shared by all figures with the same mesh. An empty record for buildings and unknown meshes.</summary>
    internal CombatUnitDataProxy _combatUnitMeshData = CombatUnitDataProxy.DefaultVal;
    internal int m_armyMeshId;
    internal ECombatUnitType _combatUnitType;
    internal AnimationSystem _animationSystem = null!;
    internal bool _isAnimFinished, m_isDead;

    /// <summary>The configured scales of the meshes and effects, without the enlargement of a troop leader.</summary>
    internal Vector3 DefaultMeshScale = Vector3.One, DefaultFxScale = Vector3.One;
    internal Vector3 m_scale = Vector3.One;

    /// <summary>The scale factor with which the leader of a troop is enlarged while the camera is near. 1 for all other figures.</summary>
    internal float m_scaleFromCam = 1f;

    /// <summary>Has no meaning in the client, which only sets it to 0. Scripts can read it.</summary>
    internal float _power = 1f;

    /// <summary>The stored result of <see cref="uTypeCount"/>: the number of figures of the same kind in the troop.</summary>
    internal int _uTypeCount;

    /// <summary>The number of all figures in the troop when <see cref="_uTypeCount"/> was last updated.</summary>
    internal int troopUnitCount;

    /// <summary>Health bar, badge and damage numbers above the figure.</summary>
    internal UnitSign m_UI = null!;

    /// <summary>True if the figure leaves tracks on the ground. False once it is known that the map has no material for them.</summary>
    internal bool ms_generateTrail = true;
    internal GroundTrailsManager.TrailInstance? m_trailInstance;

    /// <summary>The reason for the band of light that rises over the figure now, or none.</summary>
    internal E_UnitScan m_unitScanType;

    /// <summary>Remaining seconds of the level-up light.</summary>
    internal float m_unitScanLvUpTime;

    /// <summary>True while the figure recovers hit points.</summary>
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

    /// <summary>
    /// Number of figures of the same kind in the troop. Sounds vary with this number. It is counted again only when the size of the troop
    /// has changed.
    /// </summary>
    public int uTypeCount
    {
        get
        {
            if (_troop?.m_units is not { } units) return _uTypeCount;
            var isUpToDate = units.Count == troopUnitCount;
            if (isUpToDate) return _uTypeCount;
            troopUnitCount = units.Count;
            _uTypeCount = 0;
            foreach (var unit in units)
                if (unit._combatUnitType == _combatUnitType) _uTypeCount++;
            return _uTypeCount;
        }
        // Scripts may assign a number. Ignore it, because the client counts the figures itself.
        set { }
    }

    public bool IsAlive => !m_isDead;
    public bool IsAnimationFinished => _isAnimFinished;
    public float Power => _power;

    /// <summary>True when the camera is too far away to show single figures.</summary>
    public bool isZoomHide => CamLayerUtil.CurLayer >= CamLayerUtil.Layer4;

    /// <summary>True if the figure belongs to a monster of an alliance.</summary>
    public bool isAllianceMonster => _troop?.BindedArmy is { isAllianceMonster: true };

    public Vector3 scale
    {
        get => m_scale;
        set => m_scale = value;
    }

    /// <summary>
    /// Initialises a figure from the pool. The caller sets the owner id, unique id and area id before this call, and the position after it.
    /// </summary>
    /// <param name="isAttachedUnit">True for a crew member or a truck.</param>
    [NotExposed]
    public void Init(
        CombatTroopIns? troop, uint unitId, uint armyDataId, uint guildId, int soldierLevel, int serverHp, int maxHp, bool isAttachedUnit)
    {
        var cache = EntityAdminUtil.Cache;
        _troop = troop;
        this.isAttachedUnit = isAttachedUnit;
        id = unitId;
        _armyDataId = armyDataId;
        _guildId = guildId;
        ArmyDataProxy = DataCacheUtil.TryGetArmyData(armyDataId);
        m_armyMeshId = ArmyDataProxy?.combatUnitMeshs is [var mesh, ..] ? mesh : 0;
        InitWeapon((int)EWeaponDataType.E_MainWeapon, weaponId: FromArmyConfiguration);
        InitWeapon((int)EWeaponDataType.E_SecondaryWeapon, weaponId: FromArmyConfiguration);

        _moveTargetPoses = cache.Get<List<Vector3>>();
        _moveTargetAreaId = cache.Get<List<uint>>();
        ClearMoveTargetPos();
        ClearFinalPos();

        LoadMesh(TintOf(troop?.BindedArmy, guildId));
        SetAlive(isAttachedUnit);
        ResetPlacement();
        _animationSystem = AnimationSystem.Create(this);

        _power = 0f;
        SoldierLevel = soldierLevel;
        ResetHitPoints(serverHp, maxHp);
        m_UI = cache.Get<UnitSign>();
        m_UI.Init(this, UIHp, MaxHp, soldierLevel);

        _attachedParent = null;
        TryCreateAttachedCombatUnits();
        instForceManager = new(this);
        m_damageMgr = cache.Get<DamageMgr>();
        m_damageMgr.Init(this);
        unitSelectedHalo = cache.Get<UnitSelectedHalo>();
        unitSelectedHalo.Init(this);
        ResetFight();
        ResetEffects();
        // With these values, uTypeCount counts the figures when it is first read.
        troopUnitCount = 0;
        _uTypeCount = 0;
        OnInit();
    }

    /// <summary>Called at the end of <see cref="Init"/>. Subclasses initialise their own fields here.</summary>
    public virtual void OnInit() { }

    /// <summary>Releases everything that the figure holds. The caller then returns the figure to its pool.</summary>
    public virtual void OnDestroy()
    {
        var cache = EntityAdminUtil.Cache;
        ReleaseCrew();
        // These sounds are loops, which do not end by themselves.
        PlayAudioTurretRot(isActive: false);
        PlayAudioMoving(isActive: false);
        m_character?.OnRecycled();
        cache.Push(m_character);
        m_character = null;

        cache.Push(_moveTargetPoses);
        ClearFinalPos();
        cache.Push(_moveTargetAreaId);
        _moveTargetPoses = null!;
        _moveTargetAreaId = null!;

        // Destroy applies the hits that are still in the queue. This can run scripts and change other figures.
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
        MainWeapon = null!;
        SecondaryWeapon = null!;
        cache.Push(unitBoundBox);
        unitBoundBox = null;
        ResetFight();
        m_isDead = true;
        m_IsUnitUpdateResidual = true;
        _guildId = 0;
        CacheHealHp = 0;
        m_scaleFromCam = 1f;
        _troop = null;
        DataCacheUtil.DestroyMeshData(m_armyMeshId);
    }

    /// <summary>
    /// Updates the animation, the shots, the movement, the effects and the health bar of the figure. Returns true once a clip that does not
    /// loop has ended.
    /// </summary>
    public override bool Update(float dt, bool isDraw)
    {
        isDraw = isDraw && isEnableDraw;
        this.isDraw = isDraw;
        _isAnimFinished = base.Update(dt, isDraw);
        _animationSystem.OnUpdate(dt);
        // OnUpdate can fire a shot. If the shot kills somebody, a script that reacts to the death can release this figure, which sets
        // m_character to null. The same can happen in m_damageMgr.Update and SpecialUpdate, so check m_character after each of the three.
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

    /// <summary>Called in each update. Subclasses run their state machine and timers here.</summary>
    public virtual void SpecialUpdate(float dt) { }

    /// <summary>Moves the meshes to the current position, rotation and scale of the figure, and turns the turret.</summary>
    public void DrawSelf()
    {
        if (m_character is not { } character) return;
        // The angle between the turret and the body, in radians.
        var turretAngle = (Rotation.ToEuler(_turretWorldRot).Y - Rotation.ToEuler(m_rotation).Y) * Maths.DegToRad;
        for (var meshIndex = 0; meshIndex < character.meshCount; meshIndex++)
        {
            character.SetTransform(meshIndex, m_position, m_rotation, m_scale);
            character.SetMainWeaponAngle(meshIndex, turretAngle);
        }
    }

    /// <summary>
    /// Updates the size of the figure: the leader of a troop slowly grows to <see cref="CamLv1Scale"/> while the camera is near. Returns
    /// true when the size has changed.
    /// </summary>
    public virtual bool UpdateScale(bool isTroopLeader)
    {
        var previousFactor = m_scaleFromCam;
        // Only the leader may be larger than normal.
        if (!isTroopLeader) m_scaleFromCam = MathF.Min(m_scaleFromCam, 1f);
        else if (m_scaleFromCam != CamLv1Scale)
        {
            var isCameraNear = CamLayerUtil.CurLayer < CamLayerUtil.Layer3;
            if (isCameraNear) m_scaleFromCam = Maths.Lerp(m_scaleFromCam, CamLv1Scale, GrowthPerFrame);
        }
        m_scale = DefaultMeshScale * m_scaleFromCam;
        FxScale = DefaultFxScale * m_scaleFromCam;
        return m_scaleFromCam != previousFactor;
    }

    /// <summary>Shows a band of light that rises over the figure after a level-up or while it recovers hit points.</summary>
    public virtual void UpdateUnitScan(float dt)
    {
        if (m_unitScanLvUpTime > 0f) m_unitScanLvUpTime -= dt;
        var scanType = E_UnitScan.none;
        if (m_unitScanLvUpTime > 0f) scanType = E_UnitScan.lvUp;
        else if (m_unitScanIsRecover) scanType = E_UnitScan.hpRecover;
        if (scanType == m_unitScanType) return;
        m_unitScanType = scanType;
        SetUnitScanParam(scanType switch
        {
            E_UnitScan.lvUp => levelUpScan,
            E_UnitScan.hpRecover => recoverScan,
            _ => default,
        });
    }

    /// <summary>Leaves tracks on the ground behind a figure that is drawn.</summary>
    public void UpdateTrail(bool isDraw)
    {
        if (!ms_generateTrail || !isDraw) return;
        if (m_trailInstance is not null)
        {
            m_trailInstance.UpdatePosition(m_position, m_rotation, isBreak: false);
            return;
        }
        var world = World2D.Instance;
        var isSoldier = _combatUnitType == ECombatUnitType.Humanoid;
        var material = isSoldier ? world?.GetHumanoidFootPrintMat() : world?.GetVehicleFootPrintMat();
        // If the map has no material for these tracks, this figure does not look for it again. Other figures have a flag of their own.
        ms_generateTrail = material != null;
        if (material == null) return;
        m_trailInstance = new(material, m_position, m_rotation)
        {
            m_texCoordStep = TrackPictureStep,
            m_trackingStepLength = TrackStepLength,
        };
    }

    public virtual void SetEnableDraw(bool enable) => isEnableDraw = enable;

    /// <summary>Sets whether the shots of a hidden figure are shown, as for a figure in a bunker.</summary>
    public virtual void SetFxForcedDraw(bool isForced) => isFxForcedDraw = isForced;

    /// <summary>Sets whether the figure is inside a garrison.</summary>
    public virtual void SetGarrison(bool isIn) => isInGarrison = isIn;

    public void SetUIEnable(bool enable) => m_UI?.SetEnable(enable);

    public void SetSoldierLv(int level)
    {
        SoldierLevel = level;
        m_UI?.SetLv(level);
    }

    public virtual Vector3 GetFxScale() => FxScale;

    /// <summary>Shows the band of light that rises over the figure after a level-up.</summary>
    public void PlayAnimationLvUp() => m_unitScanLvUpTime = LevelUpTime;

    /// <summary>Passes the parameters of the band of light that rises over the figure to the shader. Zero switches it off.</summary>
    public void SetUnitScanParam(Vector4 scan) => m_character?.SetScanParam(scan);

    /// <summary>Immediately removes the band of light that rises over the figure. Both parameters are ignored.</summary>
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

    /// <summary>Asks the scripts which mesh the army has now, and switches to that mesh if it is a new one.</summary>
    public void ChangeMesh(bool isEnemy)
    {
        if (_troop?.BindedArmy is not { } army) return;
        var getMeshId = LuaMgr.Running?.LuaFuncGetConfigDataCombatUnitArmyMeshId;
        var meshId = LuaFunctionCallUtil.Invoke(getMeshId, _armyDataId.ToString(CultureInfo.InvariantCulture), army.ownerId);
        if (meshId == m_armyMeshId) return;
        // Stop the looping sounds: their names belong to the old mesh. A figure that still moves or turns starts the new sounds by itself.
        PlayAudioTurretRot(isActive: false);
        PlayAudioMoving(isActive: false);
        ReleaseCrew();
        m_character?.OnRecycled();
        EntityAdminUtil.Cache.Push(m_character);
        DataCacheUtil.DestroyMeshData(m_armyMeshId);
        m_armyMeshId = meshId;
        LoadMesh(isEnemy ? ConstantDefine.kCombatUnitEnemyColor : ConstantDefine.kCombatUnitFriendColor);
        _animationSystem = _animationSystem.Renew();
        TryCreateAttachedCombatUnits();
        TrySetAttachedEnableDraw(isEnableDraw);
        // Draw attention to the new mesh with the same light as after a level-up.
        PlayAnimationLvUp();
    }

    /// <summary>
    /// Forgets the target and the other figures that touch this one. Both are determined again in the next updates. Called when the
    /// connection to the server has been restored.
    /// </summary>
    public void OnReconnect()
    {
        m_attackTarget = null;
        instForceManager?.OnReconnect();
    }

    public bool IsHaveTurret() => _combatUnitType == ECombatUnitType.Tank;

    // Orders. Each subclass overrides those that it supports.

    public virtual void ChangeStateToAttack() { }
    public virtual void ChangeStateToIdle() { }

    /// <summary>Makes the truck of a towed gun wait while the gun is unfolded.</summary>
    public virtual void ChangeStateToBinding() { }

    /// <summary>Makes a towed gun unfold and dig in.</summary>
    [NotExposed] public virtual void ChangeStateToEntrenchment(FSMChangeStateParam param) { }

    /// <summary>
    /// Moves the figure to a position. On arrival the figure turns to the direction <paramref name="inTargetRot"/>, if there is one.
    /// </summary>
    public virtual void ChangeStateToPerform(Vector3 inTargetPos, Vector3? inTargetRot) { }

    /// <summary>
    /// Returns the colour in which the figures of an army are tinted at first. Only the monster of an alliance to which the player does not
    /// belong gets the colour of enemies. For other enemies, scripts choose the colour with <see cref="ChangeMesh"/>.
    /// </summary>
    /// <param name="guildId">Id of the alliance to which the army belongs.</param>
    [NotExposed]
    public static Color TintOf(BaseUnit? army, uint guildId)
    {
        var isEnemy = army is { isAllianceMonster: true } && !MapUnitUtil.IsSelfGuild(guildId);
        return isEnemy ? ConstantDefine.kCombatUnitEnemyColor : ConstantDefine.kCombatUnitFriendColor;
    }

    /// <summary>Loads the configuration of the current mesh and creates the character that shows it.</summary>
    void LoadMesh(Color color)
    {
        _combatUnitMeshData = DataCacheUtil.InitMeshData(m_armyMeshId, color) ?? CombatUnitDataProxy.DefaultVal;
        // Log a missing mesh only once for each kind of army. Add returns false if the id is already in the set.
        var isMeshMissing = _combatUnitMeshData.MeshNames is null;
        if (isMeshMissing && EntityAdminUtil.MyEntityAdmin.dataCacheComp.unseenArmies.Add(_armyDataId))
            DebugUtil.LogE($"Army {_armyDataId} can't be seen: there is no mesh {m_armyMeshId}.");
        _combatUnitType = (ECombatUnitType)_combatUnitMeshData.UnitTypeId;
        m_character = EntityAdminUtil.Cache.Get<InstancedThread.Character>();
        m_character.Init(_combatUnitMeshData.MeshNames ?? [], color);
        // The new character is drawn without the light of a level-up or recovery. UpdateUnitScan then switches it on again if necessary.
        m_unitScanType = E_UnitScan.none;
        // Draw monsters in weaker colours, except those that belong to an alliance.
        if (_troop?.BindedArmy is { isAllianceMonster: false } army) SetEnemyDesaturate(army.isMonster);
        InitAttachments(_combatUnitMeshData.AttachmentDatas);
    }

    /// <summary>Resets everything that concerns the position, the size and the movement of the figure.</summary>
    void ResetPlacement()
    {
        m_position = Vector3.Zero;
        m_rotation = Quaternion.Identity;
        _turretWorldRot = Quaternion.Identity;
        _offsetInTroop = Vector3.Zero;
        fNearbyDist = _combatUnitMeshData.IdleSize * ConstantDefine.kFinalPosNearbyFactor;

        DefaultMeshScale = new(_combatUnitMeshData.MeshScale);
        m_scale = DefaultMeshScale;
        DefaultFxScale = new(_combatUnitMeshData.FxScale);
        FxScale = DefaultFxScale;
        m_scaleFromCam = 1f;
        CamLv1Scale = 1f;
        isTroopLeader = false;
        isDraw = true;

        // This direction is only a placeholder: Move replaces it in the first step.
        _velocityDir = Vector3.One;
        lastMoveDir = Vector3.Zero;
        thresholdValue = 0f;
        thresholdValueTimeStamp = 0f;
        _lastSpeed = 0f;
        _chasePercent = 1f;
    }

    /// <summary>Sets the hit points of a new figure.</summary>
    void ResetHitPoints(int serverHp, int maxHp)
    {
        RecoverSpeed = 0f;
        CacheHealHp = 0;
        isDoomed = false;
        ServerHp = serverHp;
        MaxHp = maxHp;
        CalculateLogicHP();
        UIHp = LogicHp;
    }

    /// <summary>Resets the targets of the figure, the sinking of its dead body, and its visibility.</summary>
    void ResetFight()
    {
        m_attackTarget = null;
        SetServerAttackTarget(null);
        IsAoe = false;
        m_isFirstDeadSink = false;
        m_isDeadSink = false;
        isEnableDraw = true;
        isInGarrison = false;
        isFxForcedDraw = false;
    }

    /// <summary>Resets the light of a level-up or recovery (unit scan), the tracks, the sounds and the timers.</summary>
    void ResetEffects()
    {
        m_unitScanType = E_UnitScan.none;
        m_unitScanLvUpTime = 0f;
        m_unitScanIsRecover = false;
        ms_generateTrail = true;
        isAudioMovingPlay = false;
        _indexAudioTurretRot = -1;
        TotalBattleEnterTime = 0f;
        CurBattleEnterTime = 0f;
        fReloadingPastTime = 0f;
    }
}
