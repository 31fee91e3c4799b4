using Trelm.Content;
using Trelm.Foundation;
using Trelm.Scripts;
using Trelm.UI;

namespace Trelm.Shell;

public sealed partial class MainLoop
{
    /// <summary>Whether the scripts can hear of what happens to the application.</summary>
    bool HasScripts => LiveEntityAdmin is { luaMgr: { luaState: not null, luaMainLoop: not null } };

    /// <summary>Tears down what belongs to the running game; the rest of the restart follows by itself.</summary>
    [Exposed]
    public void RestartGame()
    {
        m_restartGameTime = Clock.GameTime;
        // the game that is on its way is as new as another one would be
        if (isStarting) return;
        isStarting = NeedHandleHotfix = m_isRestartGame = true;
        VersionUpdateSystem.Instance?.DropLuaHotfix();
        // the player may have chosen another language meanwhile
        if (KeyValueStore.GetText(LanguageKey) is { Length: > 0 } language) VersionUpdateLanguage.currLang = language;
        CreatePreloadUI();
        if (m_PreloadPanel.IsAlive()) m_PreloadPanel.StageEvent(VersionUpdateStage.GetBackdoorInfo);
        CreateServiceUI();
        CreateLoadingUI();
        if (m_LoadingPanel.IsAlive()) m_LoadingPanel.OnRestartGame();
        LiveEntityAdmin.luaMgr.luaState?.IsEnding = true;
        LiveEntityAdmin.netMgr.OnRestart();
        // what the scripts have bound; the launch panels go on listening
        foreach (var listener in Scenes.FindAll<UIEventListener>(includeInactive: true))
            if (listener.EventFuncIds is not null) listener.Clear();
        LiveEntityAdmin.OnRestartGame();
        LiveEntityAdmin.luaMgr.Tell("OnRestart");
        GameEvent.OnGameRestart?.Invoke();
    }

    void DoRestartGame()
    {
        SceneLoadMgr.LoadStartScene();
        MainCamMgr.Instance?.objActivationZone?.OnRestartGame();
        SwitchCameras(false);
        ReStartVersionUpdate();
    }

    protected override void OnDestroyed()
    {
        LuaMgr.Closed -= ForgetScripts;
        if (Instance == this) Instance = null;
    }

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

    /// <summary>The scripts schedule their reminders once for each absence.</summary>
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
