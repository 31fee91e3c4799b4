using System.Diagnostics.CodeAnalysis;
using Trelm.Foundation;

namespace Trelm.Scripts;

/// <summary>
/// A component whose behaviour is defined by a script. The script returns a table. Its functions OnInit, OnEnable, Start, OnDisable and
/// OnDestroy are called when the component is created, enabled, started, disabled and destroyed, as far as the table has them.
/// </summary>
public class LuaBehaviour : GameBehaviour
{
    [Exposed, Serialised, AllowNull] public string LuaPath { get; set => field = value ?? ""; } = "";

    /// <summary>Passed to the script's function OnInit, if it is not empty.</summary>
    [Exposed, Serialised, AllowNull] public List<string> userData { get; set => field = value ?? []; } = [];

    /// <summary>Loads the script and calls its functions. Null until the script is first needed.</summary>
    LuaExporter? _luaExporter;

    /// <summary>Returns the component of the object that runs this script, and adds one if there is none.</summary>
    [Exposed] public static LuaBehaviour Create(GameObject attach, string? luaPath) => Create<LuaBehaviour>(attach, luaPath ?? "");

    /// <summary>Loads the script and calls its function OnInit, unless this has happened already.</summary>
    [Exposed]
    public void OnInit()
    {
        if (_luaExporter is not null) return;
        _luaExporter = new(LuaPath, this);
        _luaExporter.InitScript();
    }

    /// <summary>Returns the table of the script, and loads the script first if necessary. Returns null if the script fails.</summary>
    [Exposed]
    public LuaTable? GetLuaTable()
    {
        OnInit();
        return _luaExporter!.InitScript();
    }

    /// <summary>Calls a function of the script by its name. Logs an error when no script is loaded.</summary>
    public void TriggerLuaEvent(string name)
    {
        if (LuaPath.Length > 0 && _luaExporter?.GetLuaTable(initIfNotExist: false) is { } table) _luaExporter.CallFunction(name, table);
        else DebugUtil.LogE("LuaBehaviour cannt found LuaPath:" + LuaPath);
    }

    /// <summary>Returns the component of this type and with this script, and adds one if there is none.</summary>
    private protected static T Create<T>(GameObject attach, string luaPath) where T : LuaBehaviour, new()
    {
        foreach (var component in attach.Components)
            if (component is T behaviour && behaviour.LuaPath == luaPath) return behaviour;
        return attach.Add<T>(added => added.LuaPath = luaPath);
    }

    protected override void OnCreated()
    {
        if (LuaPath.Length > 0) OnInit();
    }

    /// <summary>Calls the script's function Start.</summary>
    protected override void OnStarted()
    {
        if (LuaPath.Length == 0)
        {
            DebugUtil.LogE("LuaBehaviour cannt found LuaPath：" + LuaPath);
            return;
        }
        if (GetLuaTable() is { } table) _luaExporter!.CallFunction("Start", table);
    }

    protected override void OnEnabled()
    {
        if (LuaPath.Length > 0 && GetLuaTable() is { } table) _luaExporter!.CallFunction("OnEnable", table);
        else DebugUtil.LogE("LuaBehaviour cannt found LuaPath:" + LuaPath);
    }

    protected override void OnDisabled() => CallIfLoaded("OnDisable");
    protected override void OnDestroyed() => CallIfLoaded("OnDestroy");

    /// <summary>Calls a function of the script, but only if the script is loaded already.</summary>
    void CallIfLoaded(string function)
    {
        if (_luaExporter?.GetLuaTable(initIfNotExist: false) is { } table) _luaExporter.CallFunction(function, table);
    }
}
