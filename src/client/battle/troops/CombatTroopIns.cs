using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;

namespace Trelm.Battle;

/// <summary>
/// A troop: all figures of one army, with the bar above them and their sounds. The army itself is a <see cref="BaseUnit"/>. Objects of this
/// type are pooled.
/// </summary>
[Exposed]
public partial class CombatTroopIns
{
    /// <summary>The troop's direction is updated only after it has moved by this distance.</summary>
    const float MinMovement = 0.1f;

    /// <summary>The troop turns only when it moves in a direction that differs from its own by more than this angle in degrees.</summary>
    const float MinTurn = 10f;

    /// <summary>The army on the map, or null for a troop that scripts made without one.</summary>
    public BaseUnit? _bindedArmy;

    /// <summary>Id of the player who owns the army, or 0 when it belongs to no player.</summary>
    public uint ownerId;

    /// <summary>Id of the army among all units of its owner.</summary>
    public uint uniqueId;

    /// <summary>Id of the army's configuration, an <see cref="ArmyData"/>.</summary>
    public uint ArmId;

    /// <summary>The <see cref="ECombatUnitType"/> of the figures, or -1 while the troop is in the pool.</summary>
    public int CombatUnitTypeId = -1;
    public string armySubType = "army_default_unit";

    /// <summary>Not used by the client, but scripts may read and set it.</summary>
    public ECombatUnitType uType;

    /// <summary>The middle of the formation.</summary>
    public Vector3 _pos;

    /// <summary>The direction in which the troop looks.</summary>
    public Vector3 forward = Vector3.UnitZ;

    /// <summary>The position at which <see cref="forward"/> was last updated.</summary>
    public Vector3 _vec3lastCalForward;
    public float normalMoveSpeed = ConstantDefine.kStopSpeed, slowMoveSpeed = ConstantDefine.kStopSpeed;
    public float _moveSpeed = ConstantDefine.kStopSpeed;

    /// <summary>The map node on which the troop stands.</summary>
    public uint _areaId = ConstantDefine.kInvalidAreaId;

    public bool isForceHide, isInGarrison, isInfantryBunker;

    /// <summary>True while the scripts wait for the message of <see cref="DeadNotifyLua"/>, which is sent only once.</summary>
    public bool isDeadNotify;

    /// <summary>A chest on the map that is hidden as long as the troop lives.</summary>
    public GameObject? MapChest;

    /// <summary>Groups of troops. Not used by the client, but scripts may read and set them.</summary>
    public CombatTroopIns? TroopGroupLeader;
    public List<CombatTroopIns>? TroopGroupMember;

    // Objects and sounds that belong to the troop. They are null until InitCreateUnits is called.

    public ArtilleryAttackRange? artilleryAttackRange;
    public ArtilleryEntrenchment? artilleryEntrenchment;
    public EmbattleManager? artilleryEmbattle;
    public InfantryBunker? m_infantryBunker;
    public SelectedHalo? selectedHalo;
    public TroopSounds? troopAudioMgr;

    /// <summary>The state machine that carries out the troop's orders. It is null while the troop is in the pool.</summary>
    public CombatTroopFSM _combatTroopFSM = null!;

    public CombatTroopFSM combatTroopFSM => _combatTroopFSM;
    public BaseUnit? BindedArmy => _bindedArmy;

    public float moveSpeed
    {
        get => _moveSpeed;
        set => _moveSpeed = value;
    }

    static ObjCache Cache => EntityAdminUtil.Cache;

    /// <summary>Initialises a troop that was taken from the pool. It has no figures yet: see <see cref="InitCreateUnits"/>.</summary>
    /// <param name="inBindedArmy">The army that the troop shows, or null for a troop without an army.</param>
    public void InitTroop(BaseUnit? inBindedArmy, Vector3 inPos)
    {
        _bindedArmy = inBindedArmy;
        if (inBindedArmy is not null)
        {
            ownerId = inBindedArmy.ownerId;
            uniqueId = inBindedArmy.uniqueId;
        }
        ResetNumbers();
        TroopRadiusNum = 0;
        TroopRadius = 0f;
        TroopRadiusFactor = 1f;
        TroopGroupLeader = null;
        TroopGroupMember = Cache.Get<List<CombatTroopIns>>();
        TroopGroupMember.Clear();
        _areaId = ConstantDefine.kInvalidAreaId;
        forward = Vector3.UnitZ;
        m_barShowType = BarShowType.Army;
        isDeadNotify = false;
        SetPosition(inPos);

        _combatTroopFSM = FSMManager.instance.combatTroopFSMPools.Get();
        _combatTroopFSM.SetAgent(this);
        _combatTroopFSM.InitState(CombatTroopFSM.E_State.Idle);

        MapChest = null;
        isForceHide = false;
        uType = ECombatUnitType.None;
        isInGarrison = false;
        isInfantryBunker = false;
    }

    /// <summary>
    /// Creates the signs, sounds and attachments of the troop and an empty list of figures. <see cref="BaseUnit.UpdateCombatTroop"/> adds
    /// the figures later.
    /// </summary>
    /// <param name="attackRange">Radius of the ring that shows the range of guns, or 0 for no ring.</param>
    public void InitCreateUnits(float attackRange, string armySubType, int memberCount, int unitHp, uint armyDataId, int unitTypeId)
    {
        ArmId = armyDataId;
        CombatUnitTypeId = unitTypeId;
        this.armySubType = armySubType;
        if (attackRange > 0f)
        {
            artilleryAttackRange = Cache.Get<ArtilleryAttackRange>();
            artilleryAttackRange.Init(this, attackRange);
        }
        artilleryEntrenchment = Cache.Get<ArtilleryEntrenchment>();
        artilleryEntrenchment.Init(this);
        artilleryEmbattle = Cache.Get<EmbattleManager>();
        artilleryEmbattle.Init(this);
        m_units = Cache.Get<List<InstancedCombatUnit>>();
        m_units.Clear();
        selectedHalo = Cache.Get<SelectedHalo>();
        selectedHalo.Init(this);
        m_infantryBunker = Cache.Get<InfantryBunker>();
        m_infantryBunker.Init(this);
        troopAudioMgr = Cache.Get<TroopSounds>();
        troopAudioMgr.Init(this);
        TroopCurHp = 0;
        UpdateMaxHp(memberCount, unitHp);
        // Load the configuration of the figures' mesh now. The scripts need some time to provide it, so loading it only when the first
        // figures are created would make that frame too long.
        if (_bindedArmy is not { } army) return;
        if (DataCacheUtil.TryGetArmyData(armyDataId)?.combatUnitMeshs is not [var meshId, ..]) return;
        DataCacheUtil.InitMeshData(meshId, InstancedCombatUnit.TintOf(army, army.GetGuild()));
    }

    /// <summary>Releases everything that the troop holds. The caller then returns the troop to its pool.</summary>
    public void OnRecycled()
    {
        ReleaseUnits();
        // Send this message after the figures are released, because scripts may react to it by creating a new army with the same ids. Send
        // it before the ids are cleared, because it contains them.
        DeadNotifyLua();
        isForceHide = false;
        ownerId = 0;
        uniqueId = 0;
        ArmId = 0;
        CombatUnitTypeId = -1;
        if (_combatTroopFSM is not null) FSMManager.instance.combatTroopFSMPools.Release(_combatTroopFSM);
        _combatTroopFSM = null!;

        ReleaseSigns();
        if (TroopGroupMember is not null) Cache.Push(TroopGroupMember);
        TroopGroupMember = null;
        TroopGroupLeader = null;
        ResetNumbers();
        hasRewardBox = false;
        isInGarrison = false;
        isInfantryBunker = false;
        _vec3lastCalForward = default;

        ReleaseSurroundings();
        // If a chest on the map was hidden while the troop lived, show it again.
        ShowMapChest();
        ClearOfficer();
        dlgUnitsChange = null;
        TroopLeader = null;
    }

    public void OnRestartGame() => OnRecycled();
    public void OnChangeMap() => OnRecycled();
    public void OnReconnect() { }

    /// <summary>Tells the scripts that this troop has died or was released, if they wait for this message.</summary>
    public void DeadNotifyLua()
    {
        if (!isDeadNotify) return;
        isDeadNotify = false;
        LuaFunctionCallUtil.Notify(LuaMgr.Running?.TrigCSharpTroopDeadNotify, ownerId, uniqueId);
    }

    /// <summary>Updates the figures and everything else that belongs to the troop. Called once per frame.</summary>
    /// <param name="isPerform">Has no effect, because <see cref="UpdateCombatUnits"/> does not use it either.</param>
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

    /// <summary>
    /// Moves the middle of the troop, together with its signs. After a movement in a clearly different direction, the troop looks in that
    /// direction.
    /// </summary>
    public void SetPosition(Vector3 inPos)
    {
        var positionAtLastTurn = _vec3lastCalForward;
        var movement = (inPos - positionAtLastTurn) with { Y = 0f };
        if (movement.Length() > MinMovement)
        {
            _vec3lastCalForward = inPos;
            var direction = movement.Normalised();
            if (Maths.Angle(direction, forward) > MinTurn) forward = direction;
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

    public void SetServerMoveSpeed(float normal, float slow)
    {
        normalMoveSpeed = normal;
        slowMoveSpeed = slow;
    }

    public void SetDefaultMoveSpeed() => _moveSpeed = normalMoveSpeed;

    /// <summary>
    /// Shows the flash of a teleport for the whole troop. Only the player's own troops have one, and only while the camera is at a medium
    /// height. From nearby, each figure shows its own flash instead.
    /// </summary>
    public void ShowTeleportFx(Vector3 position)
    {
        // A garrison or bunker that hides the whole troop also hides its first figure.
        var areUnitsHidden = isForceHide || m_units is [{ isEnableDraw: false }, ..];
        if (areUnitsHidden || CamLayerUtil.CurLayer != CamLayerUtil.Layer2) return;
        if (!MapUnitUtil.IsSelfOwned(ownerId)) return;
        ResourcesUtil.SpawnFromResId(ConstantDefine.kTeleportFxTroop, null, position, Quaternion.Identity, Vector3.One);
    }

    public bool IsAttacking() => _bindedArmy is { IsBattle: true };

    /// <summary>True while the army is in battle or the troop is still in one of its attack states.</summary>
    internal bool IsFighting => IsAttacking() || _combatTroopFSM?.State
        is CombatTroopFSM.E_State.Attack or CombatTroopFSM.E_State.GarrisonAttack or CombatTroopFSM.E_State.BunkerAttack;

    /// <summary>
    /// Returns true for a special troop of a player. The ordinary armies of a player are numbered up to
    /// <see cref="ConstantDefine.kMaxArmyCount"/>, and all other numbers belong to special troops.
    /// </summary>
    public bool IsMasterTroop() => _bindedArmy is { ownerId: not 0, ArmyId: < 0 or > ConstantDefine.kMaxArmyCount };

    /// <summary>
    /// Returns true when the troop may have a bar above it. The special troops of players (see <see cref="IsMasterTroop"/>) have none,
    /// except for mine cars and main bases.
    /// </summary>
    public bool IsWholeTroop() => armySubType is "army_mine_car" or "army_mainbase" || !IsMasterTroop();

    /// <summary>Resets the counts, the hit points and the reloading time.</summary>
    void ResetNumbers()
    {
        AliveUnitNum = 0;
        unitMaxNum = 0;
        unitSingleHp = 0;
        TroopMaxHp = 0;
        TroopCurHp = 0;
        // With -1, the troop has the reloading time of its weapon.
        ClipReloadTime = -1f;
    }

    /// <summary>Releases all figures, after their remaining hits have been applied.</summary>
    void ReleaseUnits()
    {
        if (m_units is not { } units) return;
        // The server has reported hits for which the figures have not fired yet. Clear applies these hits to their targets now. This can
        // also kill figures of this troop, which then leave the list.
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

    /// <summary>Releases the bar, the damage numbers and the sounds.</summary>
    void ReleaseSigns()
    {
        troopDamageNum?.Destroy();
        Cache.Push(troopDamageNum);
        m_troopHeadBarRoot?.Destroy();
        Cache.Push(m_troopHeadBarRoot);
        troopAudioMgr?.Destroy();
        Cache.Push(troopAudioMgr);
        troopDamageNum = null;
        m_troopHeadBarRoot = null;
        troopAudioMgr = null;
    }

    /// <summary>Releases the objects on the ground around the troop: rings, emplacement and bunker.</summary>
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
        artilleryAttackRange = null;
        artilleryEntrenchment = null;
        artilleryEmbattle = null;
        selectedHalo = null;
        m_infantryBunker = null;
    }

    /// <summary>Shows the chest on the map that was hidden while the troop lived, if there is one.</summary>
    void ShowMapChest()
    {
        if (MapChest != null) MapChest.SetActive(true);
        MapChest = null;
    }
}
