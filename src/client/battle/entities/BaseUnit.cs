using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>An army or a building on the map, as the server knows it. Scripts create, update and change it.</summary>
[Exposed]
public partial class BaseUnit : IDelayDestroyed, ObjectActivationZone.IActivationUnit
{
    public const uint Building = 1, Army = 2;

    /// <summary>
    /// Reduces the number of updates while the unit is out of view. Without a group, an army is updated in every frame and a building
    /// never.
    /// </summary>
    public TickGroup? m_tickGroup;

    /// <summary><see cref="Army"/> or <see cref="Building"/>.</summary>
    public uint _unitType;

    /// <summary>Id of the alliance, or 0 for none.</summary>
    public uint _guildId;

    /// <summary>Id of the player who owns the unit, or 0 for none.</summary>
    public uint ownerId;

    /// <summary>Id of the unit among those of its owner.</summary>
    public uint uniqueId;

    /// <summary>Id of the map node on which the unit stands.</summary>
    public uint _areaId;
    public EObjBitFlag bitFlag = EObjBitFlag.None;

    /// <summary>True while the unit is in view. It is then updated in every frame.</summary>
    public bool IsUpdatePerformLayer = true;

    /// <summary>Entry of this unit in <see cref="m_activationZone"/>.</summary>
    public QTElement? m_qtElem;

    /// <summary>Calls <see cref="Activate"/> when the unit comes into view, and <see cref="Deactivate"/> when it leaves it.</summary>
    public ObjectActivationZone? m_activationZone;

    /// <summary>The position of the unit in the world.</summary>
    public Vector3 _objPos;

    /// <summary>The direction in which the unit looks.</summary>
    public Vector3 _fwdDir = Vector3.One;

    /// <summary>Number of the army among those of its player.</summary>
    public int _armyId;
    public bool isArmySelected;

    public bool isMonster, isAllianceMonster;

    /// <summary>Kind of monster, or -1 for none.</summary>
    public int MonsterId = -1;

    /// <summary>The figures of an army. Null for a building, and for an army that is not shown.</summary>
    public CombatTroopIns? _bindedCombatTroop;

    /// <summary>The figure of a building. Null for an army.</summary>
    public CombatBuildingIns? _bindedCombatBuilding;

    /// <summary>Ids of the map nodes on the unit's path. Scripts assign a new list.</summary>
    public List<uint>? _movePathIds;

    /// <summary>Places where the next new figures appear, taken from the figures of another unit.</summary>
    [NotExposed] public List<TransformData>? unitBornTransform;

    /// <summary>Not used by the client, but scripts may read and set them.</summary>
    public int _state, BuildingType;

    public EArmyState State;

    /// <summary>True while the unit takes part in a battle.</summary>
    public bool IsBattle;

    /// <summary>The ids of the unit that this one attacks.</summary>
    public uint BattleTargetOwnerId, BattleTargetUniqueId;

    /// <summary>Server time in seconds since which the unit has been recovering hit points.</summary>
    public long RecoverTS;

    /// <summary>The fighting power of one figure.</summary>
    public int SinglePower;

    /// <summary>True to leave out the burning effect that the bar above the troop normally shows when the troop is destroyed.</summary>
    public bool BlockHeadDestroyFX;

    public BaseUnit(uint unitType) => _unitType = unitType;

    public uint UnitType => _unitType;
    public uint AreaId => _areaId;
    public int ArmyId => _armyId;
    public Vector2 position2D => new(_objPos.X, _objPos.Z);

    /// <summary>The area on the ground that the unit takes up. It has the same size for all units.</summary>
    public Bounds bounds => new(_objPos, new Vector3(1f, 0f, 1f) * (ConstantDefine.kMapUnitMaxBoundRadius * 0.75f));

    /// <summary>Prepares a new or recycled unit for use.</summary>
    public void OnInit()
    {
        unitBornTransform ??= EntityAdminUtil.Cache.Get<List<TransformData>>();
        unitBornTransform.Clear();
    }

    public void SetOwnerIdAndUniqueId(uint ownerId, uint uniqueId) => (this.ownerId, this.uniqueId) = (ownerId, uniqueId);

    public void CreateTickGroup()
    {
        m_tickGroup = EntityAdminUtil.Cache.Get<TickGroup>();
        m_tickGroup.Init();
    }

    public void CreateMovePathIds()
    {
        _movePathIds = EntityAdminUtil.Cache.Get<List<uint>>();
        _movePathIds.Clear();
    }

    public void CreateArmyCombatTroop(Vector3 position)
    {
        _bindedCombatTroop = EntityAdminUtil.Cache.Get<CombatTroopIns>();
        _bindedCombatTroop.InitTroop(this, position);
    }

    public void CreateCombatBuilding(uint buildingId, uint armyDataId)
    {
        _bindedCombatBuilding = EntityAdminUtil.Cache.Get<CombatBuildingIns>();
        _bindedCombatBuilding.OnInit(this, buildingId, armyDataId);
    }

    /// <summary>Adds the unit to the map, once it has its troop or building.</summary>
    public void OnCreated()
    {
        // If this method is called twice, the unit must still be in the zone only once.
        OnRemoveFromMap();
        m_activationZone = BattleStage.ActivationZone;
        // The unit counts as in view until the zone calls Deactivate.
        IsUpdatePerformLayer = true;
        m_qtElem = m_activationZone?.AddUnit(this, _objPos.X, _objPos.Z, bounds.Extents.X);
        // Put the figures in their places around the middle of the troop.
        if (IsArmy() && _bindedCombatTroop is { } troop) troop.Teleport(troop.GetPosition(), showEffect: false);
    }

    /// <summary>
    /// Updates the troop or building of this unit. The scripts call this once per frame, but while the unit is out of view, its tick group
    /// skips most frames.
    /// </summary>
    public void Update()
    {
        m_activationZone?.UpdateUnit(ref m_qtElem, _objPos.X, _objPos.Z);
        var deltaTime = Clock.Delta;
        if (m_tickGroup is null)
        {
            // The script that created this unit has not called CreateTickGroup. Then an army is updated in every frame, and a building
            // never. So each building that can fight needs a group.
            if (!IsArmy()) return;
        }
        else
        {
            // The group selects the frames in which the unit is updated, and returns the time since the last update.
            var isDue = m_tickGroup.Tick(deltaTime, isForced: MustUpdate(), out deltaTime);
            if (!isDue) return;
        }

        // IsUpdatePerformLayer is true while the unit is in view.
        if (IsArmy()) _bindedCombatTroop?.OnUpdate(deltaTime, IsUpdatePerformLayer);
        else _bindedCombatBuilding?.OnUpdate(deltaTime, IsUpdatePerformLayer);
    }

    /// <summary>Called by <see cref="m_activationZone"/> when the unit comes into view.</summary>
    public void Activate() => IsUpdatePerformLayer = true;

    /// <summary>Called by <see cref="m_activationZone"/> when the unit leaves the view.</summary>
    public void Deactivate() => IsUpdatePerformLayer = false;

    public void OnRemoveFromMap() => m_activationZone?.RemoveUnit(ref m_qtElem);

    public void OnDelayDestroyed()
    {
        if (IsArmy()) _bindedCombatTroop?.OnRecycled();
        else _bindedCombatBuilding?.OnRecycled();
    }

    public void OnDelayHided() { }
    public void OnDestroyed() { }
    public void OnDelayDestroyUpdate() => Update();

    /// <summary>Releases all that the unit holds, so that it can be used again.</summary>
    public void OnRecycled()
    {
        // Push returns an object to its pool at once. Troops and buildings return with PushLater at the end of the frame, because code that
        // is running now may still use them.
        var cache = EntityAdminUtil.Cache;
        OnRemoveFromMap();
        cache.Push(m_tickGroup);
        m_tickGroup = null;
        isArmySelected = false;
        BlockHeadDestroyFX = false;
        _guildId = 0;
        bitFlag = EObjBitFlag.None;
        if (_bindedCombatTroop is { } troop)
        {
            troop.OnRecycled();
            EntityAdminUtil.PushLater(troop);
            _bindedCombatTroop = null;
        }
        if (_bindedCombatBuilding is { } building)
        {
            building.OnRecycled();
            EntityAdminUtil.PushLater(building);
            _bindedCombatBuilding = null;
        }
        unitBornTransform?.Clear();
        cache.Push(unitBornTransform);
        cache.Push(_movePathIds);
        unitBornTransform = null;
        _movePathIds = null;
        State = EArmyState.Idle;
    }

    public void OnReconnect() => _bindedCombatBuilding?.OnReconnect();

    /// <summary>Releases the troop or building, without returning it to its pool.</summary>
    public void OnRestartGame()
    {
        OnRemoveFromMap();
        if (IsArmy()) _bindedCombatTroop?.OnRestartGame();
        else _bindedCombatBuilding?.OnRestartGame();
        _bindedCombatTroop = null;
        _bindedCombatBuilding = null;
    }

    /// <inheritdoc cref="OnRestartGame"/>
    public void OnChangeMap() => OnRestartGame();

    public bool IsArmy() => _unitType == Army;
    public bool IsBuilding() => _unitType == Building;
    public Vector3 GetPos() => _objPos;
    public uint GetGuild() => _guildId;
    public int GetArmyId() => _armyId;
    public CombatTroopIns? GetBindedTroop() => _bindedCombatTroop;

    /// <summary>The troop of an army, or null for a building.</summary>
    public CombatTroopIns? GetCombatTroop() => IsArmy() ? _bindedCombatTroop : null;
    public bool IsHaveCombatUnits() => _bindedCombatTroop?.m_units is { Count: > 0 };
    public bool IsStateInGarrison() => State is EArmyState.Garrison or EArmyState.Garrison_Attack or EArmyState.Garrison_Wait;
    public uint GetArmyDataId() => _bindedCombatBuilding?.ArmId ?? _bindedCombatTroop?.ArmId ?? 0;

    /// <summary>True when the unit has to be updated in this frame, because it may be in view.</summary>
    bool MustUpdate()
    {
        if (!IsArmy()) return IsUpdatePerformLayer && _bindedCombatBuilding is not null;
        // Figures may reach into view while the middle of their troop is outside. They are drawn only during an update, so force one.
        return _bindedCombatTroop is { } troop && (IsUpdatePerformLayer || troop.IsNearView());
    }
}
