using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>The figures of an army in formation, with their signs and sounds. It is lent by a pool.</summary>
[Exposed]
public partial class CombatTroopIns
{
    /// <summary>The troop looks where it goes, once it has gone this far and turned by so many degrees.</summary>
    const float StepToLook = 0.1f, TurnToLook = 10f;

    /// <summary>The army on the map; null for a troop that scripts made by itself.</summary>
    public BaseUnit? _bindedArmy;
    public uint ownerId, uniqueId;

    /// <summary>Its army record, and the <see cref="ECombatUnitType"/> of its figures; -1 when released.</summary>
    public uint ArmId;
    public int CombatUnitTypeId = -1;
    public string armySubType = "army_default_unit";

    /// <summary>Kept for the scripts.</summary>
    public ECombatUnitType uType;

    public Vector3 _pos, forward = Vector3.UnitZ;

    /// <summary>Where <see cref="forward"/> was last looked at.</summary>
    public Vector3 _vec3lastCalForward;
    public float normalMoveSpeed = ConstantDefine.kStopSpeed, slowMoveSpeed = ConstantDefine.kStopSpeed, _moveSpeed = ConstantDefine.kStopSpeed;
    public uint _areaId = ConstantDefine.kInvalidAreaId;

    public bool isForceHide, isInGarrison, isInfantryBunker;

    /// <summary>The scripts want to hear of its death, once.</summary>
    public bool isDeadNotify;

    /// <summary>A chest that is hidden as long as the troop lives.</summary>
    public GameObject? MapChest;

    /// <summary>Grouping, kept for the scripts.</summary>
    public CombatTroopIns? TroopGroupLeader;
    public List<CombatTroopIns>? TroopGroupMember;

    // What stands around it; null before its figures are made.

    public ArtilleryAttackRange? artilleryAttackRange;
    public ArtilleryEntrenchment? artilleryEntrenchment;
    public EmbattleManager? artilleryEmbattle;
    public InfantryBunker? m_infantryBunker;
    public SelectedHalo? selectedHalo;
    public TroopSounds? troopAudioMgr;

    /// <summary>Lent from set-up to release.</summary>
    public CombatTroopFSM _combatTroopFSM = null!;

    public CombatTroopFSM combatTroopFSM => _combatTroopFSM;
    public BaseUnit? BindedArmy => _bindedArmy;

    public float moveSpeed
    {
        get => _moveSpeed;
        set => _moveSpeed = value;
    }

    static ObjCache Cache => EntityAdminUtil.Cache;

    /// <param name="inBindedArmy">The unit of the map that it shows; null for none.</param>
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

    /// <summary>Makes it ready for figures, which <see cref="BaseUnit.UpdateCombatTroop"/> brings.</summary>
    /// <param name="attackRange">Radius of the ring around guns; 0 for none.</param>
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
        // the scripts fill the record of its mesh: with the first figures that would be too much for one frame
        if (_bindedArmy is { } army && DataCacheUtil.TryGetArmyData(armyDataId)?.combatUnitMeshs is [var mesh, ..])
            DataCacheUtil.InitMeshData(mesh, InstancedCombatUnit.TintOf(army, army.GetGuild()));
    }

    /// <summary>Lets go of all that it holds; the troop may be used again.</summary>
    public void OnRecycled()
    {
        ReleaseUnits();
        // the next army may come in answer to this, under the same numbers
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

    /// <param name="isPerform">Changes nothing.</param>
    public void OnUpdate(float dt, bool isPerform)
    {
        UpdateCombatUnits(dt, isPerform);
        // a death in there may have reached scripts that let the troop go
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

    /// <summary>Only the player's own troops flash, seen from a middle height.</summary>
    public void ShowTeleportFx(Vector3 position)
    {
        if (isForceHide || CamLayerUtil.CurLayer != CamLayerUtil.Layer2 || m_units is [{ isEnableDraw: false }, ..] || !MapUnitUtil.IsSelfOwned(ownerId)) return;
        ResourcesUtil.SpawnFromResId(ConstantDefine.kTeleportFxTroop, null, position, Quaternion.Identity, Vector3.One);
    }

    public bool IsAttacking() => _bindedArmy is { IsBattle: true };

    /// <summary>It is in battle, or still acts out what was reported of one.</summary>
    internal bool IsFighting => IsAttacking()
        || _combatTroopFSM?.State is CombatTroopFSM.E_State.Attack or CombatTroopFSM.E_State.GarrisonAttack or CombatTroopFSM.E_State.BunkerAttack;

    /// <summary>Not one of the player's numbered armies.</summary>
    public bool IsMasterTroop() => _bindedArmy is { ownerId: not 0, ArmyId: < 0 or > ConstantDefine.kMaxArmyCount };
    public bool IsWholeTroop() => armySubType is "army_mine_car" or "army_mainbase" || !IsMasterTroop();

    void ReleaseUnits()
    {
        if (m_units is not { } units) return;
        // the last hits that are reported of them may end in the death of others here, whose bodies the keeper takes
        foreach (var unit in units.Copied())
            if (units.Contains(unit)) unit.m_damageMgr.Clear();
        // scripts that heard of a death may have let the troop go themselves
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
