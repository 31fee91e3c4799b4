using Trelm.Foundation;

namespace Trelm.Scripts;

/// <summary>
/// Loads the script of a component and fills its table: with the component itself, and with the controls that <see cref="UILuaOutlet"/>
/// lists.
/// </summary>
public sealed class LuaExporter(string luaPath, Component controller)
{
    /// <summary>The table that the script returned. It cannot be used any more after the Lua state has closed.</summary>
    LuaTable? _luaTable;

    /// <summary>The table that the script returned. Null until the script is loaded, and after the Lua state has closed.</summary>
    LuaTable? Table => _luaTable is { IsAlive: true } ? _luaTable : null;

    /// <summary>Returns the script's table. If the script is not loaded yet, loads it or returns null.</summary>
    public LuaTable? GetLuaTable(bool initIfNotExist) => initIfNotExist ? InitScript() : Table;

    /// <summary>Loads the script if this has not happened yet, and returns its table. Null if the script fails.</summary>
    public LuaTable? InitScript()
    {
        if (Table is { } existing) return existing;
        if (LuaModule.Instance is not { } module)
        {
            DebugUtil.LogW("please init LuaModule first!!");
            return null;
        }
        var name = luaPath[(luaPath.LastIndexOf('/') + 1)..];
        try { _luaTable = MakeInstance(module, name); }
        catch (LuaException exception) { Log.Exception(exception); }
        if (Table is not { } table)
        {
            DebugUtil.LogE($"Init UI Lua Script failed: {luaPath}");
            return null;
        }
        // Fill the table before OnInit is called, so that the script can use its controls there.
        if (controller.Get<UILuaOutlet>() is { } outlet)
        {
            using var view = module.State.NewTable();
            table.Set("View", view);
            foreach (var outletInfo in outlet.OutletInfos) Export(module.State, view, outletInfo);
        }
        table.Set("Controller", controller);
        table.Set("gameObject", controller.Object);
        table.Set("transform", controller.Transform);
        // Scripts need this name to close their own panel.
        table.Set("ltName", name);
        // The other controllers are windows. They call OnInit themselves when they are completely set up.
        if (controller is LuaBehaviour behaviour) CallOnInit(table, behaviour.userData);
        return table;
    }

    /// <summary>Calls a function of the script's table, if it has one with this name.</summary>
    public void CallFunction(string name, params ReadOnlySpan<object?> arguments)
    {
        using var function = Table?.GetFunction(name);
        function?.CallWith(arguments);
    }

    /// <summary>
    /// Runs the script and returns a table for this component. The script's table goes through the hot fix, which may replace functions in
    /// it. If it then has a function New, this makes an instance for the component; otherwise the table itself is used.
    /// </summary>
    LuaTable? MakeInstance(LuaModule module, string name)
    {
        using var script = module.CallScript<LuaTable?>(luaPath);
        if (script is null) return null;
        using var applyHotfix = module.State.Globals.GetFunction("LuaHotfixUi")
            ?? throw new InvalidOperationException("The scripts lack the function LuaHotfixUi, which every panel passes through.");
        var table = applyHotfix.Invoke<LuaTable, string, LuaTable?>(script, name);
        using var makeInstance = table?.GetFunction("New");
        if (makeInstance is null) return table;
        using (table) return makeInstance.Invoke<LuaTable, LuaTable?>(table!);
    }

    /// <summary>Puts the controls of an outlet into the table View: a single one directly, several as a list.</summary>
    static void Export(LuaState state, LuaTable view, UILuaOutlet.OutletInfo info)
    {
        if (info.Name.Length == 0 || info.Objects is not { } objects) return;
        if (info.ExportType == UILuaOutlet.ExportType.SingleObject)
        {
            if (objects.Length > 0) ExportVar(objects[0], view, info.Name);
            return;
        }
        using var list = state.NewTable();
        view.Set(info.Name, list);
        // Objects that have been destroyed leave their place in the list empty, so that the others keep their index.
        // Lists in Lua start with the index 1.
        for (var i = 0; i < objects.Length; i++) ExportArrayVar(objects[i], list, i + 1);
    }

    static void ExportVar(EngineObject? target, LuaTable view, string name)
    {
        if (target.IsAlive()) view.Set(name, target);
    }

    static void ExportArrayVar(EngineObject? target, LuaTable view, int index)
    {
        if (target.IsAlive()) view.Set(index, target);
    }

    /// <summary>Calls the script's function OnInit with its table, and with the component's user data if there is any.</summary>
    static void CallOnInit(LuaTable table, List<string> userData)
    {
        using var onInit = table.GetFunction("OnInit");
        if (userData.Count > 0) LuaFunctionCallUtil.Call(onInit, table, userData);
        else LuaFunctionCallUtil.Call(onInit, table);
    }
}
