using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using NLua;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures calls from scripts to C#: through the engine's bindings and through the library NLua. The baseline is an empty native function.
/// </summary>
public unsafe class ScriptToHost
{
    /// <summary>Number of calls in one measurement.</summary>
    const int Calls = 10_000;

    /// <summary>Flags of dlopen: resolve all functions at once, and prefer those of the library itself.</summary>
    const int Now = 0x2, DeepBind = 0x8;

    LuaState lua = null!;
    Lua nlua = null!;
    Engine.LuaFunction empty = null!, statics = null!, method = null!, getter = null!, setter = null!;
    Engine.LuaFunction vector = null!, text = null!, target = null!;
    NLua.LuaFunction nluaStatic = null!, nluaMethod = null!, nluaGetter = null!;

    /// <summary>Makes a script function for each kind of call, in the engine's Lua and in NLua.</summary>
    [GlobalSetup]
    public void Open()
    {
        lua = new LuaState();
        ScriptBindings.Register(lua.Classes);
        NativeLua.lua_pushcclosure(lua.running, &Nothing, 0);
        lua.Globals.Set("empty", new LuaStack(lua.running).Get<Engine.LuaFunction>(1));
        NativeLua.lua_settop(lua.running, 0);
        lua.RunText("unit = ScriptedUnit.New() unit.Target = unit v = Vector3.New(1, 2, 3)");
        empty = Loop("local f = empty", "f(1, i)");
        statics = Loop("local f = ScriptedUnit.Add", "f(1, i)");
        method = Loop("local u = unit", "u:Distance(i)");
        getter = Loop("local u = unit", "local x = u.Health");
        setter = Loop("local u = unit", "u.Health = i");
        vector = Loop("local u, v = unit, v", "u:Move(v)");
        text = Loop("local u = unit", "local x = u.Name");
        target = Loop("local u = unit", "local x = u.Target");

        // Load NLua's own Lua library first and bind it to its own functions. Otherwise it would call LuaJIT's functions of the same names.
        dlopen(Path.Combine(AppContext.BaseDirectory, "liblua54.so"), Now | DeepBind);
        nlua = new Lua();
        nlua["unit"] = new ScriptedUnit();
        nlua.RegisterFunction("Add", typeof(ScriptedUnit).GetMethod(nameof(ScriptedUnit.Add)));
        nluaStatic = NLuaLoop("Add(1, i)");
        nluaMethod = NLuaLoop("unit:Distance(i)");
        nluaGetter = NLuaLoop("local x = unit.Health");
    }

    [GlobalCleanup]
    public void Close()
    {
        lua.Dispose();
        nlua.Dispose();
    }

    [Benchmark(Baseline = true, OperationsPerInvoke = Calls)] public void EmptyFunction() => empty.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void StaticMethod() => statics.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void Method() => method.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void GetProperty() => getter.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void SetProperty() => setter.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void VectorInAndOut() => vector.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void GetText() => text.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void GetObject() => target.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void NLuaStaticMethod() => nluaStatic.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void NLuaMethod() => nluaMethod.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void NLuaGetProperty() => nluaGetter.Call();

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Nothing(nint L) => 0;

    [DllImport("libc")] static extern nint dlopen(string file, int flags);

    /// <summary>Makes a script function that runs a statement many times.</summary>
    /// <param name="locals">Statement that stores the needed values in local variables, which scripts read faster than global ones.</param>
    Engine.LuaFunction Loop(string locals, string body) =>
        lua.RunText<Engine.LuaFunction>($"{locals} return function() for i = 1, {Calls} do {body} end end");

    /// <summary>Makes a function that runs a statement many times in NLua.</summary>
    NLua.LuaFunction NLuaLoop(string body) =>
        (NLua.LuaFunction)nlua.DoString($"return function() for i = 1, {Calls} do {body} end end")[0];
}
