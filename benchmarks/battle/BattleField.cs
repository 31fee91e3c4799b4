using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;
using Trelm.UI;

namespace Trelm.Benchmarks;

/// <summary>
/// Sets up battles between armies of the sample on a plain, with the sample's tables, figures, weapons and effects. Methods of this class
/// replace the messages of a server.
/// </summary>
/// <remarks>Time passes only with the frames, and both random generators have fixed seeds, so every run is the same.</remarks>
sealed class BattleField : IDisposable
{
    /// <summary>Seconds per frame.</summary>
    public const float Step = 1f / 30f;

    /// <summary>Ids of armies and weapons in the sample's tables.</summary>
    public const uint Rifles = 1, Tanks = 2, RifleWeapon = 1, TankWeapon = 3;

    /// <summary>Usual health of a figure. It is so high that no figure dies by accident.</summary>
    const int Hp = 1_000_000;

    /// <summary>Width and height of the map in nodes.</summary>
    const int Width = 256;

    /// <summary>The sample's content, which is built once for all benchmarks of this process.</summary>
    static SampleGame? sample;

    readonly InstancedThread thread;
    uint lastId;

    /// <summary>Starts the game's services with the sample's content and configuration, on an empty plain.</summary>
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
        // Switch the log off. The scene has no map or signs of its own, and the client would complain about that again and again.
        Log.Output = null;
        App.DataPath = sample.Installed;
        App.PersistentDataPath = sample.NewPlayer();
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
        AddFromTemplate("assets/trelm/hotfixresources/instancedunits/original/shadows.prefab");
        AddFromTemplate("assets/trelm/hotfixresources/effects/battle/ribbons.prefab");
    }

    static void AddFromTemplate(string path) => GameObject.Copy(ResourcesMgr.Instance.Load<GameObject>(path, autoRef: true)!);

    public EntityAdmin Admin { get; } = new();
    public List<BaseUnit> Armies { get; } = [];

    /// <summary>Makes the camera decide which figures are in view, as in the game. The others then do less work.</summary>
    public void Watch()
    {
        // Only the size of the map is needed, so the component that shows the map stays disabled.
        var world = new GameObject("world").Add<World2D>();
        world.Enabled = false;
        world.resources = world.Object.Add<WorldResources>();
        world.LoadMapInfo(ResourcesMgr.Instance.Load<MapInfo>("assets/trelm/maps/isle.asset", autoRef: true)!);
        var camera = Camera.All[0];
        camera.Object.Add<ObjectActivationZone>();
        camera.Object.Add<MainCamMgr>(cameras => cameras.mainCam = camera);
    }

    /// <summary>Adds an army of player 1, or of the enemy, player 2. The ids of its figures start at 1.</summary>
    public BaseUnit Add(uint owner, uint kind, int count, Vector3 place, int hp = Hp)
    {
        var id = ++lastId;

        // The enemy's armies have records of their own, whose keys are higher by 100.
        var armyKind = owner == 1 ? kind : kind + 100;
        var mesh = DataCacheUtil.TryGetArmyData(armyKind)!.combatUnitMeshs[0];
        var type = LuaFunctionCallUtil.Invoke<int>(Admin.luaMgr.LuaFuncGetConfigDataCombatUnitType, mesh);
        var army = DataCacheUtil.CreateBaseUnit(BaseUnit.Army);
        army.SetOwnerIdAndUniqueId(owner, id);
        army.CreateTickGroup();
        army.CreateMovePathIds();
        MapUnitUtil.AddUnitFromLua(owner, id, army);
        army.SetGuild(owner);
        army.SetObjPos(place);
        army.CreateArmyCombatTroop(place);
        var troop = army._bindedCombatTroop!;
        troop.InitCreateUnits(attackRange: 0f, "army_default_unit", count, hp, armyKind, type);
        army.UpdateCombatTroop(1, [.. Enumerable.Range(1, count).Select(static figure => (uint)figure)], [], isBattle: false, 0, default);
        army.OnCreated();
        Armies.Add(army);
        return army;
    }

    /// <summary>Adds pairs of armies that stand face to face and fight: tanks against riflemen.</summary>
    public void AddPairs(int figures, int hp = Hp)
    {
        const int TankCount = 8, RiflemanCount = 12, PairsPerRow = 16;
        var pairCount = figures / (TankCount + RiflemanCount);
        var rowCount = pairCount / PairsPerRow;
        Vector3 halfDistance = new(0f, 0f, 6f);
        for (var i = 0; i < pairCount; i++)
        {
            Vector3 middle = new((i % PairsPerRow - PairsPerRow / 2f) * 12f, 0f, (i / PairsPerRow - rowCount / 2f) * 24f);
            var own = Add(1, Tanks, TankCount, middle - halfDistance, hp);
            var foe = Add(2, Rifles, RiflemanCount, middle + halfDistance, hp);
            Fight(own, foe);
            Fight(foe, own);
        }
    }

    /// <summary>Makes an army attack another one.</summary>
    public static void Fight(BaseUnit attacker, BaseUnit target)
    {
        attacker.SetState(EArmyState.Attack, isBattle: true);
        attacker.AddBattleTarget(target.ownerId, target.uniqueId);
        attacker._bindedCombatTroop!.ChangeStateToAttack();
        foreach (var figure in attacker._bindedCombatTroop.m_units!)
            attacker.AttackSwitchTarget(figure.id, target.ownerId, target.uniqueId, 1);
    }

    /// <summary>Lets the figures hit their enemies. Each figure does so once every two seconds, but not all at the same time.</summary>
    /// <returns>The number of figures that these hits kill.</returns>
    public int Shoot(int frame, int damage = 1)
    {
        const int FramesBetweenHits = 60;
        var killed = 0;
        foreach (var army in Armies)
        {
            var enemy = MapUnitUtil.GetUnit(army.BattleTargetOwnerId, army.BattleTargetUniqueId);
            if (enemy?._bindedCombatTroop?.m_units is not { Count: > 0 } targets) continue;
            foreach (var figure in army._bindedCombatTroop!.m_units!)
            {
                // The factor 7 spreads the shots of an army over the time.
                var isItsTurn = (frame + figure.id * 7 + army.uniqueId) % FramesBetweenHits == 0;
                if (!isItsTurn) continue;
                var target = targets[(int)figure.id % targets.Count];
                // Skip a figure without health: an earlier shot is already on its way and will kill it.
                if (target.LogicHp <= 0) continue;
                var hpLeft = Math.Max(0, target.LogicHp - damage);
                if (hpLeft == 0) killed++;
                army.AddBattleDamage(
                    figure.id, figure.MainWeapon.m_data.id, army.BattleTargetOwnerId, army.BattleTargetUniqueId, target.id, hpLeft,
                    aoeDamage: 0, isKill: hpLeft == 0, isBreakDown: false, aoeDeathIds: null);
            }
        }
        return killed;
    }

    /// <summary>Runs one frame as the game does, step by step in the order of <see cref="Steps"/>.</summary>
    public void Frame()
    {
        for (var step = 0; step < Steps.Length; step++) Do(step);
    }

    /// <summary>Loads everything that battles need. The game does this behind its loading screen.</summary>
    public void Prepare()
    {
        Admin.luaMgr.luaState!.RunText("require 'Logic.Armies'.Prepare()");
        for (var i = 0; i < 300; i++)
        {
            ResourcesMgr.Instance.Update();
            Frame();
        }
    }

    /// <summary>Names of the steps of a frame.</summary>
    public static readonly string[] Steps = ["armies", "wrecks", "shots", "tracks", "figures", "engine"];

    /// <summary>Runs one step of a frame.</summary>
    /// <param name="step">Index in <see cref="Steps"/>.</param>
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

    /// <summary>Removes all armies. The remains of dead figures disappear by themselves.</summary>
    public void Clear()
    {
        foreach (var army in Armies) MapUnitUtil.RemoveUnitFromLua(army.ownerId, army.uniqueId);
        Armies.Clear();
    }

    /// <summary>Ends the battle and its services, so that the next benchmark can start its own.</summary>
    public void Dispose()
    {
        Admin.OnRestartGame();
        // Wait for the running background job before the scene is cleared, because the job still uses the figures.
        thread.MainThreadUpdate(Step);
        Scenes.Clear();
        App.EndRun();
        DrawingScene.Leave();
    }
}
