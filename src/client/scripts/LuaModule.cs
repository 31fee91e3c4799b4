using Trelm.Foundation;

namespace Trelm.Scripts;

/// <summary>Gives panels and script components access to the running scripts.</summary>
public sealed class LuaModule
{
    /// <summary>The table of the scripts' profiler, or null while it is not running.</summary>
    LuaTable? profiler;

    public LuaModule(LuaState state)
    {
        State = state;
        Instance = this;
    }

    /// <summary>The module of the running scripts, or null if none are running.</summary>
    public static LuaModule? Instance { get => field is { State.IsOpen: true } ? field : null; private set; }

    public LuaState State { get; }

    /// <summary>Returns the path of a single script file, from its path in the folder of scripts.</summary>
    public static string GetScriptPath(string relativePath)
    {
        var path = $"{LuaConst.luaDir}/{relativePath}".Replace('\\', '/');
        return path.EndsWith(".lua", StringComparison.Ordinal) ? path : path + ".lua";
    }

    public void CallScript(string path) => State.Run(path);

    /// <summary>Runs a script and returns its first result.</summary>
    public T CallScript<T>(string path) => State.Run<T>(path);

    /// <summary>Calls a global script function by its path, such as "ui.panels.Open".</summary>
    public void CallFunction(string name, params ReadOnlySpan<object?> arguments)
    {
        using var function = State.Globals.FindFunction(name);
        if (function is null) DebugUtil.LogW("Lua not exist function path：" + name);
        else function.CallWith(arguments);
    }

    public void LuaGC() => State.CollectGarbage();

    /// <summary>Starts the profiler that is part of the scripts.</summary>
    public void AttachProfiler()
    {
        profiler ??= State.RunText<LuaTable>("return require 'ZorabEngine.Profiler'");
        using var start = profiler.GetFunction("start");
        LuaFunctionCallUtil.Call(start, profiler);
    }

    /// <summary>Stops the profiler, if it is running.</summary>
    public void DetachProfiler()
    {
        if (profiler is null) return;
        using (var stop = profiler.GetFunction("stop")) LuaFunctionCallUtil.Call(stop, profiler);
        profiler.Dispose();
        profiler = null;
    }
}
