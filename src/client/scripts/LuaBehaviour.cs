using Trelm.Foundation;

namespace Trelm.Scripts;

/// <summary>A component whose behaviour is a script: its table hears of the steps of the component's life.</summary>
public class LuaBehaviour : GameBehaviour
{
    [Exposed] public string LuaPath = "";

    /// <summary>Handed to the script's OnInit where there is any.</summary>
    [Exposed] public List<string> userData = [];

    LuaExporter? _luaExporter;

    /// <summary>The object's behaviour with this script, added where it has none.</summary>
    [Exposed] public static LuaBehaviour Create(GameObject attach, string? luaPath) => Create<LuaBehaviour>(attach, luaPath ?? "");

    [Exposed]
    public void OnInit()
    {
        if (_luaExporter is not null) return;
        _luaExporter = new(LuaPath, this);
        _luaExporter.InitScript();
    }

    [Exposed]
    public LuaTable? GetLuaTable()
    {
        OnInit();
        return _luaExporter!.InitScript();
    }

    public void TriggerLuaEvent(string name)
    {
        if (LuaPath.Length > 0 && _luaExporter?.GetLuaTable(initIfNotExist: false) is { } table) _luaExporter.CallFunction(name, table);
        else DebugUtil.LogE("LuaBehaviour cannt found LuaPath:" + LuaPath);
    }

    private protected static T Create<T>(GameObject attach, string luaPath) where T : LuaBehaviour, new()
    {
        foreach (var component in attach.Components)
            if (component is T behaviour && behaviour.LuaPath == luaPath) return behaviour;
        return attach.Add<T>(made => made.LuaPath = luaPath);
    }

    protected override void OnCreated()
    {
        if (LuaPath.Length > 0) OnInit();
    }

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

    protected override void OnDisabled() => Tell("OnDisable");
    protected override void OnDestroyed() => Tell("OnDestroy");

    /// <summary>Only a script that is loaded already hears of an end.</summary>
    void Tell(string function)
    {
        if (_luaExporter?.GetLuaTable(initIfNotExist: false) is { } table) _luaExporter.CallFunction(function, table);
    }
}
