using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>
/// Replaces <see cref="MainLoop"/> in scenes for developers: starts the scripts without login and content update, and shows a console for
/// Lua commands.
/// </summary>
public class MainLoopDebugEnvironment : ScriptConsole
{
    public static MainLoopDebugEnvironment? Instance { get; private set; }

    public EntityAdmin LiveEntityAdmin { get; private set; } = null!;
    public InstancedThread m_instancedThread { get; } = new();
    public bool NeedHandleHotfix = true;

    /// <inheritdoc cref="MainLoop.Invoke"/>
    public void Invoke(Action action, float delay) => MainLoop.Invoke(this, action, delay);

    /// <summary>
    /// Downloads the scripts' hot fix, even in a build without content updates. The hot fix runs only when the remote configuration
    /// contains its checksum.
    /// </summary>
    public void LuaHotfix()
    {
        var update = VersionUpdateSystem.Instance ?? Object.Add<VersionUpdateSystem>(added => added.Host = new UpdateHost());
        update.UpdateLuaHotfix();
    }

    /// <summary>Creates the services and starts the scripts.</summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        Object.SurvivesLoads = true;
        Instance = this;
        App.TargetFrameRate = 30;
        App.RunInBackground = true;
        DebugUtil.LogI("Game Start: " + MainLoop.SecondsSinceStart);
        PreInit();
        DebugUtil.LogI("Show Login UI: " + MainLoop.SecondsSinceStart);
        LateInit();
    }

    protected override void OnDestroyed()
    {
        LiveEntityAdmin.netMgr.tcpConc.Close();
        LiveEntityAdmin.luaMgr.Close();
        if (Instance == this) Instance = null;
    }

    protected override void OnFrame()
    {
        LiveEntityAdmin.Update(Clock.Delta);
        ResourcesMgr.Instance.Update();
        if (Input.BackPressed) AndroidHelper.OnBackPressed();
    }

    protected override void OnLateFrame() => m_instancedThread.MainThreadUpdate(Clock.Delta);

    /// <summary>Creates the services that the scripts need, without a content update.</summary>
    void PreInit()
    {
        App.SleepTimeout = App.NeverSleep;
        LiveEntityAdmin = new();
        EntityAdminUtil.Running = LiveEntityAdmin;
        EntityAdmin.UpdateWindows = static () => UiModuleMgr.Instance.Update();
        LiveEntityAdmin.Init();
        // The battle knows only the base types of its signs and sounds. Make the pools create the classes that show signs and play sounds.
        UI.BattleSigns.Register(LiveEntityAdmin.objCache);
        LiveEntityAdmin.objCache.RegisterCustomObjPool(new ObjPool<TroopSounds>(static () => new UI.TroopAudioMgr()));
        LayerDataMgr.Init();
        ShaderMgr.Instance.Init();
        DebugUtil.LogI("WarmUp: " + MainLoop.SecondsSinceStart);
    }

    /// <summary>Starts the sounds, the health bars and the scripts.</summary>
    void LateInit()
    {
        DebugUtil.LogI("LateInit: " + MainLoop.SecondsSinceStart);
        Object.GetOrAdd<UI.AudioManager>().Setup();
        Object.GetBelow<UI.HeadBarUpdateManager>(includeInactive: true)?.Init();
        var isPc = MovrinSDKUtil.IsPC();
        // These scenes have no account, so pass placeholders instead of its id and token.
        LuaMgr.OnLuaManagerInited = () =>
        {
            LuaFunctionCallUtil.Call(LiveEntityAdmin.luaMgr.LuaFuncOnVersionUpdateFinish, "appUid", "appToken", isPc);
            ShaderMgr.Instance.InitOthers();
        };
        LiveEntityAdmin.LateInit(this);
    }
}
