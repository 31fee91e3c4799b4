using System.Diagnostics;
using System.Globalization;
using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;
using Trelm.Shell;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures a frame of a battle of 500 figures, with the game's scripts but without drawing. In a battle with all kinds of figures,
/// including trucks and crews, a figure may cost 1.5 times as much as in a battle of tanks. Neither battle may make garbage.
/// </summary>
public class AllKinds
{
    const int Armies = 50, FiguresPerArmy = 10;

    /// <summary>Number of frames until the battle has settled, and number of frames that are measured after them.</summary>
    const int SettlingFrames = 1800, WatchedFrames = 600;

    /// <summary>
    /// How many of the watched frames may allocate memory. Now and then more happens at once than ever before, and the pools have to grow.
    /// </summary>
    const int MaxGrowingFrames = 20;

    /// <summary>Seconds per frame.</summary>
    const float Step = 1f / 30f;

    /// <summary>Limit for the cost of an average figure when all kinds fight, compared with the cost of a tank.</summary>
    const double MaxCostRatio = 1.5;

    /// <summary>Ids of the player and of the enemy.</summary>
    const uint Own = 1, Foe = 2;

    /// <summary>Functions that create and remove armies and make them fight, as a server's messages would.</summary>
    const string Script = """
        local Armies = require 'Logic.Armies'
        World2D.InitHexgonMap(64, 64, 2.5)
        MapMgr.Instance:CreateMapArea()
        function Appear(owner, id, kind, x, z, count, hp)
            local figures = {}
            for i = 1, count do figures[i] = i end
            Armies.Appear {
                owner = owner, id = id, side = owner - 1, guild = owner, kind = kind,
                x = x, z = z, facing = { owner == 1 and 1 or -1, 0 }, figures = figures, hp = hp
            }
        end
        function Clear() Armies.Clear() end
        function Fight(owner, id) Armies.Fight(owner, id, 3 - owner, id) end
        """;

    /// <summary>Each army with the one that it attacks.</summary>
    readonly List<(BaseUnit Army, BaseUnit Target)> pairs = [];
    SampleGame sample = null!;

    /// <summary>Number of frames since the start.</summary>
    int turn;

    /// <summary>
    /// Compares the cost of a figure in both battles, and reports a fault when the ratio is above the limit. The second battle is then
    /// measured further.
    /// </summary>
    [GlobalSetup]
    public void SetUp()
    {
        Start();
        // These are ids in the sample's table of armies, where 2 is the tank.
        var tankCost = Fight([2]);
        var anyKindCost = Fight([1, 2, 3, 6, 7, 8]);
        Console.WriteLine($"// {tankCost:0.0} us for a tank, {anyKindCost:0.0} us for a figure of any kind");
        var ratio = anyKindCost / tankCost;
        if (ratio > MaxCostRatio) ReportFault($"A figure of any kind costs {ratio:0.0} times as much as a tank.");
    }

    /// <summary>Ends the game, so that the next benchmark can start its own.</summary>
    [GlobalCleanup]
    public void CleanUp()
    {
        LuaMgr.Running!.Close();
        Scenes.Clear();
        EntityAdminUtil.Running = null;
        ResourcesMgr.Forget();
        ResourcePathMgr.Forget();
        sample.Dispose();
    }

    /// <summary>Runs one frame of the battle. Each figure hits an enemy once a second.</summary>
    [Benchmark]
    public void Frame()
    {
        turn++;
        for (var i = 0; i < pairs.Count; i++)
        {
            // Each army shoots in every third frame, with one of its ten figures after the other. At 30 frames per second, this makes one
            // shot per figure and second.
            if ((turn + i) % 3 != 0) continue;
            var (army, target) = pairs[i];
            var figure = (uint)(turn / 3 % FiguresPerArmy) + 1;
            if (MapUnitUtil.GetInstancedCombatById(army.ownerId, army.uniqueId, figure) is not { } shooter) continue;
            if (MapUnitUtil.GetInstancedCombatById(target.ownerId, target.uniqueId, figure) is not { } victim) continue;
            army.AttackSwitchTarget(figure, target.ownerId, target.uniqueId, figure);
            army.AddBattleDamage(
                figure, shooter.MainWeapon.m_data.id, target.ownerId, target.uniqueId, figure,
                targetHp: victim.LogicHp - 1, aoeDamage: 0, isKill: false, isBreakDown: false, aoeDeathIds: null);
        }
        GameLoop.Step(Step);
    }

    /// <summary>Starts the game with the sample's scripts, but without its screens and map.</summary>
    void Start()
    {
        sample = new();
        Log.Output = null;
        MainThread.Claim();
        Clock.Stepped = true;
        sample.Install();
        Scenes.Clear();
        var game = new GameObject("game");
        foreach (var name in (string[])["Main Camera", "3D UI Root", "MapObjRoot", "World"])
            new GameObject(name).Transform.SetParent(game.Transform);
        game.Transform.Find("Main Camera")!.Object.Add<Camera>(static camera => camera.IsMain = true);
        game.Transform.Find("World")!.Object.Add<World2D>();
        game.Add<MainLoopDebugEnvironment>();
        MapMgr.Instance.Init(game.Transform);
        var isUp = false;
        LuaMgr.OnLuaManagerInited = () => isUp = true;
        while (!isUp) GameLoop.Step(Step);
        // The benchmark has no server, so do not wait for network data in each frame.
        ConstantDefine.pollReadWaitTime = 0;

        LuaMgr.Running!.luaState!.RunText(Script, "battle");
    }

    /// <summary>
    /// Fights a battle between armies of these kinds. Once the battle has settled, returns the median time of a frame divided by the number
    /// of figures, in microseconds.
    /// </summary>
    double Fight(uint[] kinds)
    {
        CallScript("Clear");
        pairs.Clear();
        for (uint id = 1; id <= Armies / 2; id++)
        {
            var kind = kinds[id % kinds.Length];
            var z = (id - Armies / 4f) * 9f;
            CallScript("Appear", Own, id, kind, -10f, z, FiguresPerArmy, 1_000_000);
            CallScript("Appear", Foe, id, kind, 10f, z, FiguresPerArmy, 1_000_000);
            var own = MapUnitUtil.GetUnit(Own, id)!;
            var foe = MapUnitUtil.GetUnit(Foe, id)!;
            pairs.AddRange([(own, foe), (foe, own)]);
        }
        for (uint id = 1; id <= Armies / 2; id++)
        {
            CallScript("Fight", Own, id);
            CallScript("Fight", Foe, id);
        }
        for (var i = 0; i < SettlingFrames; i++) Frame();

        var framesWithGarbage = 0;
        var times = new TimeSpan[WatchedFrames];
        for (var i = 0; i < WatchedFrames; i++)
        {
            var bytesBefore = GC.GetAllocatedBytesForCurrentThread();
            var start = Stopwatch.GetTimestamp();
            Frame();
            times[i] = Stopwatch.GetElapsedTime(start);
            if (GC.GetAllocatedBytesForCurrentThread() > bytesBefore) framesWithGarbage++;
        }
        if (framesWithGarbage > MaxGrowingFrames)
            ReportFault($"{framesWithGarbage} of {WatchedFrames} frames of a steady battle make garbage.");

        Array.Sort(times);
        var medianTime = times[WatchedFrames / 2].TotalMicroseconds;
        var figureCount = pairs.Sum(static pair => pair.Army._bindedCombatTroop!.m_units!.Sum(CountFigures));
        return medianTime / figureCount;
    }

    /// <summary>
    /// Prints a fault. An exception would skip <see cref="CleanUp"/>, so the game would stay open, and all further benchmarks would fail.
    /// </summary>
    static void ReportFault(string fault) => Console.WriteLine("// Fault: " + fault);

    /// <summary>Counts a figure together with its crew and its truck.</summary>
    static int CountFigures(InstancedCombatUnit unit)
    {
        var crewCount = unit.attachedInstancedCombatUnit?.Count ?? 0;
        var truckCount = unit is InstancedTowedArtillery { m_towTruck: not null } ? 1 : 0;
        return 1 + crewCount + truckCount;
    }

    /// <summary>Calls a global function of the scripts.</summary>
    static void CallScript(string function, params ReadOnlySpan<object> values)
    {
        var arguments = values.ToArray().Select(static value => Convert.ToString(value, CultureInfo.InvariantCulture));
        var call = $"{function}({string.Join(", ", arguments)})";
        LuaMgr.Running!.luaState!.RunText(call, function);
    }
}
