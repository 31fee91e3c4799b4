using System.Diagnostics;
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
    const int Armies = 50, Figures = 10, Settling = 1800, Watched = 600;

    /// <summary>
    /// How many of the watched frames may allocate memory. Now and then more happens at once than ever before, and the pools have to grow.
    /// </summary>
    const int Growing = 20;

    const float Step = 1f / 30f;
    const double Dearer = 1.5;
    const uint Own = 1, Foe = 2;

    const string Script = """
        local Armies = require 'Logic.Armies'
        World2D.InitHexgonMap(64, 64, 2.5)
        MapMgr.Instance:CreateMapArea()
        function Appear(owner, id, kind, x, z, count, hp)
            local figures = {}
            for i = 1, count do figures[i] = i end
            Armies.Appear { owner = owner, id = id, side = owner - 1, guild = owner, kind = kind, x = x, z = z, facing = { owner == 1 and 1 or -1, 0 }, figures = figures, hp = hp }
        end
        function Clear() Armies.Clear() end
        function Fight(owner, id) Armies.Fight(owner, id, 3 - owner, id) end
        """;

    readonly List<(BaseUnit Army, BaseUnit Target)> pairs = [];
    SampleGame sample = null!;
    int turn;

    [GlobalSetup]
    public void SetUp()
    {
        Start();
        var tanks = Fight([2]);
        var all = Fight([1, 2, 3, 6, 7, 8]);
        Console.WriteLine($"// {tanks:0.0} us for a tank, {all:0.0} us for a figure of any kind");
        if (all > tanks * Dearer) throw new InvalidOperationException($"A figure of any kind costs {all / tanks:0.0} times as much as a tank.");
    }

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
            if ((turn + i) % 3 != 0) continue;
            var (army, target) = pairs[i];
            var figure = (uint)(turn / 3 % Figures) + 1;
            if (MapUnitUtil.GetInstancedCombatById(army.ownerId, army.uniqueId, figure) is not { } shooter
                || MapUnitUtil.GetInstancedCombatById(target.ownerId, target.uniqueId, figure) is not { } victim) continue;
            army.AttackSwitchTarget(figure, target.ownerId, target.uniqueId, figure);
            army.AddBattleDamage(figure, shooter.MainWeapon.m_data.id, target.ownerId, target.uniqueId, figure, victim.LogicHp - 1, 0, isKill: false, isBreakDown: false, null);
        }
        GameLoop.Step(Step);
    }

    void Start()
    {
        sample = new();
        Log.Output = null;
        MainThread.Claim();
        Clock.Stepped = true;
        sample.Install();
        Scenes.Clear();
        var game = new GameObject("game");
        foreach (var name in (string[])["Main Camera", "3D UI Root", "MapObjRoot", "World"]) new GameObject(name).Transform.SetParent(game.Transform);
        game.Transform.Find("Main Camera")!.Object.Add<Camera>(static camera => camera.IsMain = true);
        game.Transform.Find("World")!.Object.Add<World2D>();
        game.Add<MainLoopDebugEnvironment>();
        MapMgr.Instance.Init(game.Transform);
        var isUp = false;
        LuaMgr.OnLuaManagerInited = () => isUp = true;
        while (!isUp) GameLoop.Step(Step);
        ConstantDefine.pollReadWaitTime = 0;

        LuaMgr.Running!.luaState!.RunText(Script, "battle");
    }

    /// <summary>
    /// Fights a battle between armies of these kinds. Once the battle has settled, returns the median time of a frame divided by the number
    /// of figures, in microseconds.
    /// </summary>
    double Fight(uint[] kinds)
    {
        Tell("Clear");
        pairs.Clear();
        for (uint id = 1; id <= Armies / 2; id++)
        {
            var kind = kinds[id % kinds.Length];
            var z = (id - Armies / 4f) * 9f;
            Tell("Appear", Own, id, kind, -10f, z, Figures, 1_000_000);
            Tell("Appear", Foe, id, kind, 10f, z, Figures, 1_000_000);
            var (own, foe) = (MapUnitUtil.GetUnit(Own, id)!, MapUnitUtil.GetUnit(Foe, id)!);
            pairs.AddRange([(own, foe), (foe, own)]);
        }
        for (uint id = 1; id <= Armies / 2; id++)
        {
            Tell("Fight", Own, id);
            Tell("Fight", Foe, id);
        }
        for (var i = 0; i < Settling; i++) Frame();
        var wasteful = 0;
        var times = new TimeSpan[Watched];
        for (var i = 0; i < Watched; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            var start = Stopwatch.GetTimestamp();
            Frame();
            times[i] = Stopwatch.GetElapsedTime(start);
            if (GC.GetAllocatedBytesForCurrentThread() > before) wasteful++;
        }
        if (wasteful > Growing) throw new InvalidOperationException($"{wasteful} of {Watched} frames of a steady battle make garbage.");
        Array.Sort(times);
        return times[Watched / 2].TotalMicroseconds / pairs.Sum(static pair => pair.Army._bindedCombatTroop!.m_units!.Sum(FiguresOf));
    }

    static int FiguresOf(InstancedCombatUnit unit) => 1 + (unit.attachedInstancedCombatUnit?.Count ?? 0) + (unit is InstancedTowedArtillery { m_towTruck: not null } ? 1 : 0);

    static void Tell(string function, params ReadOnlySpan<object> values)
    {
        var call = $"{function}({string.Join(", ", values.ToArray().Select(static value => Convert.ToString(value, System.Globalization.CultureInfo.InvariantCulture)))})";
        LuaMgr.Running!.luaState!.RunText(call, function);
    }
}
