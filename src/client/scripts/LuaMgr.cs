using Trelm.Content;
using Trelm.UI;

namespace Trelm.Scripts;

/// <summary>Owns the Lua state: all rules and screens of the game run in it. It is replaced whole with every start.</summary>
public sealed partial class LuaMgr
{
    static readonly string[] bundles =
    [
        "lua.zorab3d", "lua_cjson.zorab3d", "lua_ecs.zorab3d", "lua_logic.zorab3d", "lua_lpeg.zorab3d", "lua_lua-pb.zorab3d", "lua_gamedata.zorab3d",
        "lua_misc.zorab3d", "lua_protobuf.zorab3d", "lua_protos.zorab3d", "lua_socket.zorab3d", "lua_system.zorab3d", "lua_zorabengine.zorab3d", "lua_utils.zorab3d",
    ];

    /// <summary>Lists the scripts that get their tables before they are asked for.</summary>
    const string CodebasePath = "assets/tRelm/data/luacodebase.asset";

    LuaLooper? loop;
    LuaLoader? _luaResLoader;

    static LuaMgr() => App.RunEnded += static () => OnLuaManagerInited = OnStartFailed = null;

    public bool enablePrecompile { get; set; }

    /// <summary>Called once the scripts are up; set before each start.</summary>
    public static Action? OnLuaManagerInited { get; set; }

    /// <summary>Those of the running game; none before the main scene is up.</summary>
    public static LuaMgr? Running { get; set; }

    /// <summary>The scripts have closed: who outlives them forgets their functions.</summary>
    public static event Action? Closed;

    /// <summary>Hands the scripts what stands above them, between their environment and their tables.</summary>
    public Action? Binding { get; set; }

    /// <summary>Called when the scripts cannot start; the log knows why.</summary>
    public static Action? OnStartFailed { get; set; }

    /// <summary>None before the first start, and while the scripts are being replaced.</summary>
    public LuaState? luaState { get; internal set; }

    /// <summary>The entry script's set-up has run.</summary>
    public bool inited { get; private set; }

    public LuaModule? LuaModule { get; private set; }

    /// <summary>Closes the scripts that run and starts them anew. Returns before they are up.</summary>
    public void Start(Component mainLoop)
    {
        inited = false;
        ClearCachedLuaReferences();
        Close();
        var loader = _luaResLoader = new();
        if (!loader.beZip)
        {
            LuaInitProcess(loader, mainLoop);
            return;
        }
        // a later start makes its own loader: what this one still brings is nobody's then
        loader.OnLoadCompleteEvent = () => { if (loader == _luaResLoader) LuaInitProcess(loader, mainLoop); };
        loader.OnLoadFailedEvent = () =>
        {
            if (loader != _luaResLoader) return;
            // the next bundle that fails must not disturb what follows from the first
            _luaResLoader = null;
            OnStartFailed?.Invoke();
        };
        foreach (var bundle in bundles) loader.AddBundleAsync(bundle);
    }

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

    public void TryCollectMemoryImmediately() => Tell("CollectMemoryImmediately");
    public void AttachProfiler() => LuaModule?.AttachProfiler();
    public void DetachProfiler() => LuaModule?.DetachProfiler();

    /// <summary>Runs a verified hot fix and hands the table that it returns to the scripts.</summary>
    public void InstallHotfix(string chunk)
    {
        if (luaState is not { } state) throw new InvalidOperationException("The hot fix came while no scripts run.");
        using var fixes = state.RunText<LuaTable>(chunk, "LuaHotfix");
        using var install = state.Globals.GetFunction("SetLuaHotfixMgr") ?? throw new InvalidOperationException("The scripts take no hot fixes.");
        install.Call(fixes);
    }

    /// <summary>What outlives the scripts forgets the functions that they had bound to it.</summary>
    static void Unbind()
    {
        Cookie.ForgetScripts();
        Closed?.Invoke();
        foreach (var control in Scenes.FindAll<IUIEventFuncRef>(includeInactive: true)) (control.EventFuncIds, control.DisposeFunc) = (null, null);
    }

    void LuaInitProcess(LuaLoader loader, Component mainLoop) => OrFail(() => Build(loader, mainLoop));

    /// <summary>Whoever waits for the scripts hears of an error in them.</summary>
    static void OrFail(Action step)
    {
        try { step(); }
        catch
        {
            OnStartFailed?.Invoke();
            throw;
        }
    }

    /// <summary>A new state that knows all the client's classes.</summary>
    internal LuaState Open(LuaFileLoader? loader = null)
    {
        luaState = new(loader);
        ScriptBindings.Register(luaState.Classes);
        return luaState;
    }

    void Build(LuaLoader loader, Component mainLoop)
    {
        var state = Open(loader);
        loader.SearchPaths.Add(LuaConst.luaDir + "/?");
        LuaModule = new(state);
        state.Run("LuaMainLoop");
        Tell("SetupZorabEnvironment", mainLoop.Object, LuaPlatformUtil.GetCurPlatform());
        mainLoop.Run(WaitUntilReady());
        Tell("InitLuaEnvironment");
        Binding?.Invoke();
        Tell("InitLuaTable");
        inited = true;
        if (enablePrecompile) PrepareTables(state);

        // the first look comes before the scripts are set up, so they hear of it a frame later at the earliest
        IEnumerator<Wait> WaitUntilReady()
        {
            while (!inited) yield return Wait.Frame;
            if (luaState == state) OrFail(() => OnReady(mainLoop, state));
        }
    }

    static void PrepareTables(LuaState state)
    {
        if (ResourcesMgr.Instance.Load<LuaCodebase>(CodebasePath, autoRef: true) is not { } codebase) return;
        foreach (var name in codebase.scripts)
        {
            using var table = state.NewTable();
            state.Globals.Set(name, table);
        }
        ResourcesMgr.Instance.Unload(codebase);
    }

    void OnReady(Component mainLoop, LuaState state)
    {
        loop = mainLoop.Object.Add<LuaLooper>();
        loop.Begin(state);
        Tell("OnInitComplete");
        if (!VersionConst.NeedVersionUpdate()) Tell("ShowLogin");
        OnLuaManagerInited?.Invoke();
    }

    /// <summary>Calls a function of the entry table that is needed once a start, and so not kept.</summary>
    internal void Tell(string function)
    {
        using var found = luaMainLoop?.GetFunction(function);
        LuaFunctionCallUtil.Call(found);
    }

    internal void Tell<T>(string function, T argument)
    {
        using var found = luaMainLoop?.GetFunction(function);
        LuaFunctionCallUtil.Call(found, argument);
    }

    internal void Tell<T1, T2>(string function, T1 first, T2 second)
    {
        using var found = luaMainLoop?.GetFunction(function);
        LuaFunctionCallUtil.Call(found, first, second);
    }

    internal void Tell<T1, T2, T3>(string function, T1 first, T2 second, T3 third)
    {
        using var found = luaMainLoop?.GetFunction(function);
        LuaFunctionCallUtil.Call(found, first, second, third);
    }
}
