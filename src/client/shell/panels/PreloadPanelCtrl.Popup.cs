using Trelm.Content;
using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>
/// The dialogs of this panel: downloads over a mobile network, an outdated package, a server that is not open yet, and errors.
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

    BackdoorInfo? mServerNotOpenContext;
    float mLastServerNotOpenUpdateTimeStamp;

    /// <summary>Shows a dialog with up to two buttons. A button without a callback is hidden.</summary>
    public void ShowPopup(string title, string content, string leftText, string rightText, Action? onLeft, Action? onRight, bool showInfo = false)
    {
        if (loginPopupRootTrans.IsAlive()) loginPopupRootTrans.SetActive(true);
        Write(loginPopupTitleLabel, title);
        Write(loginPopupContentLabel, content);
        SetButton(loginPopupLeftBtnListener, loginPopupLeftBtnLabel, leftText, onLeft, onRight is null ? 0f : -ButtonX);
        SetButton(loginPopupRightBtnListener, loginPopupRightBtnLabel, rightText, onRight, onLeft is null ? 0f : ButtonX);
        if (!loginPopupInfoLabel.IsAlive()) return;
        showInfo &= KeyValueStore.Has("uid");
        loginPopupInfoLabel.Object.SetActive(showInfo);
        if (showInfo) loginPopupInfoLabel.text = $"UID: {KeyValueStore.GetText("uid")}  USERNAME: {KeyValueStore.GetText("userName")}";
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
        ShowErrorPopup(GetString("PatchUpdateError"), RestartHotUpdate, GameUtil.KillApplication);
    }

    static void SetButton(UIEventListener? button, UILabel? label, string text, Action? onClick, float x)
    {
        if (!button.IsAlive()) return;
        button.Object.SetActive(onClick is not null);
        button.onClick = _ => onClick?.Invoke();
        button.Transform.LocalPosition = button.Transform.LocalPosition with { X = x };
        Write(label, text);
    }

    void ConfirmLoadloadingEvent()
    {
        if (VersionUpdateSystem.Instance is not { } update) return;
        switch (Network.Reachability)
        {
            case NetworkReachability.Local:
                update.ConfirmDownload = true;
                break;
            case NetworkReachability.MobileData:
                var content = string.Format(GetString("ConfirmDownloadAtNotWifi"), DownloadSize).Replace("\\n", "\n");
                ShowPatchTipPopup(content, GameUtil.KillApplication, () =>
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

    internal void ErrorEvent(VersionUpdateError code, object? error)
    {
        Clear();
        switch (code)
        {
            case VersionUpdateError.NeedForceUpdate or VersionUpdateError.NeedChangePackage:
                var isOther = code == VersionUpdateError.NeedChangePackage;
                ShowPopup(GetString("VersionTooLowTitle"), GetString(isOther ? "ChangePackageNotice" : "GotoDownloadPackage"), GetString("Goto"), GetString("Goto"),
                    null, () => FetchPackage(error as BackdoorInfo), showInfo: isOther);
                break;
            case VersionUpdateError.ServerNotOpen:
                mServerNotOpenContext = error as BackdoorInfo;
                UpdateServerNotOpen();
                break;
            default:
                Utilities.Print($"ErrorEvent code:{code} error:{error}");
                ShowErrorPopup(GetString(code == VersionUpdateError.ApplayPatches ? "ApplyPatchError" : "PatchUpdateError"), RestartHotUpdate, GameUtil.KillApplication);
                break;
        }
        Write(VersionSpeedTip, "");
    }

    static void FetchPackage(BackdoorInfo? info)
    {
        if (info?.GetPackageUrl() is { Length: > 0 } url) App.OpenUrl(url);
        GameUtil.KillApplication();
    }

    void UpdateServerNotOpen()
    {
        var now = Clock.RealTime;
        if (mLastServerNotOpenUpdateTimeStamp > 0f && now - mLastServerNotOpenUpdateTimeStamp < CountdownInterval) return;
        mLastServerNotOpenUpdateTimeStamp = now;
        var ok = GetString("Ok");
        ShowPopup(Highlighted(GetString("ServerNotOpenTitle")), CountdownText(), ok, ok, null, GameUtil.KillApplication);
        if (mServerNotOpenContext is { } context && DateTimeOffset.UtcNow.ToUnixTimeSeconds() >= context.GetServerOpenTime()) RestartHotUpdate();
    }

    string CountdownText()
    {
        if (mServerNotOpenContext is not { } context) return GetString("ServerNotOpenTitle");
        var opens = context.GetServerOpenTime();
        var content = string.Format(GetString("ServerNotOpenContent"), Highlighted($"{DateTimeOffset.FromUnixTimeSeconds(opens).ToLocalTime():HH:mm}"));
        return $"{content}\n\n{GetString("LeftTime")}:{Highlighted(LeftTimeText(opens - DateTimeOffset.UtcNow.ToUnixTimeSeconds()))}";
    }

    /// <summary>Returns a duration as text with its two largest units that are not zero, for example days and hours.</summary>
    internal static string LeftTimeText(long seconds)
    {
        var left = TimeSpan.FromSeconds(Math.Max(0, seconds));
        ReadOnlySpan<(int Count, string Unit)> units = [(left.Days, "Day"), (left.Hours, "Hour"), (left.Minutes, "Minute"), (left.Seconds, "Second")];
        var text = "";
        var shown = 0;
        foreach (var (count, unit) in units)
        {
            if (count == 0 || shown == 2) continue;
            text += $"{count:D2}{GetString(unit)}";
            shown++;
        }
        return text;
    }

    static string Highlighted(string text) => $"[FFBB04]{text}[-]";
}
