using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>Everyday helpers for the scripts.</summary>
[Exposed]
public static partial class LuaAssistantCommonUtil
{
    /// <summary>The store that this build is made for, by name and by number.</summary>
    const string PlatformType = "android_googleplay_sea", PlatformTypeValue = "21";

    /// <summary>Null in scenes of developers, which have neither account nor launch panels.</summary>
    static MainLoop? Main => MainLoop.Instance;

    public static void RestartGame() => Main?.RestartGame();
    public static void QuitGame() => GameUtil.Quit();

    /// <summary>After some seconds of game time, or at once where there are none to speak of.</summary>
    public static void CallDelay(Action action, float delay)
    {
        if (Main is { } main) main.Invoke(action, delay);
        else MainLoopDebugEnvironment.Instance?.Invoke(action, delay);
    }

    /// <summary>Frees what nobody uses any more.</summary>
    public static void SystemGc() => GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);

    public static string GetAppUid() => Main?.appUid ?? "";
    public static string GetAppToken() => Main?.appToken ?? "";
    public static string GetPlatformType() => PlatformType;
    public static string GetPlatformTypeValue() => PlatformTypeValue;

    /// <summary>The version that error reports name.</summary>
    public static void SetOssAppVersion(string? ossAppVersion) => Main?.ossAppVersion = ossAppVersion ?? "";

    public static void SetLoadingPanelProcessVal(float val) => Main?.SetLoadingPanelProcessVal(val);
    public static void SetLoadingPanelTargetVal(float val) => Main?.SetLoadingPanelTargetVal(val);
    public static void OpenLoadingPanel(string? title) => Main?.OpenLoadingPanel(title);
    public static void CloseLoadingPanel() => Main?.CloseLoadingPanel();
    public static void SetServicePanelActive(bool isActive) => Main?.SetServicePanelActive(isActive);

    public static void SetDebugStatus(bool inIsEnable) => DebugSettings.Current.isEnableDebug = inIsEnable;
    public static void ChangeBattleGraphicDraw() => DebugUtil.debugDraw = !DebugUtil.debugDraw;

    /// <summary>Shows the log over the game, where the scene has a window for it.</summary>
    public static void OpenReporter() => Main?.Object.GetBelow<LogViewPanelCtrl>(includeInactive: true)?.ShowLogView();

    /// <summary>Nothing is recorded about loads; scripts may call it all the same.</summary>
    public static void ResetAssetLoadInfo() { }

    /// <inheritdoc cref="ResetAssetLoadInfo"/>
    public static void DumpAssetLoadInfo() { }

    /// <param name="label">What the text is; desktops don't show it.</param>
    /// <param name="input">The text.</param>
    public static void CopyToClipboard(string? label, string? input)
    {
        try { Clipboard.Text = input ?? ""; }
        catch (Exception exception) { Log.Error("callSdk error:" + exception.Message); }
    }
}
