using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;
using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>Armies of the sample on a plain, with its tables, figures, weapons and effects. What a server would tell is said here.</summary>
/// <remarks>The clock is stepped, and both random sources are seeded.</remarks>
sealed class BattleField : IDisposable
{
    public const float Step = 1f / 30f;
    public const uint Rifles = 1, Tanks = 2, RifleWeapon = 1, TankWeapon = 3;

    /// <summary>Nobody dies by accident.</summary>
    const int Hp = 1_000_000;

    const int Width = 256;

    /// <summary>Made once for all benchmarks of the process.</summary>
    static SampleGame? sample;

    readonly InstancedThread thread;
    uint lastId;

    public BattleField()
    {
        DrawingScene.Open();
        if (sample is null)
        {
            sample = new();
            AppDomain.CurrentDomain.ProcessExit += static (_, _) => sample.Dispose();
        }
        Camera.All[0].IsMain = true;
        Clock.Stepped = true;
        RandomSource.Seed(1);
        RandTool.Seed(1);
        // what a scene without its own map or signs lacks is told once and again
        Log.Output = null;
        (App.DataPath, App.PersistentDataPath) = (sample.Installed, sample.NewPlayer());
        BuiltIn.Folder = GameConst.GameResourceRootDir;
        EntityAdminUtil.Running = Admin;
        Admin.Init();
        thread = new();
        var lua = Admin.luaMgr.Open();
        lua.Loader.SearchPaths.Add(SampleGame.Sample + "/scripts/?");
        lua.RunText("""
            luaEntityAdminInst = {
                DataConfigCacheUtil = require 'Logic.Config.DataConfigCacheUtil', DataConfigUtil = require 'Logic.Config.DataConfigUtil',
                SelfPlayerDataUtil = { GetSelfPlayerId = function() return 1 end },
                ClientMsgUtil = { TrigEvtTroopUnitDead = function() end },
            }
            """);
        World2D.InitHexgonMap(Width, Width, 2.5f);
        GameObject.Copy(ResourcesMgr.Instance.Load<GameObject>("assets/trelm/hotfixresources/instancedunits/original/shadows.prefab", autoRef: true)!);
        GameObject.Copy(ResourcesMgr.Instance.Load<GameObject>("assets/trelm/hotfixresources/effects/battle/ribbons.prefab", autoRef: true)!);
    }

    public EntityAdmin Admin { get; } = new();
    public List<BaseUnit> Armies { get; } = [];

    /// <summary>Lets the camera tell who is in view, as in the game: who isn't rests.</summary>
    public void Watch()
    {
        // of the map nothing but its size is needed
        var world = new GameObject("world").Add<World2D>();
        world.Enabled = false;
        world.resources = world.Object.Add<WorldResources>();
        world.LoadMapInfo(ResourcesMgr.Instance.Load<MapInfo>("assets/trelm/maps/isle.asset", autoRef: true)!);
        var camera = Camera.All[0];
        camera.Object.Add<ObjectActivationZone>();
        camera.Object.Add<MainCamMgr>(cameras => cameras.mainCam = camera);
    }

    /// <summary>An army of the player 1, or of the enemy 2, with figures from 1 on.</summary>
    public BaseUnit Add(uint owner, uint kind, int count, Vector3 place, int hp = Hp)
    {
        var (id, armyKind) = (++lastId, owner == 1 ? kind : kind + 100);
        var type = LuaFunctionCallUtil.Invoke<int>(Admin.luaMgr.LuaFuncGetConfigDataCombatUnitType, DataCacheUtil.TryGetArmyData(armyKind)!.combatUnitMeshs[0]);
        var army = DataCacheUtil.CreateBaseUnit(BaseUnit.Army);
        army.SetOwnerIdAndUniqueId(owner, id);
        army.CreateTickGroup();
        army.CreateMovePathIds();
        MapUnitUtil.AddUnitFromLua(owner, id, army);
        army.SetGuild(owner);
        army.SetObjPos(place);
        army.CreateArmyCombatTroop(place);
        var troop = army._bindedCombatTroop!;
        troop.InitCreateUnits(0f, "army_default_unit", count, hp, armyKind, type);
        army.UpdateCombatTroop(1, [.. Enumerable.Range(1, count).Select(static figure => (uint)figure)], [], isBattle: false, 0, default);
        army.OnCreated();
        Armies.Add(army);
        return army;
    }

    /// <summary>Pairs of armies that stand face to face and fight: tanks against riflemen.</summary>
    public void AddPairs(int figures, int hp = Hp)
    {
        const int tanks = 8, riflemen = 12, perRow = 16;
        for (var i = 0; i < figures / (tanks + riflemen); i++)
        {
            Vector3 middle = new((i % perRow - perRow / 2f) * 12f, 0f, (i / perRow - figures / (tanks + riflemen) / perRow / 2f) * 24f);
            var (own, foe) = (Add(1, Tanks, tanks, middle - new Vector3(0f, 0f, 6f), hp), Add(2, Rifles, riflemen, middle + new Vector3(0f, 0f, 6f), hp));
            Fight(own, foe);
            Fight(foe, own);
        }
    }

    public static void Fight(BaseUnit attacker, BaseUnit target)
    {
        attacker.SetState(EArmyState.Attack, isBattle: true);
        attacker.AddBattleTarget(target.ownerId, target.uniqueId);
        attacker._bindedCombatTroop!.ChangeStateToAttack();
        foreach (var figure in attacker._bindedCombatTroop.m_units!) attacker.AttackSwitchTarget(figure.id, target.ownerId, target.uniqueId, 1);
    }

    /// <summary>Each figure hits somebody every two seconds, in turn.</summary>
    /// <returns>How many that kills.</returns>
    public int Shoot(int frame, int damage = 1)
    {
        const int pause = 60;
        var killed = 0;
        foreach (var army in Armies)
        {
            if (MapUnitUtil.GetUnit(army.BattleTargetOwnerId, army.BattleTargetUniqueId)?._bindedCombatTroop?.m_units is not { Count: > 0 } targets) continue;
            foreach (var figure in army._bindedCombatTroop!.m_units!)
            {
                if ((frame + figure.id * 7 + army.uniqueId) % pause != 0) continue;
                var target = targets[(int)figure.id % targets.Count];
                // somebody is on the way to kill it already
                if (target.LogicHp <= 0) continue;
                var left = Math.Max(0, target.LogicHp - damage);
                if (left == 0) killed++;
                army.AddBattleDamage(
                    figure.id, figure.MainWeapon.m_data.id, army.BattleTargetOwnerId, army.BattleTargetUniqueId, target.id, left, 0, isKill: left == 0, isBreakDown: false, null);
            }
        }
        return killed;
    }

    /// <summary>One frame as the game runs it, in the steps of <see cref="Steps"/>.</summary>
    public void Frame()
    {
        for (var step = 0; step < Steps.Length; step++) Do(step);
    }

    /// <summary>Loads what battles need, as the game does behind its loading screen.</summary>
    public void Prepare()
    {
        Admin.luaMgr.luaState!.RunText("require 'Logic.Armies'.Prepare()");
        for (var i = 0; i < 300; i++)
        {
            ResourcesMgr.Instance.Update();
            Frame();
        }
    }

    public static readonly string[] Steps = ["armies", "wrecks", "shots", "tracks", "figures", "engine"];

    public void Do(int step)
    {
        switch (step)
        {
            case 0:
                for (var i = 0; i < Armies.Count; i++) Armies[i].Update();
                break;
            case 1: Admin.residualBodySys.Update(); break;
            case 2: Admin.bulletSystem.Update(); break;
            case 3: GroundTrailsManager.instance.Update(); break;
            case 4: thread.MainThreadUpdate(Step); break;
            case 5: GameLoop.Step(Step); break;
        }
    }

    /// <summary>Everybody leaves; what is left of the dead goes by itself.</summary>
    public void Clear()
    {
        foreach (var army in Armies) MapUnitUtil.RemoveUnitFromLua(army.ownerId, army.uniqueId);
        Armies.Clear();
    }

    public void Dispose()
    {
        Admin.OnRestartGame();
        // what is on its way comes back first
        thread.MainThreadUpdate(Step);
        Scenes.Clear();
        App.EndRun();
        DrawingScene.Leave();
    }
}
