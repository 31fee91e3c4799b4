using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>A troop: the figures of an army in formation, with their signs and sounds. Objects of this type are pooled.</summary>
[Exposed]
public partial class CombatTroopIns
{
    /// <summary>
    /// The troop's direction follows its movement: it is checked after this distance, and changed when it is off by more than this angle in
    /// degrees.
    /// </summary>
    const float StepToLook = 0.1f, TurnToLook = 10f;

    /// <summary>The army on the map, or null for a troop that scripts made without one.</summary>
    public BaseUnit? _bindedArmy;
    public uint ownerId, uniqueId;

    /// <summary>
    /// Id of the army's record, and the <see cref="ECombatUnitType"/> of its figures. The type is -1 while the troop is in the pool.
    /// </summary>
    public uint ArmId;
    public int CombatUnitTypeId = -1;
    public string armySubType = "army_default_unit";

    /// <summary>Not used by the client, but scripts may read and set it.</summary>
    public ECombatUnitType uType;

    public Vector3 _pos, forward = Vector3.UnitZ;

    /// <summary>The position at which <see cref="forward"/> was last updated.</summary>
    public Vector3 _vec3lastCalForward;
    public float normalMoveSpeed = ConstantDefine.kStopSpeed, slowMoveSpeed = ConstantDefine.kStopSpeed, _moveSpeed = ConstantDefine.kStopSpeed;
    public uint _areaId = ConstantDefine.kInvalidAreaId;

    public bool isForceHide, isInGarrison, isInfantryBunker;

    /// <summary>True while the scripts wait for the message that this troop has died or was released. It is sent once.</summary>
    public bool isDeadNotify;

    /// <summary>A chest on the map that stays hidden until the troop is gone.</summary>
    public GameObject? MapChest;

    /// <summary>Groups of troops. Not used by the client, but scripts may read and set them.</summary>
    public CombatTroopIns? TroopGroupLeader;
    public List<CombatTroopIns>? TroopGroupMember;

    // Objects and sounds that belong to the troop. They are null until <see cref="InitCreateUnits"/>.

    public ArtilleryAttackRange? artilleryAttackRange;
    public ArtilleryEntrenchment? artilleryEntrenchment;
    public EmbattleManager? artilleryEmbattle;
    public InfantryBunker? m_infantryBunker;
    public SelectedHalo? selectedHalo;
    public TroopSounds? troopAudioMgr;

    /// <summary>
    /// The state machine. Set from <see cref="InitTroop"/> to <see cref="OnRecycled"/>, null while the troop is in the pool.
    /// </summary>
    public CombatTroopFSM _combatTroopFSM = null!;

    public CombatTroopFSM combatTroopFSM => _combatTroopFSM;
    public BaseUnit? BindedArmy => _bindedArmy;

    public float moveSpeed
    {
        get => _moveSpeed;
        set => _moveSpeed = value;
    }

    static ObjCache Cache => EntityAdminUtil.Cache;

    /// <param name="inBindedArmy">The army that the troop shows, or null.</param>
    public void InitTroop(BaseUnit? inBindedArmy, Vector3 inPos)
    {
        _bindedArmy = inBindedArmy;
        if (inBindedArmy is not null) (ownerId, uniqueId) = (inBindedArmy.ownerId, inBindedArmy.uniqueId);
        (AliveUnitNum, TroopRadiusNum, TroopRadius, TroopRadiusFactor) = (0, 0, 0f, 1f);
        (TroopMaxHp, unitMaxNum, unitSingleHp, TroopCurHp) = (0, 0, 0, 0);
        (TroopGroupLeader, TroopGroupMember) = (null, Cache.Get<List<CombatTroopIns>>());
        TroopGroupMember.Clear();
        (_areaId, forward, m_barShowType, isDeadNotify) = (ConstantDefine.kInvalidAreaId, Vector3.UnitZ, BarShowType.Army, false);
        SetPosition(inPos);
        _combatTroopFSM = FSMManager.instance.combatTroopFSMPools.Get();
        _combatTroopFSM.SetAgent(this);
        _combatTroopFSM.InitState(CombatTroopFSM.E_State.Idle);
        (MapChest, isForceHide, uType, isInGarrison, isInfantryBunker, ClipReloadTime) = (null, false, ECombatUnitType.None, false, false, -1f);
    }

    /// <summary>Prepares the troop for its figures, which <see cref="BaseUnit.UpdateCombatTroop"/> adds later.</summary>
    /// <param name="attackRange">Radius of the ring that shows the range of guns, or 0 for no ring.</param>
    public void InitCreateUnits(float attackRange, string armySubType, int memberCount, int unitHp, uint armyDataId, int unitTypeId)
    {
        (ArmId, CombatUnitTypeId, this.armySubType) = (armyDataId, unitTypeId, armySubType);
        if (attackRange > 0f) (artilleryAttackRange = Cache.Get<ArtilleryAttackRange>()).Init(this, attackRange);
        (artilleryEntrenchment = Cache.Get<ArtilleryEntrenchment>()).Init(this);
        (artilleryEmbattle = Cache.Get<EmbattleManager>()).Init(this);
        (m_units = Cache.Get<List<InstancedCombatUnit>>()).Clear();
        (selectedHalo = Cache.Get<SelectedHalo>()).Init(this);
        (m_infantryBunker = Cache.Get<InfantryBunker>()).Init(this);
        (troopAudioMgr = Cache.Get<TroopSounds>()).Init(this);
        TroopCurHp = 0;
        UpdateMaxHp(memberCount, unitHp);
        // Load the record of the figures' mesh now. The scripts need some time to fill it, and doing this together with the first figures
        // would make that frame too long.
        if (_bindedArmy is { } army && DataCacheUtil.TryGetArmyData(armyDataId)?.combatUnitMeshs is [var mesh, ..])
            DataCacheUtil.InitMeshData(mesh, InstancedCombatUnit.TintOf(army, army.GetGuild()));
    }

    /// <summary>Releases all that the troop holds, so that it can be used again.</summary>
    public void OnRecycled()
    {
        ReleaseUnits();
        // Scripts that receive this message may create the next army with the same ids. Send it before the ids are cleared, but after the
        // figures with these ids are gone.
        DeadNotifyLua();
        (isForceHide, ownerId, uniqueId, ArmId, CombatUnitTypeId) = (false, 0, 0, 0, -1);
        if (_combatTroopFSM is not null) FSMManager.instance.combatTroopFSMPools.Release(_combatTroopFSM);
        _combatTroopFSM = null!;
        ReleaseSigns();
        if (TroopGroupMember is not null) Cache.Push(TroopGroupMember);
        (AliveUnitNum, hasRewardBox, TroopGroupLeader, TroopGroupMember, isInGarrison, isInfantryBunker) = (0, false, null, null, false, false);
        (TroopMaxHp, unitMaxNum, unitSingleHp, TroopCurHp, _vec3lastCalForward, ClipReloadTime) = (0, 0, 0, 0, default, -1f);
        ReleaseSurroundings();
        ShowChest();
        ClearOfficer();
        (dlgUnitsChange, TroopLeader) = (null, null);
    }

    public void OnRestartGame() => OnRecycled();
    public void OnChangeMap() => OnRecycled();
    public void OnReconnect() { }

    public void DeadNotifyLua()
    {
        if (!isDeadNotify) return;
        isDeadNotify = false;
        LuaFunctionCallUtil.Notify(LuaMgr.Running?.TrigCSharpTroopDeadNotify, ownerId, uniqueId);
    }

    /// <param name="isPerform">Not used.</param>
    public void OnUpdate(float dt, bool isPerform)
    {
        UpdateCombatUnits(dt, isPerform);
        // A figure may have died during the update, and scripts that react to its death may have released this troop.
        if (_combatTroopFSM is null) return;
        _combatTroopFSM.Update(dt);
        artilleryAttackRange?.Update();
        m_troopHeadBarRoot?.Update();
        selectedHalo?.Update();
        artilleryEntrenchment?.Update();
        troopDamageNum?.Update();
        m_infantryBunker?.Update();
        foreach (var officer in m_officers.Values.Copied()) officer.Update(dt, isDraw: true);
    }

    public void SetPosition(Vector3 inPos)
    {
        var way = (inPos - _vec3lastCalForward) with { Y = 0f };
        if (way.Length() > StepToLook)
        {
            _vec3lastCalForward = inPos;
            var direction = way.Normalised();
            if (Maths.Angle(direction, forward) > TurnToLook) forward = direction;
        }
        _pos = inPos;
        artilleryAttackRange?.UpdatePos();
        artilleryEntrenchment?.UpdatePos();
        m_troopHeadBarRoot?.UpdatePos();
        selectedHalo?.UpdatePos();
        troopAudioMgr?.UpdatePos(_pos);
    }

    public Vector3 GetPosition() => _pos;
    public void SetMoveSpeed(float speed) => _moveSpeed = speed;
    public void SetServerMoveSpeed(float normal, float slow) => (normalMoveSpeed, slowMoveSpeed) = (normal, slow);
    public void SetDefaultMoveSpeed() => _moveSpeed = normalMoveSpeed;

    /// <summary>Plays the flash of a teleport. It is limited to the player's own troops, seen from a middle height.</summary>
    public void ShowTeleportFx(Vector3 position)
    {
        if (isForceHide || CamLayerUtil.CurLayer != CamLayerUtil.Layer2 || m_units is [{ isEnableDraw: false }, ..] || !MapUnitUtil.IsSelfOwned(ownerId)) return;
        ResourcesUtil.SpawnFromResId(ConstantDefine.kTeleportFxTroop, null, position, Quaternion.Identity, Vector3.One);
    }

    public bool IsAttacking() => _bindedArmy is { IsBattle: true };

    /// <summary>True while the army is in battle, and afterwards until the figures have played all reported hits.</summary>
    internal bool IsFighting => IsAttacking()
        || _combatTroopFSM?.State is CombatTroopFSM.E_State.Attack or CombatTroopFSM.E_State.GarrisonAttack or CombatTroopFSM.E_State.BunkerAttack;

    /// <summary>True for an army of a player whose number is not between 0 and <see cref="ConstantDefine.kMaxArmyCount"/>.</summary>
    public bool IsMasterTroop() => _bindedArmy is { ownerId: not 0, ArmyId: < 0 or > ConstantDefine.kMaxArmyCount };
    public bool IsWholeTroop() => armySubType is "army_mine_car" or "army_mainbase" || !IsMasterTroop();

    void ReleaseUnits()
    {
        if (m_units is not { } units) return;
        // Apply the remaining hits first. They may kill further figures of this troop, which <see cref="ResidualBodySystem"/> then takes
        // over.
        foreach (var unit in units.Copied())
            if (units.Contains(unit)) unit.m_damageMgr.Clear();
        // Scripts that react to these deaths may already have released the troop.
        if (m_units != units) return;
        m_units = null;
        foreach (var unit in units)
        {
            unit.OnDestroy();
            MapUnitUtil.RecycleInstancedCombatUnit(unit);
        }
        units.Clear();
        Cache.Push(units);
    }

    void ReleaseSigns()
    {
        troopDamageNum?.Destroy();
        Cache.Push(troopDamageNum);
        m_troopHeadBarRoot?.Destroy();
        Cache.Push(m_troopHeadBarRoot);
        troopAudioMgr?.Destroy();
        Cache.Push(troopAudioMgr);
        (troopDamageNum, m_troopHeadBarRoot, troopAudioMgr) = (null, null, null);
    }

    void ReleaseSurroundings()
    {
        artilleryAttackRange?.Destroy();
        Cache.Push(artilleryAttackRange);
        artilleryEntrenchment?.Destroy();
        Cache.Push(artilleryEntrenchment);
        artilleryEmbattle?.Destroy();
        Cache.Push(artilleryEmbattle);
        selectedHalo?.Destroy();
        Cache.Push(selectedHalo);
        m_infantryBunker?.Destroy();
        Cache.Push(m_infantryBunker);
        (artilleryAttackRange, artilleryEntrenchment, artilleryEmbattle, selectedHalo, m_infantryBunker) = (null, null, null, null, null);
    }

    void ShowChest()
    {
        if (MapChest != null) MapChest.SetActive(true);
        MapChest = null;
    }
}
