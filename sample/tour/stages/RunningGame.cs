using Trelm.Battle;
using Trelm.Content;
using Trelm.Map;
using Trelm.Scripts;
using Trelm.Shell;

namespace Trelm.Sample.Tour;

/// <summary>The game behind a scene, without update, login and server: its services and scripts run as long as the scene stands.</summary>
sealed class RunningGame : MainLoopDebugEnvironment
{
    /// <summary>They run one after the other, once the scripts of the game are up.</summary>
    public TextAsset[] scripts = [];

    /// <summary>What needs the game: inactive until it is up, and gone before it.</summary>
    public GameObject? stage;

    protected override void OnCreated()
    {
        base.OnCreated();
        Object.SurvivesLoads = false;
        MapMgr.Instance.Init(Transform);
        LuaMgr.OnLuaManagerInited = Begin;
    }

    protected override void OnDestroyed()
    {
        if (stage.IsAlive()) DestroyNow(stage);
        base.OnDestroyed();
        UiModuleMgr.Instance.ClearLoadPanels();
        UiModuleMgr.Instance.ClearPanelNames();
        UiModuleMgr.Instance.ClearDelayClosePanels();
        EntityAdminUtil.Running = null;
        ShaderMgr.Instance.Reset();
        ResourcesMgr.Forget();
        ResourcePathMgr.Forget();
    }

    void Begin()
    {
        foreach (var script in scripts) LiveEntityAdmin.luaMgr.luaState!.RunText(script.Text, script.Name);
        if (stage.IsAlive()) stage.SetActive(true);
    }

    // the console of developers stays away
    protected override void Draw() { }
}
