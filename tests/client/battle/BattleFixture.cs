using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>
/// Base of the tests for battles. It starts the game's services without scripts, map and images. Time passes only when a test advances it,
/// and the random numbers are the same in each run.
/// </summary>
public abstract class BattleFixture : RunTest
{
    /// <summary>Ids of the player and of an enemy. They are also used as the ids of their guilds.</summary>
    protected const uint Own = 1, Foe = 2;

    /// <summary>Id of each army for which a test chooses no other id. Armies of different owners can have the same id.</summary>
    protected const uint DefaultArmyId = 1;

    /// <summary>Ids of the army configurations, one for each kind of figure.</summary>
    protected const uint Tanks = 10, Soldiers = 11, Guns = 12, Trucks = 13;

    /// <summary>Ids of the meshes that these armies have.</summary>
    protected const int MeshOfTanks = 1, MeshOfSoldiers = 2, MeshOfGuns = 3, MeshOfTrucks = 4;

    /// <summary>Ids of the weapons.</summary>
    protected const uint Gun = 100, Rifle = 101;

    /// <summary>Id of a map node to which a test sends an army when it does not matter where the army goes.</summary>
    protected const uint AnyNode = 1;

    /// <summary>Name of the officer that <see cref="AddOfficer"/> adds if a test chooses no other name.</summary>
    protected const string OfficerName = "anna";

    /// <summary>Figure id of each building. A building is the only figure of its unit.</summary>
    protected const uint BuildingFigure = 0;

    /// <summary>
    /// The target id in <see cref="BaseUnit.SetBattleMsgImmediate"/> when a message contains only splash damage or deaths. No single figure
    /// is hit then, so newHp is 0.
    /// </summary>
    protected const uint NoFigure = 0;

    /// <summary>Hit points of a new figure or building.</summary>
    protected const int Hp = 100;

    protected readonly EntityAdmin Admin = new();

    /// <summary>Starts the game's services, and adds the configuration of four kinds of armies and two weapons.</summary>
    protected BattleFixture()
    {
        Clock.Stepped = true;
        RandTool.Seed(1);
        EntityAdminUtil.Running = Admin;
        Admin.Init();
        var data = Admin.dataCacheComp;
        data.selfPlayerId = Own;
        AddKind(Tanks, MeshOfTanks, ECombatUnitType.Tank, Gun);
        AddKind(Soldiers, MeshOfSoldiers, ECombatUnitType.Humanoid, Rifle);
        AddKind(Guns, MeshOfGuns, ECombatUnitType.TowedArtillery, Gun);
        AddKind(Trucks, MeshOfTrucks, ECombatUnitType.TowedTruck, Gun);
        data.meshDatas[MeshOfGuns].AttachedTruckArmyId = Trucks;
        // These weapons reload after each shot (clipCapacity). So the server sends a message for each of their shots.
        foreach (var weaponId in (uint[])[Gun, Rifle])
        {
            data.weaponDatas[weaponId] = new()
            {
                id = weaponId, clipCapacity = 1, FirePointNum = 1, FireFxDelayDuration = 0.1f, FireAnimDuration = 0.5f,
                EDamageNumType = (int)BattleConst.DamageNumType.eNormal,
            };
        }
    }

    /// <summary>Adds an army whose figures have the ids 1 to <paramref name="count"/>.</summary>
    /// <param name="kind">Id of the army configuration, for example <see cref="Tanks"/>.</param>
    /// <param name="place">Position of the army. Without this argument, the army stands at the origin.</param>
    protected BaseUnit AddArmy(uint owner, uint kind, int count, Vector3 place = default, uint id = DefaultArmyId)
    {
        var army = DataCacheUtil.CreateBaseUnit(BaseUnit.Army);
        var data = Admin.dataCacheComp;
        // Some tests configure an army without a mesh.
        var mesh = data.meshDatas.GetValueOrDefault(data.armyDatas[kind].combatUnitMeshs.FirstOrDefault());
        army.SetOwnerIdAndUniqueId(owner, id);
        army.CreateMovePathIds();
        MapUnitUtil.AddUnitFromLua(owner, id, army);
        army.SetGuild(owner);
        army.SetObjPos(place);
        army.CreateArmyCombatTroop(place);
        army._bindedCombatTroop!.InitCreateUnits(
            attackRange: 0f, "army_default_unit", memberCount: count, unitHp: Hp, armyDataId: kind, unitTypeId: mesh?.UnitTypeId ?? 0);
        List<uint> figureIds = [.. Enumerable.Range(1, count).Select(id => (uint)id)];
        // Figures without an entry in serverHps have all their hit points.
        army.UpdateCombatTroop(unitLv: 1, figureIds, serverHps: [], isBattle: false, recoverTs: 0, mainBaseDoor: default);
        army.OnCreated();
        return army;
    }

    /// <summary>Adds an empty map of 64 by 64 nodes, which are 5 metres wide.</summary>
    protected static void AddMap()
    {
        World2D.InitHexgonMap(width: 64, height: 64, gridInnerRadius: 5f / 2f);
        new GameObject("world").Add<World2D>();
        MapMgr.Instance.CreateMapArea();
    }

    /// <summary>Adds an undamaged building with the weapons of a tank.</summary>
    /// <param name="kind">Id of the building's configuration. Without this argument, the building has none.</param>
    protected static BaseUnit AddBuilding(uint owner, uint id, uint kind = 99)
    {
        var unit = DataCacheUtil.CreateBaseUnit(BaseUnit.Building);
        unit.SetOwnerIdAndUniqueId(owner, id);
        // Without a tick group, a building is never updated.
        unit.CreateTickGroup();
        MapUnitUtil.AddUnitFromLua(owner, id, unit);
        unit.CreateCombatBuilding(kind, Tanks);
        unit.SetGuild(owner);
        unit._bindedCombatBuilding!.InitHeadBar(inGoHp: null, inSptHp: null);
        unit.UpdateCombatBuilding(serverHp: Hp, recoverTs: 0, maxHp: Hp, isBattle: false);
        return unit;
    }

    /// <summary>Returns the figures of an army, including dead ones until their bodies have left the troop.</summary>
    protected static List<InstancedCombatUnit> Figures(BaseUnit army) => army._bindedCombatTroop!.m_units!;

    /// <summary>Makes an army attack another unit. All its figures aim at the target's figure 1.</summary>
    protected static void StartFight(BaseUnit attacker, BaseUnit target)
    {
        attacker.SetState(EArmyState.Attack, isBattle: true);
        attacker.AddBattleTarget(target.ownerId, target.uniqueId);
        attacker._bindedCombatTroop!.ChangeStateToAttack();
        foreach (var figure in Figures(attacker))
            attacker.AttackSwitchTarget(figure.id, target.ownerId, target.uniqueId, targetUnitId: 1);
    }

    /// <summary>
    /// Sends the server's message about a hit. Unless other ids are given, figure 1 of the attacker hits figure 1 of the target's army.
    /// </summary>
    /// <param name="weapon">Id of the weapon that has fired.</param>
    /// <param name="targetHp">Hit points that the figure has left.</param>
    /// <param name="aoeDamage">Hit points that every figure of the target loses, including the one that is hit.</param>
    /// <param name="aoeDeathIds">Ids of the figures that this splash damage kills.</param>
    protected static void ReportHit(
        BaseUnit attacker, uint weapon, uint targetOwner, int targetHp, int aoeDamage = 0, bool isKill = false, bool isBreakDown = false,
        List<uint>? aoeDeathIds = null, uint attackerFigure = 1, uint targetArmy = DefaultArmyId, uint targetFigure = 1) =>
        attacker.AddBattleDamage(
            attackerFigure, weapon, targetOwner, targetArmy, targetFigure, targetHp, aoeDamage, isKill, isBreakDown, aoeDeathIds);

    /// <summary>Gives an army an officer with a skill. The whole cooldown of this skill takes 10 seconds.</summary>
    /// <param name="leftTime">Milliseconds of the cooldown that are left. With 0, the cooldown is already over.</param>
    protected static void AddOfficer(BaseUnit army, uint skill, string name = OfficerName, int index = 1, float leftTime = 0f) =>
        army.UpdateOfficer(index, name, skill, (int)SkillType.SkillRun, startTime: 0, leftTime, allTime: 10000f, icon: "");

    /// <summary>Lets the game run for a number of seconds, in frames of 0.05 seconds. The given armies are updated in each frame.</summary>
    protected void Pass(float seconds, params BaseUnit[] armies)
    {
        const float FrameTime = 0.05f;
        for (var secondsLeft = seconds; secondsLeft > 0f; secondsLeft -= FrameTime)
        {
            GameLoop.Step(FrameTime);
            foreach (var army in armies) army.Update();
            Admin.Update(FrameTime);
        }
    }

    public override void Dispose()
    {
        // Dispose the base in any case. Otherwise an exception here would make all following tests fail, too.
        try { Admin.OnRestartGame(); }
        finally { base.Dispose(); }
        GC.SuppressFinalize(this);
    }

    /// <summary>Adds a resource that can be spawned by its id.</summary>
    protected void AddTemplate(string resId, GameObject template)
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        var path = $"assets/{resId}.prefab";
        ResourcesMgr.Instance.AddAsset(path, template);
        Admin.dataCacheComp.gameResources[resId] = new() { resPath = path, poolType = (int)EPoolType.GameObjPool, maxPoolSize = 8 };
    }

    /// <summary>Gives a mesh to all figures that are created from now on.</summary>
    /// <param name="clips">The animation clips of the mesh, or null for none.</param>
    protected void AddFigureMesh(AnimationDataSet? clips = null)
    {
        const string Name = "Doll";
        new GameObject(Name).Add<InstancedSkinnedMesh>(mesh => (mesh.name, mesh.m_animationDataSet) = (Name, clips));
        foreach (var mesh in Admin.dataCacheComp.meshDatas.Values) mesh.MeshNames = [Name];
    }

    /// <summary>Adds the configuration of a kind of army: its weapon, its mesh and the type of its figures.</summary>
    protected void AddKind(uint army, int mesh, ECombatUnitType type, uint weapon)
    {
        var data = Admin.dataCacheComp;
        ArmyData record = new() { combatUnitMeshs = [mesh] };
        record.AddWeaponData(EWeaponDataType.E_MainWeapon, weapon);
        data.armyDatas[army] = record;
        AddMesh(mesh, type);
    }

    /// <summary>Adds the configuration of a mesh. It has no visible parts until <see cref="AddFigureMesh"/> is called.</summary>
    protected void AddMesh(int mesh, ECombatUnitType type)
    {
        var data = Admin.dataCacheComp;
        data.meshDatas[mesh] = new()
        {
            // With a refCount of 1, this record would be removed together with the first figure that uses it.
            refCount = 2,
            // A figure has a radius of 0.5 metres, and its dead body is removed after 3 seconds.
            MeshNames = [], UnitTypeId = (int)type, IdleSize = 0.5f, DeathRemoveDelay = [3f, 3f],
            // AnimationSystem finds a state by the index of its clip. So soldiers can fight only if these clips have different indices.
            NormalIdleIndex = 0, StandAttackBeginIndex = 1, StandAttackingIndex = 2, StandAttackIdleIndex = 3, StandAttackEndIndex = 4,
        };
        // The weapons make no sound. Without this entry, the client would ask the scripts for one.
        data.combatUnitWeaponSoundPaths[mesh] = null;
    }
}
