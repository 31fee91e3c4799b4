using Trelm.Map;

namespace Trelm.Benchmarks.Map;

/// <summary>
/// Measures calls from scripts to the functions for hexagons. The baseline is an empty native function; the others may take four times as
/// long.
/// </summary>
public unsafe class HexagonCalls
{
    const int Calls = 10_000;

    LuaState lua = null!;
    LuaFunction empty = null!, count = null!, neighbour = null!, distance = null!, position = null!;

    /// <summary>Makes a script function for each kind of call.</summary>
    [GlobalSetup]
    public void Open()
    {
        lua = new();
        Trelm.ScriptBindings.Register(lua.Classes);
        NativeLua.lua_pushcclosure(lua.running, &Nothing, 0);
        lua.Globals.Set("empty", new LuaStack(lua.running).Get<LuaFunction>(1));
        NativeLua.lua_settop(lua.running, 0);
        var map = new HexagonMap();
        map.Init(range: new(600, 400), innerR: 2.5f);
        lua.Globals.Set("ly", map.transform);
        empty = Loop("local f = empty", "f(i, 3, 1)");
        count = Loop("local f = Hexagons.Hexagon.GetRangeCount", "f(i)");
        neighbour = Loop("local f = Hexagons.Hexagon.GetNeighbourROffset", "f(i, 3, 1)");
        distance = Loop(
            "local f, a, b = Hexagons.Hexagon.DistanceROffset, "
            + "Hexagons.Hexagon.GetNeighbourROffset(5, 5, 1), Hexagons.Hexagon.GetNeighbourROffset(9, 9, 1)",
            "f(a, b)");
        position = Loop("local f = Hexagons.Hexagon.ROffsetToWorld", "f(i, 3, ly)");
    }

    [GlobalCleanup] public void Close() => lua.Dispose();

    [Benchmark(Baseline = true, OperationsPerInvoke = Calls)] public void EmptyFunction() => empty.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void Count() => count.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void Neighbour() => neighbour.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void Distance() => distance.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void Position() => position.Call();

    [System.Runtime.InteropServices.UnmanagedCallersOnly(CallConvs = [typeof(System.Runtime.CompilerServices.CallConvCdecl)])]
    static int Nothing(nint L) => 0;

    /// <summary>Makes a script function that repeats some code, which can use the loop's counter i and the given local variables.</summary>
    LuaFunction Loop(string locals, string body) =>
        lua.RunText<LuaFunction>($"{locals} return function() for i = 1, {Calls} do {body} end end");
}
