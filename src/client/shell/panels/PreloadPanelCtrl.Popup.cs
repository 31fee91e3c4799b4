using Trelm.Content;
using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>
/// This part of the class shows the dialogs of the panel: about downloads over a mobile network, an outdated package, a server that is not
/// open yet, and errors.
/// </summary>
public sealed partial class PreloadPanelCtrl
{
    /// <summary>Horizontal distance of the two buttons from the centre of the dialog. A single button is placed in the centre.</summary>
    const float ButtonX = 201f;

    /// <summary>Seconds between two updates of the countdown to the opening of the server.</summary>
    const float CountdownInterval = 1f;

    public GameObject? loginPopupRootTrans;
    public UILabel? loginPopupTitleLabel, loginPopupContentLabel, loginPopupInfoLabel, loginPopupLeftBtnLabel, loginPopupRightBtnLabel;
    public UIEventListener? loginPopupEventListener, loginPopupLeftBtnListener, loginPopupRightBtnListener;

    /// <summary>The update server's answer that contains the opening time, or null unless the dialog with the countdown is shown.</summary>
    BackdoorInfo? mServerNotOpenContext;

    /// <summary>Time at which the countdown was last updated, in seconds since the program started, or 0 before the first update.</summary>
    float mLastServerNotOpenUpdateTimeStamp;

    /// <summary>Shows a dialog with up to two buttons. A button without a callback is hidden.</summary>
    /// <param name="showInfo">True to show the id and the name of the last account as well.</param>
    public void ShowPopup(
        string title, string content, string leftText, string rightText, Action? onLeft, Action? onRight, bool showInfo = false)
    {
        // A single button is placed in the centre of the dialog.
        var leftX = onRight is null ? 0f : -ButtonX;
        var rightX = onLeft is null ? 0f : ButtonX;
        if (loginPopupRootTrans.IsAlive()) loginPopupRootTrans.SetActive(true);
        SetText(loginPopupTitleLabel, title);
        SetText(loginPopupContentLabel, content);
        SetButton(loginPopupLeftBtnListener, loginPopupLeftBtnLabel, leftText, onLeft, leftX);
        SetButton(loginPopupRightBtnListener, loginPopupRightBtnLabel, rightText, onRight, rightX);
        if (!loginPopupInfoLabel.IsAlive()) return;
        var hasInfo = showInfo && KeyValueStore.Has("uid");
        loginPopupInfoLabel.Object.SetActive(hasInfo);
        if (hasInfo) loginPopupInfoLabel.text = $"UID: {KeyValueStore.GetText("uid")}  USERNAME: {KeyValueStore.GetText("userName")}";
    }

    public void ShowPatchTipPopup(string content, Action onLeft, Action onRight) =>
        ShowPopup(GetString("VersionUpdateTitle"), content, GetString("Cancel"), GetString("Ok"), onLeft, onRight);

    public void ShowErrorPopup(string content, Action onLeft, Action onRight) =>
        ShowPopup(GetString("VersionUpdateErrorTitle"), content, GetString("Retry"), GetString("Quit"), onLeft, onRight);

    public void HidePopup()
    {
        if (loginPopupRootTrans.IsAlive()) loginPopupRootTrans.SetActive(false);
    }

    public void ClickHidePopup(GameObject? obj) => HidePopup();

    /// <summary>Tells the player that the scripts could not start, and offers to run the content update again.</summary>
    public void ShowStartFailed()
    {
        Clear();
        ShowErrorPopup(GetString("PatchUpdateError"), onLeft: RestartHotUpdate, onRight: GameUtil.KillApplication);
    }

    /// <summary>Sets up a button of the dialog at a horizontal position. A button without a callback is hidden.</summary>
    static void SetButton(UIEventListener? button, UILabel? label, string text, Action? onClick, float x)
    {
        if (!button.IsAlive()) return;
        button.Object.SetActive(onClick is not null);
        button.onClick = _ => onClick?.Invoke();
        button.Transform.LocalPosition = button.Transform.LocalPosition with { X = x };
        SetText(label, text);
    }

    /// <summary>
    /// Called before patches are downloaded. Allows the download on a local network, asks the player when it would use mobile data, and
    /// shows an error without a network.
    /// </summary>
    void ConfirmLoadloadingEvent()
    {
        if (VersionUpdateSystem.Instance is not { } update) return;
        switch (Network.Reachability)
        {
            case NetworkReachability.Local:
                update.ConfirmDownload = true;
                break;
            case NetworkReachability.MobileData:
                // The text table writes a line break as a backslash and an n.
                var content = string.Format(GetString("ConfirmDownloadAtNotWifi"), DownloadSize).Replace("\\n", "\n");
                ShowPatchTipPopup(content, onLeft: GameUtil.KillApplication, onRight: () =>
                {
                    update.ConfirmDownload = true;
                    HidePopup();
                });
                update.ConfirmDownload = false;
                break;
            case NetworkReachability.None:
                ErrorEvent(VersionUpdateError.DownloadPatches, null);
                break;
        }
    }

    /// <summary>Called when the content update cannot continue: shows a dialog with the reason and with what the player can do.</summary>
    /// <param name="error">The update server's answer for errors about the package or the server, otherwise details for the log.</param>
    internal void ErrorEvent(VersionUpdateError code, object? error)
    {
        // This update is over. RestartHotUpdate() subscribes to the next one.
        Clear();
        switch (code)
        {
            case VersionUpdateError.NeedForceUpdate or VersionUpdateError.NeedChangePackage:
                var needsOtherPackage = code == VersionUpdateError.NeedChangePackage;
                var notice = GetString(needsOtherPackage ? "ChangePackageNotice" : "GotoDownloadPackage");
                var goToText = GetString("Goto");
                // The left button has no callback, so it is hidden and its text does not matter.
                ShowPopup(GetString("VersionTooLowTitle"), notice, leftText: goToText, rightText: goToText,
                    onLeft: null, onRight: () => FetchPackage(error as BackdoorInfo), showInfo: needsOtherPackage);
                break;
            case VersionUpdateError.ServerNotOpen:
                mServerNotOpenContext = error as BackdoorInfo;
                UpdateServerNotOpen();
                break;
            default:
                Utilities.Print($"ErrorEvent code:{code} error:{error}");
                var errorText = GetString(code == VersionUpdateError.ApplayPatches ? "ApplyPatchError" : "PatchUpdateError");
                ShowErrorPopup(errorText, onLeft: RestartHotUpdate, onRight: GameUtil.KillApplication);
                break;
        }
        SetText(VersionSpeedTip, "");
    }

    /// <summary>Opens the web page from which the player can download the new package, and quits the game.</summary>
    static void FetchPackage(BackdoorInfo? info)
    {
        if (info?.GetPackageUrl() is { Length: > 0 } url) App.OpenUrl(url);
        GameUtil.KillApplication();
    }

    /// <summary>Updates the countdown to the server's opening once per second. When it is over, runs the content update again.</summary>
    void UpdateServerNotOpen()
    {
        var now = Clock.RealTime;
        var isFirstUpdate = mLastServerNotOpenUpdateTimeStamp <= 0f;
        if (!isFirstUpdate && now - mLastServerNotOpenUpdateTimeStamp < CountdownInterval) return;
        mLastServerNotOpenUpdateTimeStamp = now;
        var okText = GetString("Ok");
        // The left button has no callback, so it is hidden and its text does not matter.
        ShowPopup(Highlighted(GetString("ServerNotOpenTitle")), CountdownText(), leftText: okText, rightText: okText,
            onLeft: null, onRight: GameUtil.KillApplication);
        if (mServerNotOpenContext is not { } context) return;
        var isOpen = DateTimeOffset.UtcNow.ToUnixTimeSeconds() >= context.GetServerOpenTime();
        if (isOpen) RestartHotUpdate();
    }

    /// <summary>Returns the text with the local opening time of the server and the time that is left until then.</summary>
    string CountdownText()
    {
        if (mServerNotOpenContext is not { } context) return GetString("ServerNotOpenTitle");
        var openTime = context.GetServerOpenTime();
        var localOpenTime = DateTimeOffset.FromUnixTimeSeconds(openTime).ToLocalTime();
        var content = string.Format(GetString("ServerNotOpenContent"), Highlighted($"{localOpenTime:HH:mm}"));
        var secondsLeft = openTime - DateTimeOffset.UtcNow.ToUnixTimeSeconds();
        return $"{content}\n\n{GetString("LeftTime")}:{Highlighted(LeftTimeText(secondsLeft))}";
    }

    /// <summary>Returns a duration as text with its two largest units that are not zero, for example days and hours.</summary>
    internal static string LeftTimeText(long seconds)
    {
        var left = TimeSpan.FromSeconds(Math.Max(0, seconds));
        ReadOnlySpan<(int Count, string Unit)> units =
        [
            (left.Days, "Day"),
            (left.Hours, "Hour"),
            (left.Minutes, "Minute"),
            (left.Seconds, "Second"),
        ];
        var text = "";
        var shownUnitCount = 0;
        foreach (var (count, unit) in units)
        {
            if (count == 0 || shownUnitCount == 2) continue;
            text += $"{count:D2}{GetString(unit)}";
            shownUnitCount++;
        }
        return text;
    }

    /// <summary>Adds the markup that labels show in orange.</summary>
    static string Highlighted(string text) => $"[FFBB04]{text}[-]";
}
