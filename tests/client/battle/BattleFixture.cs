using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>Troops on a plain without scripts, map or pictures. The clock is stepped, and both random sources are seeded.</summary>
public abstract class BattleFixture : RunTest
{
    protected const uint Own = 1, Foe = 2, Tanks = 10, Soldiers = 11, Guns = 12, Trucks = 13, Gun = 100, Rifle = 101;
    protected const int Hp = 100;

    protected readonly EntityAdmin Admin = new();

    protected BattleFixture()
    {
        Clock.Stepped = true;
        RandTool.Seed(1);
        EntityAdminUtil.Running = Admin;
        Admin.Init();
        var data = Admin.dataCacheComp;
        data.selfPlayerId = Own;
        AddKind(Tanks, 1, ECombatUnitType.Tank, Gun);
        AddKind(Soldiers, 2, ECombatUnitType.Humanoid, Rifle);
        AddKind(Guns, 3, ECombatUnitType.TowedArtillery, Gun);
        AddKind(Trucks, 4, ECombatUnitType.TowedTruck, Gun);
        data.meshDatas[3].AttachedTruckArmyId = Trucks;
        data.weaponDatas[Gun] = new() { id = Gun, clipCapacity = 1, FirePointNum = 1, FireFxDelayDuration = 0.1f, FireAnimDuration = 0.5f, EDamageNumType = 1 };
        data.weaponDatas[Rifle] = new() { id = Rifle, clipCapacity = 1, FirePointNum = 1, FireFxDelayDuration = 0.1f, FireAnimDuration = 0.5f, EDamageNumType = 1 };
    }

    /// <summary>An army with figures 1 to <paramref name="count"/>.</summary>
    protected BaseUnit AddArmy(uint owner, uint kind, int count, Vector3 place, uint id = 1)
    {
        var (army, data) = (DataCacheUtil.CreateBaseUnit(BaseUnit.Army), Admin.dataCacheComp);
        var mesh = data.meshDatas.GetValueOrDefault(data.armyDatas[kind].combatUnitMeshs.FirstOrDefault());
        army.SetOwnerIdAndUniqueId(owner, id);
        army.CreateMovePathIds();
        MapUnitUtil.AddUnitFromLua(owner, id, army);
        army.SetGuild(owner);
        army.SetObjPos(place);
        army.CreateArmyCombatTroop(place);
        army._bindedCombatTroop!.InitCreateUnits(0f, "army_default_unit", count, Hp, kind, mesh?.UnitTypeId ?? 0);
        army.UpdateCombatTroop(1, [.. Enumerable.Range(1, count).Select(id => (uint)id)], [], isBattle: false, 0, default);
        army.OnCreated();
        return army;
    }

    /// <summary>A plain of 64 by 64 nodes.</summary>
    protected static void AddMap()
    {
        World2D.InitHexgonMap(64, 64, 2.5f);
        new GameObject("world").Add<World2D>();
        MapMgr.Instance.CreateMapArea();
    }

    /// <summary>A building that is whole, and armed like tanks.</summary>
    protected static BaseUnit AddBuilding(uint owner, uint id, uint kind = 99)
    {
        var unit = DataCacheUtil.CreateBaseUnit(BaseUnit.Building);
        unit.SetOwnerIdAndUniqueId(owner, id);
        unit.CreateTickGroup();
        MapUnitUtil.AddUnitFromLua(owner, id, unit);
        unit.CreateCombatBuilding(kind, Tanks);
        unit.SetGuild(owner);
        unit._bindedCombatBuilding!.InitHeadBar(null, null);
        unit.UpdateCombatBuilding(Hp, 0, Hp, isBattle: false);
        return unit;
    }

    protected static List<InstancedCombatUnit> Figures(BaseUnit army) => army._bindedCombatTroop!.m_units!;

    protected static void Meet(BaseUnit attacker, BaseUnit target)
    {
        attacker.SetState(EArmyState.Attack, isBattle: true);
        attacker.AddBattleTarget(target.ownerId, target.uniqueId);
        attacker._bindedCombatTroop!.ChangeStateToAttack();
        foreach (var figure in Figures(attacker)) attacker.AttackSwitchTarget(figure.id, target.ownerId, target.uniqueId, 1);
    }

    protected void Pass(float seconds, params BaseUnit[] armies)
    {
        for (var left = seconds; left > 0f; left -= 0.05f)
        {
            GameLoop.Step(0.05f);
            foreach (var army in armies) army.Update();
            Admin.Update(0.05f);
        }
    }

    public override void Dispose()
    {
        // what one test has broken must not fail all that follow
        try { Admin.OnRestartGame(); }
        finally { base.Dispose(); }
        GC.SuppressFinalize(this);
    }

    /// <summary>A resource that can be spawned by its id.</summary>
    protected void AddTemplate(string resId, GameObject template)
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        var path = $"assets/{resId}.prefab";
        ResourcesMgr.Instance.AddAsset(path, template);
        Admin.dataCacheComp.gameResources[resId] = new() { resPath = path, poolType = (int)EPoolType.GameObjPool, maxPoolSize = 8 };
    }

    /// <summary>Gives every figure a mesh, which may have clips.</summary>
    protected void AddDoll(AnimationDataSet? clips = null)
    {
        const string Name = "Doll";
        new GameObject(Name).Add<InstancedSkinnedMesh>(mesh => (mesh.name, mesh.m_animationDataSet) = (Name, clips));
        foreach (var mesh in Admin.dataCacheComp.meshDatas.Values) mesh.MeshNames = [Name];
    }

    protected void AddKind(uint army, int mesh, ECombatUnitType type, uint weapon)
    {
        var data = Admin.dataCacheComp;
        ArmyData record = new() { combatUnitMeshs = [mesh] };
        record.AddWeaponData(EWeaponDataType.E_MainWeapon, weapon);
        data.armyDatas[army] = record;
        AddMesh(mesh, type);
    }

    protected void AddMesh(int mesh, ECombatUnitType type)
    {
        var data = Admin.dataCacheComp;
        data.meshDatas[mesh] = new()
        {
            refCount = 2, MeshNames = [], UnitTypeId = (int)type, IdleSize = 0.5f, DeathRemoveDelay = [3f, 3f],
            NormalIdleIndex = 0, StandAttackBeginIndex = 1, StandAttackingIndex = 2, StandAttackIdleIndex = 3, StandAttackEndIndex = 4,
        };
        data.combatUnitWeaponSoundPaths[mesh] = null;
    }
}
