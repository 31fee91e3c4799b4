using Trelm.Foundation;

namespace Trelm.Shell;

/// <summary>General functions of the client for scripts.</summary>
[Exposed]
public static partial class LuaAssistantCommonUtil
{
    /// <summary>Name of the app store for which this build is made.</summary>
    const string PlatformType = "android_googleplay_sea";

    /// <summary>Number that stands for the app store of this build, as a text.</summary>
    const string PlatformTypeValue = "21";

    /// <summary>The main loop, or null in scenes for developers, which have neither an account nor launch panels.</summary>
    static MainLoop? Main => MainLoop.Instance;

    public static void RestartGame() => Main?.RestartGame();
    public static void QuitGame() => GameUtil.Quit();

    /// <summary>Runs the action after a delay in seconds of game time, or immediately when the delay is close to zero.</summary>
    public static void CallDelay(Action action, float delay)
    {
        if (Main is { } main) main.Invoke(action, delay);
        else MainLoopDebugEnvironment.Instance?.Invoke(action, delay);
    }

    /// <summary>Starts a full garbage collection, in the background if possible.</summary>
    public static void SystemGc() => GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);

    public static string GetAppUid() => Main?.appUid ?? "";
    public static string GetAppToken() => Main?.appToken ?? "";
    public static string GetPlatformType() => PlatformType;
    public static string GetPlatformTypeValue() => PlatformTypeValue;

    /// <summary>Sets the version that error reports contain.</summary>
    public static void SetOssAppVersion(string? ossAppVersion) => Main?.ossAppVersion = ossAppVersion ?? "";

    public static void SetLoadingPanelProcessVal(float val) => Main?.SetLoadingPanelProcessVal(val);
    public static void SetLoadingPanelTargetVal(float val) => Main?.SetLoadingPanelTargetVal(val);
    public static void OpenLoadingPanel(string? title) => Main?.OpenLoadingPanel(title);
    public static void CloseLoadingPanel() => Main?.CloseLoadingPanel();
    public static void SetServicePanelActive(bool isActive) => Main?.SetServicePanelActive(isActive);

    public static void SetDebugStatus(bool inIsEnable) => DebugSettings.Current.isEnableDebug = inIsEnable;
    public static void ChangeBattleGraphicDraw() => DebugUtil.debugDraw = !DebugUtil.debugDraw;

    /// <summary>Shows the log over the game, if the scene has a panel for it.</summary>
    public static void OpenReporter() => Main?.Object.GetBelow<LogViewPanelCtrl>(includeInactive: true)?.ShowLogView();

    /// <summary>Has no effect, because no information about asset loads is recorded. Scripts may still call it.</summary>
    public static void ResetAssetLoadInfo() { }

    /// <inheritdoc cref="ResetAssetLoadInfo"/>
    public static void DumpAssetLoadInfo() { }

    /// <param name="label">Description of the text. Desktops do not show it.</param>
    /// <param name="input">The text to copy.</param>
    public static void CopyToClipboard(string? label, string? input)
    {
        try { Clipboard.Text = input ?? ""; }
        catch (Exception exception) { Log.Error("callSdk error:" + exception.Message); }
    }
}
