using Trelm.Battle;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures scripts that ask for cached configuration records. The baseline is a call to a static method that only returns an object.
/// </summary>
public class ConfigurationRecords
{
    const int Calls = 10_000;

    readonly EntityAdmin admin = new();
    LuaFunction any = null!, army = null!, mesh = null!;

    /// <summary>Creates some configuration, and a script function that requests it again and again.</summary>
    [GlobalSetup]
    public void Open()
    {
        EntityAdminUtil.Running = admin;
        admin.Init();
        var lua = admin.luaMgr.luaState = new LuaState();
        Trelm.ScriptBindings.Register(lua.Classes);
        ScriptBindings.Register(lua.Classes);
        lua.RunText("DataCacheUtil.CreateArmyDataInfo(7, 1, 1, 1)");
        DataCacheUtil.InitMeshData(7, Color.White);
        any = Loop("ScriptedUnit.Find(7)");
        army = Loop("DataCacheUtil.TryGetArmyData(7)");
        mesh = Loop("DataCacheUtil.GetMeshData(7)");

        // The class is kept in a local variable, which scripts read faster than a global one.
        LuaFunction Loop(string call)
        {
            var className = call[..call.IndexOf('.')];
            return lua.RunText<LuaFunction>($"local {className} = {className} return function() for i = 1, {Calls} do {call} end end");
        }
    }

    [GlobalCleanup] public void Close() => admin.luaMgr.luaState!.Dispose();

    [Benchmark(Baseline = true, OperationsPerInvoke = Calls)] public void StaticCall() => any.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void Army() => army.Call();
    [Benchmark(OperationsPerInvoke = Calls)] public void Mesh() => mesh.Call();
}
