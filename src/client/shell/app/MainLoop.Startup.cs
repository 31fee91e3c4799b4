using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>
/// This part of the class starts the game: creates the services, shows the launch panels, updates the content and starts the scripts.
/// </summary>
public sealed partial class MainLoop
{
    /// <summary>Key of the saved setting for the player's language.</summary>
    const string LanguageKey = "lang";

    /// <summary>Key of a saved number that is 1 when the player has accepted the terms of service.</summary>
    const string TermsKey = "PlayerTerms";

    /// <summary>Version of the content that is loaded, including its patches.</summary>
    AppVersion contentVersion;

    /// <summary>Seconds since the program started, as text for log entries.</summary>
    internal static string SecondsSinceStart => Clock.RealTime.ToString(System.Globalization.CultureInfo.InvariantCulture);

    /// <summary>
    /// First step of the game: creates the services, and then starts the launch panels, the login and the content update.
    /// </summary>
    protected override void OnCreated()
    {
        GameEvent.OnGameRestart = static () => DebugUtil.LogI("On Game Restart");
        Object.SurvivesLoads = true;
        Instance = this;
        App.TargetFrameRate = 30;
        App.RunInBackground = true;
        PreInit();
        Run(StartInSteps());
    }

    /// <summary>Called when the player has answered the terms of service: logs in, or quits the game when they were declined.</summary>
    [Exposed]
    public void OnServicesConfirmResult(bool accepted)
    {
        if (!accepted)
        {
            LuaAssistantCommonUtil.QuitGame();
            return;
        }
        KeyValueStore.Set(TermsKey, 1);
        KeyValueStore.Save();
        MovrinSDKUtil.StartLogin();
    }

    /// <summary>Runs the content update again after a second, for a retry or during a restart.</summary>
    [Exposed]
    public void ReStartVersionUpdate()
    {
        Run(WaitAndStart());

        IEnumerator<Wait> WaitAndStart()
        {
            // A failed update can start again by itself, for example while the server stays closed after its opening time. Without this
            // pause, that would happen many times per second.
            yield return Wait.Seconds(1f);
            // The update may block the main thread for a while, and the screen then keeps its last picture. So first let this frame and the
            // next one be drawn: they show all changes until now, such as the text of the preload panel.
            yield return Wait.EndOfFrame;
            yield return Wait.EndOfFrame;
            StartVersionUpdate();
        }
    }

    /// <summary>Downloads, verifies and runs the scripts' hot fix. Does nothing in a build without content updates.</summary>
    [Exposed]
    public void LuaHotfix()
    {
        if (VersionConst.NeedVersionUpdate()) VersionUpdateSystem.Instance?.UpdateLuaHotfix();
    }

    /// <summary>Creates the services of the client, and prepares what the launch panels need.</summary>
    void PreInit()
    {
        var update = Object.Add<VersionUpdateSystem>(added => added.Host = new UpdateHost());
        update.Init();
        contentVersion = VersionConst.CurrentAppVersion;
        // The first access creates the asset manager, which reads the list of bundles.
        _ = ResourcesMgr.Instance;
        App.SleepTimeout = App.NeverSleep;
        LiveEntityAdmin = new();
        EntityAdminUtil.Running = LiveEntityAdmin;
        EntityAdmin.UpdateWindows = static () => UiModuleMgr.Instance.Update();
        LuaMgr.Closed += RemoveScriptHandlers;
        LiveEntityAdmin.Init();
        // The battle knows only the base types of its signs and sounds. Make the pools create the classes that show signs and play sounds.
        BattleSigns.Register(LiveEntityAdmin.objCache);
        LiveEntityAdmin.objCache.RegisterCustomObjPool(new ObjPool<TroopSounds>(static () => new TroopAudioMgr()));
        LayerDataMgr.Init();
        MapMgr.Instance.Init(Transform);
        // The world map calls this when it starts, to measure its frame times.
        World2D.StartMeasuring = StartMeasuring;
        // The content update has not run yet. When it has finished, OpenContent() calls MarkContentUpToDate(true).
        MarkContentUpToDate(false);
        ShaderMgr.Instance.Init();
        // While this flag is set, the preload panel shows the content update, and chat messages wait.
        NeedHandleHotfix = true;
        DebugUtil.LogI("WarmUp: " + SecondsSinceStart);
    }

    /// <summary>
    /// Starts to measure the frame rate on the map. Periods of 30 seconds are always reported. Periods of 3 seconds show what slows the map
    /// down, so they are reported only if their frame rate is below 0.8 times that of the current long period.
    /// </summary>
    static void StartMeasuring()
    {
        if (PerformanceTracker.Instance is not { } tracker) return;
        tracker.Init(new OVKPerformanceReportor());
        tracker.ReportSystemInfo();
        tracker.StartTracker("AUTO", sampleInterval: 3f, autoReportThreshold: 0.8f, mainTracker: false);
        tracker.StartTracker("MAIN", sampleInterval: 30f, autoReportThreshold: 1f, mainTracker: true);
    }

    /// <summary>
    /// Shows the first launch panels, then starts the login and the content update, then shows the loading screen. Each step runs in a
    /// frame of its own, so that the panels are drawn before the slow second step.
    /// </summary>
    IEnumerator<Wait> StartInSteps()
    {
        DebugUtil.LogI("Game Start: " + SecondsSinceStart);
        ChooseLanguage();
        VersionUpdateLanguage.LoadConfig();
        CreatePreloadUI();
        CreateServiceUI();
        DebugUtil.LogI("Show Login UI: " + SecondsSinceStart);
        yield return Wait.EndOfFrame;

        MovrinSDKUtil.InitMovrinSDK();
        DebugUtil.HandleLogMessageReceived();
        // On a phone, the player has to accept the terms of service before the first login.
        var isPc = MovrinSDKUtil.IsPC();
        var hasAcceptedTerms = KeyValueStore.GetInt(TermsKey) == 1;
        if (isPc || hasAcceptedTerms) MovrinSDKUtil.StartLogin();
        else MovrinSDKUtil.OvkStartTermsV2ViewConfirm();
        // This also starts the content update.
        LateInit();
        yield return Wait.Frame;

        // On the desktop, there is no account yet, because the player enters it later in the login panel.
        if (isPc)
        {
            appUid = "";
            appToken = "";
        }
        CreateLoadingUI();
    }

    /// <summary>Saves the language of the system as the player's language, unless a language was chosen before.</summary>
    static void ChooseLanguage()
    {
        if (KeyValueStore.GetText(LanguageKey).Length == 0)
        {
            DebugUtil.LogI(App.Language);
            var language = App.Language switch
            {
                SystemLanguage.Chinese or SystemLanguage.ChineseSimplified => LangDefine.CHS,
                SystemLanguage.ChineseTraditional => LangDefine.CHT,
                SystemLanguage.German => LangDefine.GE,
                SystemLanguage.French => LangDefine.FR,
                SystemLanguage.Russian => LangDefine.RU,
                SystemLanguage.Spanish => LangDefine.ES,
                SystemLanguage.Italian => LangDefine.IT,
                _ => LangDefine.ENG,
            };
            KeyValueStore.Set(LanguageKey, language);
            KeyValueStore.Save();
        }
        DebugUtil.LogI(KeyValueStore.GetText(LanguageKey));
    }

    /// <summary>Starts what the launch panels do not need: health bars, crash reports, the content update and the sounds.</summary>
    void LateInit()
    {
        DebugUtil.LogI("LateInit: " + SecondsSinceStart);
        Object.GetBelow<HeadBarUpdateManager>(includeInactive: true)?.Init();
        CrashReporter.Start();
        StartVersionUpdate();
        // Loading the sounds blocks the main thread for a while. Start the update first, so that the servers can respond during that time.
        Object.GetOrAdd<AudioManager>().Setup();
    }

    /// <summary>Starts the content update. In a build without content updates, opens the installed content immediately.</summary>
    void StartVersionUpdate()
    {
        var isNeeded = VersionConst.NeedVersionUpdate();
        DebugUtil.LogI($"StartVersionUpdate------{isNeeded}");
        if (!isNeeded || VersionUpdateSystem.Instance is not { } update)
        {
            // Delete outdated or damaged patches. They are not downloaded again here, but the installed package is complete without them.
            VersionUpdateSystem.DropPatches();
            OnVersionUpdateFinishEvent(null);
            return;
        }
        // A preload panel that is created while this flag is set listens to the content update.
        NeedHandleHotfix = true;
        // This only starts the update. Its events come in later frames, so it is early enough to subscribe below.
        update.Execute();
        // An earlier attempt may have subscribed already. Unsubscribe first, so that the event is not handled twice.
        update.FinishEvent -= OnVersionUpdateFinishEvent;
        update.FinishEvent += OnVersionUpdateFinishEvent;
        // A damaged patch may have prevented the panel from loading. Execute() has just deleted that patch, so create the panel again.
        CreatePreloadUI();
        update.ErrorEvent -= FailWithoutPanel;
        if (!m_PreloadPanel.IsAlive()) update.ErrorEvent += FailWithoutPanel;
    }

    /// <summary>
    /// Ends the program with an error message. Used when the start fails and the preload panel, which would report this, cannot be loaded:
    /// the player would only see a black window. The parameters are not used; they let the method handle the update's error event.
    /// </summary>
    static void FailWithoutPanel(VersionUpdateError error = default, object? detail = null) =>
        App.Fail($"The game cannot start, and its content in '{VersionConst.StreamingPath}' is missing or damaged. Install it again.");

    /// <summary>Called when the content is up to date: opens it and starts the scripts.</summary>
    void OnVersionUpdateFinishEvent(List<VersionUpdateItem>? patches)
    {
        // Handle errors here: the update system would report them to the preload panel, which no longer listens at this point.
        try { OpenContent(patches); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            OnScriptsFailed();
        }
    }

    /// <summary>Starts the scripts of the updated content. If the content has changed, also reloads assets, shaders and sounds.</summary>
    /// <param name="patches">The patches that this update has installed, or null in a build without content updates.</param>
    void OpenContent(List<VersionUpdateItem>? patches)
    {
        // The content update has finished.
        NeedHandleHotfix = false;
        // The scripts start now. While this flag is set, chat messages wait for them.
        isStarting = true;
        if (VersionUpdateSystem.Instance is { } update) update.FinishEvent -= OnVersionUpdateFinishEvent;
        var hasNewPatches = patches is { Count: > 0 };
        // The content also changes when another running copy of the game installs patches, or when damaged patches are deleted.
        var hasOtherVersion = VersionConst.CurrentAppVersion != contentVersion;
        var isContentChanged = hasNewPatches || hasOtherVersion;
        contentVersion = VersionConst.CurrentAppVersion;
        HotFixFinishEvent?.Invoke();
        if (isContentChanged)
        {
            ResourcesMgr.Instance.SoftReset();
            ShaderMgr.Instance.Reset();
            ShaderMgr.Instance.Init();
            FactoryInstanced.Instance.Reload();
        }
        MarkContentUpToDate(true);
        var isPc = MovrinSDKUtil.IsPC();
        LuaMgr.OnLuaManagerInited = () => OnScriptsStarted(isPc);
        LuaMgr.OnStartFailed = OnScriptsFailed;
        // Close the windows that the previous scripts left open. They would cover those of the new scripts.
        UiModuleMgr.Instance.DestroyAllWindows();
        DebugUtil.LogI("Lua Init start: " + SecondsSinceStart);
        // Start the scripts. One of the two callbacks above is called when they run, or when they have failed.
        LiveEntityAdmin.LateInit(this);
        DebugUtil.LogI("Lua Init complete: " + SecondsSinceStart);
        if (isContentChanged && AudioManager.Instance is { } audio)
        {
            audio.ClearAll();
            audio.ReloadBanks();
        }
        InitSensitiveWords();
        // The player has to wait anyway, so this is a good time for a garbage collection.
        LuaAssistantCommonUtil.SystemGc();
    }

    /// <summary>Loads the list of forbidden words again, because a patch may have changed it.</summary>
    void InitSensitiveWords() => sensitiveHashWordNode = SensitiveHashWordNode.Load();

    /// <summary>
    /// Called when the scripts have started: passes the account to them and removes the panel of the content update. What only maps and
    /// battles need, such as their shaders, is prepared last, because the first screen of the scripts does not need it.
    /// </summary>
    void OnScriptsStarted(bool isPc)
    {
        DebugUtil.LogI("Lua version start: " + SecondsSinceStart);
        isStarting = false;
        LuaFunctionCallUtil.Call(LiveEntityAdmin.luaMgr.LuaFuncOnVersionUpdateFinish, appUid, appToken, isPc);
        DestroyPreloadUI();
        DebugUtil.LogI("Lua version complete: " + SecondsSinceStart);
        ShaderMgr.Instance.InitOthers();
        FSMManager.Prepare();
    }

    /// <summary>
    /// Called when the scripts could not start. If outdated or damaged patches may be the reason, runs the content update again. Otherwise
    /// asks the player to retry.
    /// </summary>
    void OnScriptsFailed()
    {
        // The start is not over, even if the scripts have failed only after OnScriptsStarted() was called.
        isStarting = true;
        // The preload panel listens to the next content update only while this flag is set.
        NeedHandleHotfix = true;
        // Close the windows that the failed scripts have opened. They would cover those of the next scripts.
        UiModuleMgr.Instance.DestroyAllWindows();
        CreatePreloadUI();
        if (!m_PreloadPanel.IsAlive()) FailWithoutPanel();
        else if (VersionConst.NeedVersionUpdate() && VersionUpdateSystem.HasUselessPatches) m_PreloadPanel.RestartHotUpdate();
        else m_PreloadPanel.ShowStartFailed();
    }

    /// <summary>Enables the component <see cref="MainCamMgr"/> while the content is up to date, and disables it otherwise.</summary>
    /// <remarks>Nothing depends on this state so far. The cameras draw in both cases.</remarks>
    void MarkContentUpToDate(bool isUpToDate)
    {
        if (Get<MainCamMgr>() is { } cameras) cameras.Enabled = isUpToDate;
    }
}
