using Trelm.Battle;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.Map;
using Trelm.Scripts;
using Trelm.UI;

namespace Trelm.Shell;

public sealed partial class MainLoop
{
    const string LanguageKey = "lang", TermsKey = "PlayerTerms";

    /// <summary>The level of the patches that the open content is of.</summary>
    AppVersion contentVersion;

    internal static string SinceStart => Clock.RealTime.ToString(System.Globalization.CultureInfo.InvariantCulture);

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

    /// <summary>The user has answered the terms.</summary>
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

    /// <summary>Checks the content again: a retry, or the second half of a restart.</summary>
    [Exposed]
    public void ReStartVersionUpdate()
    {
        Run(WaitAndStart());

        IEnumerator<Wait> WaitAndStart()
        {
            yield return Wait.Seconds(1f);
            yield return Wait.EndOfFrame;
            yield return Wait.EndOfFrame;
            StartVersionUpdate();
        }
    }

    /// <summary>Fetches, verifies and runs the scripts' hot fix, where the build has one.</summary>
    [Exposed]
    public void LuaHotfix()
    {
        if (VersionConst.NeedVersionUpdate()) VersionUpdateSystem.Instance?.UpdateLuaHotfix();
    }

    void PreInit()
    {
        var update = Object.Add<VersionUpdateSystem>(update => update.Host = new UpdateHost());
        update.Init();
        contentVersion = VersionConst.CurrentAppVersion;
        _ = ResourcesMgr.Instance;
        App.SleepTimeout = App.NeverSleep;
        EntityAdminUtil.Running = LiveEntityAdmin = new();
        EntityAdmin.StepWindows = static () => UiModuleMgr.Instance.Update();
        LuaMgr.Closed += ForgetScripts;
        LiveEntityAdmin.Init();
        BattleSigns.Register(LiveEntityAdmin.objCache);
        LiveEntityAdmin.objCache.RegisterCustomObjPool(new ObjPool<TroopSounds>(static () => new TroopAudioMgr()));
        LayerDataMgr.Init();
        MapMgr.Instance.Init(Transform);
        World2D.StartMeasuring = StartMeasuring;
        SwitchCameras(false);
        ShaderMgr.Instance.Init();
        NeedHandleHotfix = true;
        DebugUtil.LogI("WarmUp: " + SinceStart);
    }

    /// <summary>Short periods tell what slows the map down, long ones how it runs on the whole.</summary>
    static void StartMeasuring()
    {
        if (PerformanceTracker.Instance is not { } tracker) return;
        tracker.Init(new OVKPerformanceReportor());
        tracker.ReportSystemInfo();
        tracker.StartTracker("AUTO", 3f, 0.8f, mainTracker: false);
        tracker.StartTracker("MAIN", 30f, 1f, mainTracker: true);
    }

    IEnumerator<Wait> StartInSteps()
    {
        DebugUtil.LogI("Game Start: " + SinceStart);
        ChooseLanguage();
        VersionUpdateLanguage.LoadConfig();
        CreatePreloadUI();
        CreateServiceUI();
        DebugUtil.LogI("Show Login UI: " + SinceStart);
        yield return Wait.EndOfFrame;

        MovrinSDKUtil.InitMovrinSDK();
        DebugUtil.HandleLogMessageReceived();
        var isPc = MovrinSDKUtil.IsPC();
        if (isPc || KeyValueStore.GetInt(TermsKey) == 1) MovrinSDKUtil.StartLogin();
        else MovrinSDKUtil.OvkStartTermsV2ViewConfirm();
        LateInit();
        yield return Wait.Frame;

        if (isPc) appUid = appToken = "";
        CreateLoadingUI();
    }

    static void ChooseLanguage()
    {
        if (KeyValueStore.GetText(LanguageKey).Length == 0)
        {
            DebugUtil.LogI(App.Language);
            KeyValueStore.Set(LanguageKey, App.Language switch
            {
                SystemLanguage.Chinese or SystemLanguage.ChineseSimplified => LangDefine.CHS,
                SystemLanguage.ChineseTraditional => LangDefine.CHT,
                SystemLanguage.German => LangDefine.GE,
                SystemLanguage.French => LangDefine.FR,
                SystemLanguage.Russian => LangDefine.RU,
                SystemLanguage.Spanish => LangDefine.ES,
                SystemLanguage.Italian => LangDefine.IT,
                _ => LangDefine.ENG,
            });
            KeyValueStore.Save();
        }
        DebugUtil.LogI(KeyValueStore.GetText(LanguageKey));
    }

    void LateInit()
    {
        DebugUtil.LogI("LateInit: " + SinceStart);
        Object.GetBelow<HeadBarUpdateManager>(includeInactive: true)?.Init();
        CrashReporter.Start();
        StartVersionUpdate();
        // sounds take long to load: meanwhile servers answer, and other threads read the scripts
        Object.GetOrAdd<AudioManager>().Setup();
    }

    void StartVersionUpdate()
    {
        var isNeeded = VersionConst.NeedVersionUpdate();
        DebugUtil.LogI($"StartVersionUpdate------{isNeeded}");
        if (!isNeeded || VersionUpdateSystem.Instance is not { } update)
        {
            // nobody fetches them anew, but the package has all that it takes to play
            VersionUpdateSystem.DropPatches();
            OnVersionUpdateFinishEvent(null);
            return;
        }
        // scripts may ask in the middle of their game: the panel hears only of an update that has yet to finish
        NeedHandleHotfix = true;
        update.Execute();
        update.FinishEvent -= OnVersionUpdateFinishEvent;
        update.FinishEvent += OnVersionUpdateFinishEvent;
        // where a damaged patch had kept it away, that of the package can be shown now
        CreatePreloadUI();
        update.ErrorEvent -= FailUnseen;
        if (!m_PreloadPanel.IsAlive()) update.ErrorEvent += FailUnseen;
    }

    /// <summary>The start cannot go on, and the panel that would say so is missing too: a black window would tell nobody anything.</summary>
    static void FailUnseen(VersionUpdateError error = default, object? detail = null) =>
        App.Fail($"The game cannot start, and its content in '{VersionConst.StreamingPath}' is missing or damaged. Install it again.");

    void OnVersionUpdateFinishEvent(List<VersionUpdateItem>? patches)
    {
        // the panel has stopped listening to the update: its error path would reach nobody
        try { OpenContent(patches); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            OnScriptsFailed();
        }
    }

    void OpenContent(List<VersionUpdateItem>? patches)
    {
        (NeedHandleHotfix, isStarting) = (false, true);
        var isPatched = patches is { Count: > 0 };
        if (VersionUpdateSystem.Instance is { } update) update.FinishEvent -= OnVersionUpdateFinishEvent;
        // another window may have applied them, and damaged ones are dropped
        isPatched |= VersionConst.CurrentAppVersion != contentVersion;
        contentVersion = VersionConst.CurrentAppVersion;
        HotFixFinishEvent?.Invoke();
        if (isPatched)
        {
            ResourcesMgr.Instance.SoftReset();
            ShaderMgr.Instance.Reset();
            ShaderMgr.Instance.Init();
            FactoryInstanced.Instance.Reload();
        }
        SwitchCameras(true);
        var isPc = MovrinSDKUtil.IsPC();
        LuaMgr.OnLuaManagerInited = () => OnScriptsUp(isPc);
        LuaMgr.OnStartFailed = OnScriptsFailed;
        // a window that the last scripts have failed to close would stand in the way of the next ones
        UiModuleMgr.Instance.DestroyAllWindows();
        DebugUtil.LogI("Lua Init start: " + SinceStart);
        LiveEntityAdmin.LateInit(this);
        DebugUtil.LogI("Lua Init complete: " + SinceStart);
        if (isPatched && AudioManager.Instance is { } audio)
        {
            audio.ClearAll();
            audio.ReloadBanks();
        }
        InitSensitiveWords();
        LuaAssistantCommonUtil.SystemGc();
    }

    /// <summary>Reads the forbidden words anew: a patch may have brought others.</summary>
    void InitSensitiveWords() => sensitiveHashWordNode = SensitiveHashWordNode.Load();

    void OnScriptsUp(bool isPc)
    {
        DebugUtil.LogI("Lua version start: " + SinceStart);
        isStarting = false;
        LuaFunctionCallUtil.Call(LiveEntityAdmin.luaMgr.LuaFuncOnVersionUpdateFinish, appUid, appToken, isPc);
        DestroyPreloadUI();
        DebugUtil.LogI("Lua version complete: " + SinceStart);
        ShaderMgr.Instance.InitOthers();
        FSMManager.Prepare();
    }

    /// <summary>Without its scripts the game can't go on: the player may have it all checked again.</summary>
    void OnScriptsFailed()
    {
        isStarting = NeedHandleHotfix = true;
        // what they have opened would stand in the way of the next ones
        UiModuleMgr.Instance.DestroyAllWindows();
        CreatePreloadUI();
        if (!m_PreloadPanel.IsAlive()) FailUnseen();
        else if (VersionConst.NeedVersionUpdate() && VersionUpdateSystem.HasUselessPatches) m_PreloadPanel.RestartHotUpdate();
        else m_PreloadPanel.ShowStartFailed();
    }

    void SwitchCameras(bool on)
    {
        if (Get<MainCamMgr>() is { } cameras) cameras.Enabled = on;
    }
}
