namespace Trelm.Benchmarks;

/// <summary>
/// Measures calls from C# to a cached script function. The baseline calls the same function directly through Lua's C interface.
/// </summary>
public unsafe class HostToScript
{
    /// <summary>Number of calls in one measurement.</summary>
    const int Calls = 1_000;

    LuaState lua = null!;
    LuaFunction function = null!;

    [GlobalSetup]
    public void Open()
    {
        lua = new LuaState();
        function = lua.RunText<LuaFunction>("return function(a, b, c) return a + b + c end");
    }

    [GlobalCleanup]
    public void Close() => lua.Dispose();

    /// <summary>Calls the script function directly: pushes the function and its arguments, calls it, and reads the result.</summary>
    [Benchmark(Baseline = true, OperationsPerInvoke = Calls)]
    public double BareProtectedCall()
    {
        var L = lua.running;
        var id = function.Id;
        var sum = 0.0;
        for (var i = 0; i < Calls; i++)
        {
            NativeLua.lua_rawgeti(L, NativeLua.Registry, id);
            NativeLua.lua_pushnumber(L, 1);
            NativeLua.lua_pushnumber(L, 2);
            NativeLua.lua_pushnumber(L, i);
            // The function has three arguments and one result. There is no error handler.
            NativeLua.lua_pcall(L, 3, 1, 0);
            sum += NativeLua.lua_tonumberx(L, -1, null);
            // Remove the result from the stack.
            NativeLua.lua_settop(L, -2);
        }
        return sum;
    }

    [Benchmark(OperationsPerInvoke = Calls)]
    public double CachedFunction()
    {
        var sum = 0.0;
        for (var i = 0; i < Calls; i++) sum += function.Invoke<int, double, int, double>(1, 2, i);
        return sum;
    }

    [Benchmark(OperationsPerInvoke = Calls)]
    public void CachedFunctionWithoutResult()
    {
        for (var i = 0; i < Calls; i++) function.Call(1, 2, i);
    }
}
