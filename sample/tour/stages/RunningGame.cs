using Trelm.Battle;
using Trelm.Content;
using Trelm.Map;
using Trelm.Scripts;
using Trelm.Shell;

namespace Trelm.Sample.Tour;

/// <summary>
/// Runs the game's services and scripts for a scene, without a content update, login or server. The game ends together with the scene.
/// </summary>
sealed class RunningGame : MainLoopDebugEnvironment
{
    /// <summary>The scripts of the scene. They run in this order once the game's own scripts have started.</summary>
    public TextAsset[] scripts = [];

    /// <summary>
    /// The part of the scene that needs the game. It is activated once the game has started, and destroyed before the game ends.
    /// </summary>
    public GameObject? stage;

    /// <summary>Starts the game for this scene only: loading another scene ends it.</summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        Object.SurvivesLoads = false;
        MapMgr.Instance.Init(Transform);
        LuaMgr.OnLuaManagerInited = Begin;
    }

    /// <summary>Ends the game, and resets everything that would otherwise be left over for the next scene.</summary>
    protected override void OnDestroyed()
    {
        if (stage.IsAlive()) DestroyNow(stage);
        base.OnDestroyed();
        // These services are static and would keep their state. Reset them, because the next scene may start the game again.
        UiModuleMgr.Instance.ClearLoadPanels();
        UiModuleMgr.Instance.ClearPanelNames();
        UiModuleMgr.Instance.ClearDelayClosePanels();
        EntityAdminUtil.Running = null;
        ShaderMgr.Instance.Reset();
        ResourcesMgr.Forget();
        ResourcePathMgr.Forget();
    }

    /// <summary>
    /// Runs the scripts of the scene and activates the part that needs the game. Called when the game's scripts have started.
    /// </summary>
    void Begin()
    {
        foreach (var script in scripts) LiveEntityAdmin.luaMgr.luaState!.RunText(script.Text, script.Name);
        if (stage.IsAlive()) stage.SetActive(true);
    }

    // Hides the console for developers, which the base class would draw.
    protected override void Draw() { }
}
