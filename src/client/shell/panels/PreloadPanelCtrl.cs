using Trelm.Content;
using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>
/// The first panel of the game: shows the progress of the content update and asks the player for decisions that it needs.
/// </summary>
public sealed partial class PreloadPanelCtrl : Component
{
    /// <summary>Seconds between two steps of the animated dots behind the text.</summary>
    const float mThreePointUpdateInterval = 0.5f;

    /// <summary>Fill of the progress bar, from 0 to 1, before the download of patches begins.</summary>
    const double FirstProgress = 0.15;

    /// <summary>The steps of the animated dots behind the text.</summary>
    static readonly string[] ThreePointStringArray = [".", "..", "..."];

    public GameObject? VersionUpdateRoot;
    public UILabel? VersionUpdateTip, VersionSpeedTip, VersionVersionTip, VersionUpdateProgressLabel;
    public UIImage? VersionUpdateProgressBar;

    string mVerstionStageTip = "";

    /// <summary>Index of the dots that are shown next, in <see cref="ThreePointStringArray"/>.</summary>
    int mThreePointIndex;

    /// <summary>Time of the last step of the dots, in seconds since the program started, or 0 to show the next step immediately.</summary>
    float mLastThreePointUpdateTimeStamp;

    /// <summary>
    /// Text about the current step of the update. Animated dots are shown behind it, which restart when the text changes.
    /// </summary>
    public string VerstionStageTip
    {
        get => mVerstionStageTip;
        set
        {
            if (mVerstionStageTip == value) return;
            mVerstionStageTip = value;
            ShowStageTip(value);
            // The next frame shows all three dots behind the text. After them, the dots begin again with a single one.
            mLastThreePointUpdateTimeStamp = 0f;
            mThreePointIndex = ThreePointStringArray.Length - 1;
        }
    }

    /// <summary>Shows the version. If a content update is expected, subscribes to its events and shows its progress.</summary>
    public void OnInit()
    {
        ShowVersion();
        var isUpdateExpected = VersionConst.NeedVersionUpdate() && MainLoop.Instance is { NeedHandleHotfix: true };
        if (!isUpdateExpected || VersionUpdateSystem.Instance is not { } update)
        {
            SwitchMode(isVersionUpdate: false);
            return;
        }
        SwitchMode(isVersionUpdate: true);
        VerstionStageTip = "";
        SetText(VersionSpeedTip, "");
        ShowProgress("", 0f);
        update.ErrorEvent += ErrorEvent;
        update.FinishEvent += FinishEvent;
        update.StageEvent += StageEvent;
        update.ProgressEvent += ProgressEvent;
        update.ConfirmLoadloadingEvent += ConfirmLoadloadingEvent;
    }

    /// <summary>Unsubscribes from the content update and resets the panel's state.</summary>
    public void Clear()
    {
        if (VersionUpdateSystem.Instance is { } update)
        {
            update.ErrorEvent -= ErrorEvent;
            update.FinishEvent -= FinishEvent;
            update.StageEvent -= StageEvent;
            update.ProgressEvent -= ProgressEvent;
            update.ConfirmLoadloadingEvent -= ConfirmLoadloadingEvent;
        }
        if (VersionUpdateTip.IsAlive()) VersionUpdateTip.Object.SetActive(false);
        mServerNotOpenContext = null;
        mLastServerNotOpenUpdateTimeStamp = 0f;
        mVerstionStageTip = "";
    }

    /// <summary>Shows or hides the controls for the progress of the content update.</summary>
    public void SwitchMode(bool isVersionUpdate)
    {
        if (VersionUpdateRoot.IsAlive()) VersionUpdateRoot.SetActive(isVersionUpdate);
    }

    /// <summary>Starts the content update again from the beginning and subscribes to its events.</summary>
    public void RestartHotUpdate()
    {
        HidePopup();
        Clear();
        OnInit();
        StageEvent(VersionUpdateStage.GetBackdoorInfo);
        MainLoop.Instance?.ReStartVersionUpdate();
    }

    /// <summary>Returns a text of the launch panels in the player's language.</summary>
    public static string GetString(string key) => VersionUpdateLanguage.Current?.GetString(key) ?? "";

    protected override void OnCreated() => OnInit();
    protected override void OnStarted() => HidePopup();
    protected override void OnDestroyed() => Clear();

    protected override void OnFrame()
    {
        if (mServerNotOpenContext is not null) UpdateServerNotOpen();
        else if (mVerstionStageTip.Length > 0) MoveDots();
    }

    /// <summary>Shows the next step of the animated dots behind the text when the last step is old enough.</summary>
    void MoveDots()
    {
        var now = Clock.RealTime;
        var isFirstStep = mLastThreePointUpdateTimeStamp <= 0f;
        if (!isFirstStep && now - mLastThreePointUpdateTimeStamp < mThreePointUpdateInterval) return;
        ShowStageTip(mVerstionStageTip + ThreePointStringArray[mThreePointIndex]);
        mLastThreePointUpdateTimeStamp = now;
        mThreePointIndex = (mThreePointIndex + 1) % ThreePointStringArray.Length;
    }

    /// <summary>Called when the content update begins its next stage: shows a text about it.</summary>
    internal void StageEvent(VersionUpdateStage stage)
    {
        switch (stage)
        {
            case VersionUpdateStage.GetBackdoorInfo or VersionUpdateStage.GetServerVersionInfo or VersionUpdateStage.AnalysisPatchInfos:
                VerstionStageTip = GetString("CheckingVersionUpdate");
                break;
            case VersionUpdateStage.DownloadPatches:
                VerstionStageTip = string.Format(GetString("DownloadingPatch"), DownloadSize);
                break;
            case VersionUpdateStage.ApplayPatches:
                VerstionStageTip = GetString("InstallingPatch");
                SetText(VersionSpeedTip, "");
                break;
            case VersionUpdateStage.Done:
                VerstionStageTip = "";
                ShowVersion();
                break;
            // The update reports no other stage. Only None is left, which stands for no update, so clear the texts.
            default:
                VerstionStageTip = "";
                SetText(VersionVersionTip, "");
                break;
        }
    }

    /// <summary>Called while patches are downloaded: shows the progress.</summary>
    /// <param name="percent">Downloaded share, from 0 to 1.</param>
    /// <param name="speed">Download speed. The panel does not show it.</param>
    internal void ProgressEvent(float percent, ulong speed)
    {
        // The download fills the part of the bar that is still empty at its beginning.
        var fill = (float)(percent * (1.0 - FirstProgress) + FirstProgress);
        ShowProgress($"{(int)(fill * 100f)}%", fill);
    }

    /// <summary>Called when the content update has finished: hides its progress.</summary>
    void FinishEvent(List<VersionUpdateItem> loadedPatchInfo)
    {
        ShowProgress("[100%]", 1f);
        Clear();
        SwitchMode(isVersionUpdate: false);
    }

    /// <summary>Size of all patches that have to be downloaded, as text with a unit.</summary>
    static string DownloadSize => GameTool.GetDownloadTotalSize(VersionUpdateSystem.Instance?.TotalPatchSize ?? 0);

    /// <summary>Shows the version of the installed content, including its patches.</summary>
    void ShowVersion()
    {
        var appVersion = VersionUpdateSystem.Instance?.CurrentAppVersion ?? VersionConst.CurrentAppVersion;
        var version = "Ver: " + appVersion.GetVersionStringWithPatch();
        if (MainLoop.Instance is { } main) main.version = version;
        SetText(VersionVersionTip, version);
    }

    void ShowStageTip(string text)
    {
        if (!VersionUpdateTip.IsAlive()) return;
        VersionUpdateTip.text = text;
        VersionUpdateTip.Object.SetActive(text.Length > 0);
    }

    void ShowProgress(string text, float fill)
    {
        SetText(VersionUpdateProgressLabel, text);
        if (VersionUpdateProgressBar.IsAlive()) VersionUpdateProgressBar.fillAmount = fill;
    }

    /// <summary>Sets the text of a label, if the template has this label.</summary>
    static void SetText(UILabel? label, string text)
    {
        if (label.IsAlive()) label.text = text;
    }
}
