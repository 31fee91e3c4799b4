using Trelm.Content;
using Trelm.UI;

namespace Trelm.Scripts;

/// <summary>
/// Starts and stops the scripts, which contain the screens and most rules of the game. Every start makes a new Lua state.
/// </summary>
public sealed partial class LuaMgr
{
    static readonly string[] bundles =
    [
        "lua.zorab3d", "lua_cjson.zorab3d", "lua_ecs.zorab3d", "lua_logic.zorab3d", "lua_lpeg.zorab3d", "lua_lua-pb.zorab3d",
        "lua_gamedata.zorab3d", "lua_misc.zorab3d", "lua_protobuf.zorab3d", "lua_protos.zorab3d", "lua_socket.zorab3d",
        "lua_system.zorab3d", "lua_zorabengine.zorab3d", "lua_utils.zorab3d",
    ];

    /// <summary>Path of the <see cref="LuaCodebase"/>, which lists the scripts that get an empty table at the start.</summary>
    const string CodebasePath = "assets/tRelm/data/luacodebase.asset";

    /// <summary>Calls the scripts in every frame. Null while no scripts run.</summary>
    LuaLooper? loop;

    /// <summary>The loader of the current start, or null after a failed start and while the scripts are closed.</summary>
    LuaLoader? _luaResLoader;

    static LuaMgr() => App.RunEnded += static () => OnLuaManagerInited = OnStartFailed = null;

    /// <summary>
    /// True to create an empty global table for each script in the <see cref="LuaCodebase"/> at the start. This is off by default.
    /// </summary>
    public bool enablePrecompile { get; set; }

    /// <summary>Called when the scripts are running. The end of the game clears it, so set it again before the next start.</summary>
    public static Action? OnLuaManagerInited { get; set; }

    /// <summary>The scripts of the running game, or null before the main scene is loaded.</summary>
    public static LuaMgr? Running { get; set; }

    /// <summary>Raised after the scripts have closed. Everything that remains has to drop its references to script functions.</summary>
    public static event Action? Closed;

    /// <summary>
    /// Called during the start, after the scripts have set up their environment and before they make their tables. Passes them objects from
    /// parts of the client on which the code in this folder must not depend.
    /// </summary>
    public Action? Binding { get; set; }

    /// <summary>Called when the scripts cannot start. The reason is in the log.</summary>
    public static Action? OnStartFailed { get; set; }

    /// <summary>The Lua state of the scripts. Null before the first start, and while they are being restarted.</summary>
    public LuaState? luaState { get; internal set; }

    /// <summary>True when the entry script has set up the environment and the tables of the scripts.</summary>
    public bool inited { get; private set; }

    /// <summary>Runs single scripts and functions. Null while no scripts run.</summary>
    public LuaModule? LuaModule { get; private set; }

    /// <summary>Closes the running scripts and starts them again. This returns before they have started.</summary>
    public void Start(Component mainLoop)
    {
        inited = false;
        ClearCachedLuaReferences();
        Close();
        var loader = _luaResLoader = new();
        // Without bundles, the scripts are single files, which are read when they are needed. Nothing has to be loaded before the start.
        if (!loader.beZip)
        {
            LuaInitProcess(loader, mainLoop);
            return;
        }
        // If the scripts are started again in the meantime, that start uses a loader of its own. Ignore the results of this one then.
        loader.OnLoadCompleteEvent = () =>
        {
            if (loader == _luaResLoader) LuaInitProcess(loader, mainLoop);
        };
        loader.OnLoadFailedEvent = () =>
        {
            if (loader != _luaResLoader) return;
            // Drop the loader, so that further missing bundles don't report the failure again.
            _luaResLoader = null;
            OnStartFailed?.Invoke();
        };
        foreach (var bundle in bundles) loader.AddBundleAsync(bundle);
    }

    /// <summary>Closes the Lua state, and removes all references to its functions from the rest of the client.</summary>
    public void Close()
    {
        if (loop.IsAlive())
        {
            loop.Stop();
            EngineObject.Destroy(loop);
        }
        loop = null;
        LuaModule = null;
        _luaResLoader = null;
        if (luaState is not { } closing) return;
        closing.Dispose();
        luaState = null;
        Unbind();
    }

    public void TryCollectMemoryImmediately() => CallEntryScript("CollectMemoryImmediately");
    public void AttachProfiler() => LuaModule?.AttachProfiler();
    public void DetachProfiler() => LuaModule?.DetachProfiler();

    /// <summary>Runs a hot fix, whose hash the caller has checked, and passes the table that it returns to the scripts.</summary>
    public void InstallHotfix(string chunk)
    {
        if (luaState is not { } state)
            throw new InvalidOperationException("The hot fix cannot be installed, because no scripts are running.");
        using var fixes = state.RunText<LuaTable>(chunk, "LuaHotfix");
        using var install = state.Globals.GetFunction("SetLuaHotfixMgr")
            ?? throw new InvalidOperationException("The hot fix needs the function SetLuaHotfixMgr, which the scripts do not define.");
        install.Call(fixes);
    }

    /// <summary>Removes the references to script functions from everything that remains when the scripts close.</summary>
    static void Unbind()
    {
        // Cookie keeps the values of the scripts when they are restarted. Functions and tables of the closed scripts must not stay there.
        Cookie.RemoveScriptReferences();
        Closed?.Invoke();
        foreach (var control in Scenes.FindAll<IUIEventFuncRef>(includeInactive: true))
        {
            control.EventFuncIds = null;
            control.DisposeFunc = null;
        }
    }

    /// <summary>Called when the script bundles have been read: starts the scripts.</summary>
    void LuaInitProcess(LuaLoader loader, Component mainLoop) => RunStartStep(() => StartScripts(loader, mainLoop));

    /// <summary>Runs a step of the start. If it throws an exception, also calls <see cref="OnStartFailed"/>.</summary>
    static void RunStartStep(Action step)
    {
        try { step(); }
        catch
        {
            OnStartFailed?.Invoke();
            throw;
        }
    }

    /// <summary>Makes a new Lua state in which scripts can use all marked classes of the client.</summary>
    internal LuaState Open(LuaFileLoader? loader = null)
    {
        luaState = new(loader);
        ScriptBindings.Register(luaState.Classes);
        return luaState;
    }

    /// <summary>Makes the Lua state and runs the entry script, whose set-up functions are called one after the other.</summary>
    void StartScripts(LuaLoader loader, Component mainLoop)
    {
        var state = Open(loader);
        loader.SearchPaths.Add(LuaConst.luaDir + "/?");
        LuaModule = new(state);
        state.Run("LuaMainLoop");
        CallEntryScript("SetupZorabEnvironment", mainLoop.Object, LuaPlatformUtil.GetCurPlatform());
        // Start to wait before the set-up is complete. Otherwise, the wait would already be over, and OnReady() would run within this call.
        mainLoop.Run(WaitUntilReady());
        CallEntryScript("InitLuaEnvironment");
        // Pass objects of other parts of the client to the scripts, which may use them from the next step on.
        Binding?.Invoke();
        CallEntryScript("InitLuaTable");
        inited = true;
        // In spite of its name, this option only creates tables and compiles nothing.
        if (enablePrecompile) MakeEmptyTables(state);

        // Calls OnReady() in the first frame after the set-up. So Start() always returns before the scripts are ready, even if no bundle
        // has to be loaded.
        IEnumerator<Wait> WaitUntilReady()
        {
            while (!inited) yield return Wait.Frame;
            if (luaState == state) RunStartStep(() => OnReady(mainLoop, state));
        }
    }

    /// <summary>
    /// Creates an empty global table for each script that the <see cref="LuaCodebase"/> lists. Not used at present, because nothing sets
    /// <see cref="enablePrecompile"/>.
    /// </summary>
    static void MakeEmptyTables(LuaState state)
    {
        if (ResourcesMgr.Instance.Load<LuaCodebase>(CodebasePath, autoRef: true) is not { } codebase) return;
        foreach (var name in codebase.scripts)
        {
            using var table = state.NewTable();
            state.Globals.Set(name, table);
        }
        ResourcesMgr.Instance.Unload(codebase);
    }

    /// <summary>Called in the frame after the set-up: starts to call the scripts in every frame, and reports that they run.</summary>
    void OnReady(Component mainLoop, LuaState state)
    {
        loop = mainLoop.Object.Add<LuaLooper>();
        loop.Begin(state);
        CallEntryScript("OnInitComplete");
        if (!VersionConst.NeedVersionUpdate()) CallEntryScript("ShowLogin");
        OnLuaManagerInited?.Invoke();
    }

    /// <summary>Calls a function of the entry script. These functions are needed only once in each start, so they are not kept.</summary>
    internal void CallEntryScript(string function)
    {
        using var found = luaMainLoop?.GetFunction(function);
        LuaFunctionCallUtil.Call(found);
    }

    /// <inheritdoc cref="CallEntryScript(string)"/>
    internal void CallEntryScript<T>(string function, T argument)
    {
        using var found = luaMainLoop?.GetFunction(function);
        LuaFunctionCallUtil.Call(found, argument);
    }

    /// <inheritdoc cref="CallEntryScript(string)"/>
    internal void CallEntryScript<T1, T2>(string function, T1 first, T2 second)
    {
        using var found = luaMainLoop?.GetFunction(function);
        LuaFunctionCallUtil.Call(found, first, second);
    }

    /// <inheritdoc cref="CallEntryScript(string)"/>
    internal void CallEntryScript<T1, T2, T3>(string function, T1 first, T2 second, T3 third)
    {
        using var found = luaMainLoop?.GetFunction(function);
        LuaFunctionCallUtil.Call(found, first, second, third);
    }
}
