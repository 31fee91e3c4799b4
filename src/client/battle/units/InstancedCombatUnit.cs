using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>A figure of a troop, or a building: it acts out what the server has said. Each kind derives its own.</summary>
/// <remarks>
/// Figures come from pools that reset nothing: <see cref="Init"/> sets every field. What is not nullable here is there from set-up to release.
/// Public members are the scripts' as well.
/// </remarks>
[Exposed]
public partial class InstancedCombatUnit : InstancedCharacter
{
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
    public int uTypeCount => _uTypeCount;

    public bool IsAlive => !m_isDead;
    public bool IsAnimationFinished => _isAnimFinished;
    public float Power => _power;

    /// <summary>The camera is too far away for single figures.</summary>
    public bool isZoomHide => false;

    public bool isAllianceMonster => _troop?.BindedArmy is { isAllianceMonster: true };

    public Vector3 scale
    {
        get => m_scale;
        set => m_scale = value;
    }

    /// <summary>Sets a figure from the pool up for a troop. Owner, unit and node are set before, its place after.</summary>
    [NotExposed]
    public void Init(CombatTroopIns? troop, uint unitId, uint armyDataId, uint guildId, int soldierLevel, int serverHp, int maxHp, bool isAttachedUnit) { }

    /// <summary>The end of <see cref="Init"/>, for the kind.</summary>
    public virtual void OnInit() { }

    /// <summary>Gives back all that it holds. Who calls it then gives the figure back to the pool of its kind.</summary>
    public virtual void OnDestroy() { }

    public override bool Update(float dt, bool isDraw) => false;

    /// <summary>The kind's part of each update: its state machine and timers.</summary>
    public virtual void SpecialUpdate(float dt) { }

    /// <summary>Hands its place over to its character; for a figure that is ready.</summary>
    public void DrawSelf() { }

    /// <summary>Follows the camera's zoom; true where its size changed.</summary>
    public virtual bool UpdateScale(bool isTroopLeader) => false;

    public virtual void UpdateUnitScan(float dt) { }
    public void UpdateTrail(bool isDraw) { }

    public virtual void SetEnableDraw(bool enable) => isEnableDraw = enable;
    public virtual void SetFxForcedDraw(bool isForced) => isFxForcedDraw = isForced;
    public virtual void SetGarrison(bool isIn) => isInGarrison = isIn;
    public void SetUIEnable(bool enable) { }
    public void SetSoldierLv(int level) { }
    public virtual Vector3 GetFxScale() => FxScale;

    /// <summary>Lets the light of a new level run over it.</summary>
    public void PlayAnimationLvUp() { }
    public void SetUnitScanParam(Vector4 scan) { }

    /// <summary>Ends the light at once.</summary>
    public void CloseUnitScan(bool shouldWait, float waitTime) { }
    public void ResetAnimationState() { }

    public virtual void SetGuild(uint guild) { }
    public uint GetGuild() => _guildId;

    public void UpdateArmyData(uint armyDataId) { }

    /// <summary>Takes the mesh that the scripts now name for its army.</summary>
    public void ChangeMesh(bool isEnemy) { }

    /// <summary>The connection is back.</summary>
    public void OnReconnect() { }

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
}
