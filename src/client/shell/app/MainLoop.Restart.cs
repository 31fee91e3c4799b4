using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>
/// This part of the class restarts the game, and tells the scripts when the application is paused, loses the focus or quits.
/// </summary>
public sealed partial class MainLoop
{
    /// <summary>True while the scripts are loaded, so that events of the application can be passed on to them.</summary>
    bool HasScripts => LiveEntityAdmin is { luaMgr: { luaState: not null, luaMainLoop: not null } };

    /// <summary>
    /// Restarts the game. This method clears the running game and shows the launch panels. After a short delay, <see cref="OnFrame"/> calls
    /// <see cref="DoRestartGame"/>, which starts the new game.
    /// </summary>
    [Exposed]
    public void RestartGame()
    {
        // DoRestartGame() is called a short time after the last request. So a request during a restart postpones that call.
        m_restartGameTime = Clock.GameTime;
        // Such a request has no other effect, because the game is already starting.
        if (isStarting) return;
        isStarting = true;
        // The content update will run again. The preload panel listens to it only while this flag is set.
        NeedHandleHotfix = true;
        m_isRestartGame = true;
        // Stop the download of a hot fix that the old scripts have requested.
        VersionUpdateSystem.Instance?.DropLuaHotfix();
        // The player may have chosen another language in the settings since the last start.
        if (KeyValueStore.GetText(LanguageKey) is { Length: > 0 } language) VersionUpdateLanguage.currLang = language;

        // Show the launch panels. The update starts only in a moment, but the preload panel already shows the text of its first stage.
        CreatePreloadUI();
        if (m_PreloadPanel.IsAlive()) m_PreloadPanel.StageEvent(VersionUpdateStage.GetBackdoorInfo);
        CreateServiceUI();
        CreateLoadingUI();
        if (m_LoadingPanel.IsAlive()) m_LoadingPanel.OnRestartGame();

        // Clear the running game. From now on, errors of the old scripts are only logged, so that they do not interrupt the restart.
        LiveEntityAdmin.luaMgr.luaState?.IsEnding = true;
        LiveEntityAdmin.netMgr.OnRestart();
        // Remove the handlers of the scripts. Listeners without script functions belong to the launch panels, which stay in use.
        foreach (var listener in Scenes.FindAll<UIEventListener>(includeInactive: true))
            if (listener.EventFuncIds is not null) listener.Clear();
        LiveEntityAdmin.OnRestartGame();
        LiveEntityAdmin.luaMgr.CallEntryScript("OnRestart");
        GameEvent.OnGameRestart?.Invoke();
    }

    /// <summary>
    /// Starts the new game, after <see cref="RestartGame"/> has cleared the old one: loads the start scene and runs the content update,
    /// which starts the scripts again.
    /// </summary>
    void DoRestartGame()
    {
        SceneLoadMgr.LoadStartScene();
        MainCamMgr.Instance?.objActivationZone?.OnRestartGame();
        // The content counts as outdated until the content update has run again.
        MarkContentUpToDate(false);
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
        // From now on, errors of the scripts are only logged, so that they do not interrupt the end of the program.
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
