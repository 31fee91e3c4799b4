using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>The figures of an army in formation, with their signs and sounds. It is lent by a pool.</summary>
[Exposed]
public partial class CombatTroopIns
{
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

    public CombatTroopFSM _combatTroopFSM = null!;

    public CombatTroopFSM combatTroopFSM => _combatTroopFSM;
    public BaseUnit? BindedArmy => _bindedArmy;

    public float moveSpeed
    {
        get => _moveSpeed;
        set => _moveSpeed = value;
    }

    /// <param name="inBindedArmy">The unit of the map that it shows; null for none.</param>
    public void InitTroop(BaseUnit? inBindedArmy, Vector3 inPos) => SetPosition(inPos);

    /// <summary>Makes it ready for figures, which <see cref="BaseUnit.UpdateCombatTroop"/> brings.</summary>
    /// <param name="attackRange">Radius of the ring around guns; 0 for none.</param>
    public void InitCreateUnits(float attackRange, string armySubType, int memberCount, int unitHp, uint armyDataId, int unitTypeId) { }

    /// <summary>Lets go of the figures; the troop may be used again.</summary>
    public void OnRecycled() { }

    public void OnRestartGame() => OnRecycled();
    public void OnChangeMap() => OnRecycled();

    public void DeadNotifyLua() { }

    /// <param name="isPerform">Changes nothing.</param>
    public void OnUpdate(float dt, bool isPerform) { }

    public void SetPosition(Vector3 inPos) => _pos = inPos;
    public Vector3 GetPosition() => _pos;
    public void SetMoveSpeed(float speed) => _moveSpeed = speed;
    public void SetServerMoveSpeed(float normal, float slow) => (normalMoveSpeed, slowMoveSpeed) = (normal, slow);
    public void SetDefaultMoveSpeed() => _moveSpeed = normalMoveSpeed;
    public void ShowTeleportFx(Vector3 position) { }

    public bool IsAttacking() => _bindedArmy is { IsBattle: true };

    /// <summary>Not one of the player's numbered armies.</summary>
    public bool IsMasterTroop() => false;
    public bool IsWholeTroop() => false;
}
