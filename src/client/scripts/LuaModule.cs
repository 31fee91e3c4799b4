using Trelm.Foundation;

namespace Trelm.Scripts;

/// <summary>The running scripts as panels and behaviours see them.</summary>
public sealed class LuaModule
{
    LuaTable? profiler;

    public LuaModule(LuaState state)
    {
        State = state;
        Instance = this;
    }

    /// <summary>That of the scripts that run; null while none do.</summary>
    public static LuaModule? Instance { get => field is { State.IsOpen: true } ? field : null; private set; }

    public LuaState State { get; }

    public static string GetScriptPath(string relativePath)
    {
        var path = $"{LuaConst.luaDir}/{relativePath}".Replace('\\', '/');
        return path.EndsWith(".lua", StringComparison.Ordinal) ? path : path + ".lua";
    }

    public void CallScript(string path) => State.Run(path);

    /// <summary>Runs a script and gives its first result.</summary>
    public T CallScript<T>(string path) => State.Run<T>(path);

    /// <summary>Calls a global function by its path, such as "ui.panels.Open".</summary>
    public void CallFunction(string name, params ReadOnlySpan<object?> arguments)
    {
        using var function = State.Globals.FindFunction(name);
        if (function is null) DebugUtil.LogW("Lua not exist function path：" + name);
        else function.CallWith(arguments);
    }

    public void LuaGC() => State.CollectGarbage();

    /// <summary>Starts the scripts' own profiler.</summary>
    public void AttachProfiler()
    {
        profiler ??= State.RunText<LuaTable>("return require 'ZorabEngine.Profiler'");
        using var start = profiler.GetFunction("start");
        LuaFunctionCallUtil.Call(start, profiler);
    }

    public void DetachProfiler()
    {
        if (profiler is null) return;
        using (var stop = profiler.GetFunction("stop")) LuaFunctionCallUtil.Call(stop, profiler);
        profiler.Dispose();
        profiler = null;
    }
}
