using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>Restarts the game, and tells the scripts when the application is paused, loses the focus or quits.</summary>
public sealed partial class MainLoop
{
    /// <summary>True while the scripts are loaded, so that events of the application can be passed on to them.</summary>
    bool HasScripts => LiveEntityAdmin is { luaMgr: { luaState: not null, luaMainLoop: not null } };

    /// <summary>
    /// Restarts the game. This first half clears the running game and shows the launch panels; <see cref="OnFrame"/> starts the second
    /// half, <see cref="DoRestartGame"/>, after a short delay.
    /// </summary>
    [Exposed]
    public void RestartGame()
    {
        // A repeated request also sets this time, and so delays the second half of the running restart.
        m_restartGameTime = Clock.GameTime;
        // The game is still starting. A restart would only lead to the same state, so ignore the request.
        if (isStarting) return;
        isStarting = true;
        NeedHandleHotfix = true;
        m_isRestartGame = true;
        VersionUpdateSystem.Instance?.DropLuaHotfix();
        // The player may have chosen another language in the settings since the last start.
        if (KeyValueStore.GetText(LanguageKey) is { Length: > 0 } language) VersionUpdateLanguage.currLang = language;
        CreatePreloadUI();
        if (m_PreloadPanel.IsAlive()) m_PreloadPanel.StageEvent(VersionUpdateStage.GetBackdoorInfo);
        CreateServiceUI();
        CreateLoadingUI();
        if (m_LoadingPanel.IsAlive()) m_LoadingPanel.OnRestartGame();
        // From now on, errors of the old scripts are only logged, so that they do not interrupt the restart.
        LiveEntityAdmin.luaMgr.luaState?.IsEnding = true;
        LiveEntityAdmin.netMgr.OnRestart();
        // Remove the handlers of the scripts. Listeners without script functions belong to the launch panels, which stay in use.
        foreach (var listener in Scenes.FindAll<UIEventListener>(includeInactive: true))
            if (listener.EventFuncIds is not null) listener.Clear();
        LiveEntityAdmin.OnRestartGame();
        LiveEntityAdmin.luaMgr.CallEntryScript("OnRestart");
        GameEvent.OnGameRestart?.Invoke();
    }

    /// <summary>Second half of a restart: loads the start scene and runs the content update, which starts the scripts again.</summary>
    void DoRestartGame()
    {
        SceneLoadMgr.LoadStartScene();
        MainCamMgr.Instance?.objActivationZone?.OnRestartGame();
        SetCamerasEnabled(false);
        ReStartVersionUpdate();
    }

    protected override void OnDestroyed()
    {
        LuaMgr.Closed -= RemoveScriptHandlers;
        if (Instance == this) Instance = null;
    }

    /// <summary>Tells the scripts that the game ends, and closes the connection to the game server.</summary>
    protected override void OnAppQuit()
    {
        if (!HasScripts) return;
        LiveEntityAdmin.luaMgr.luaState!.IsEnding = true;
        LuaFunctionCallUtil.Call(LiveEntityAdmin.luaMgr.LuaFuncOnApplicationQuit);
        DebugUtil.LogI("OnApplicationQuit Close Socket------------------------");
        LiveEntityAdmin.netMgr.Close();
    }

    protected override void OnAppPause(bool paused)
    {
        if (!HasScripts) return;
        LuaFunctionCallUtil.Call(LiveEntityAdmin.luaMgr.LuaFuncOnApplicationPause, paused);
        ScheduleNotifications(isAway: paused);
    }

    protected override void OnAppFocus(bool focused)
    {
        if (!HasScripts) return;
        LuaFunctionCallUtil.Call(LiveEntityAdmin.luaMgr.LuaFuncOnApplicationFocus, focused);
        ScheduleNotifications(isAway: !focused);
    }

    /// <summary>
    /// Lets the scripts schedule reminders when the player leaves the game, and removes them on return. Leaving can raise both a pause and
    /// a focus event, so the reminders are scheduled only for the first of them.
    /// </summary>
    void ScheduleNotifications(bool isAway)
    {
        if (isAway)
        {
            if (!localNotificationSent) LuaFunctionCallUtil.Call(LiveEntityAdmin.luaMgr.LuaFuncTrigEvtAddLocalNotification);
        }
        else
        {
            LuaAssistantPushUtil.ClearAllLocalNotification();
            LuaAssistantPushUtil.ClearAllDisplayNotification();
        }
        localNotificationSent = isAway;
    }
}
