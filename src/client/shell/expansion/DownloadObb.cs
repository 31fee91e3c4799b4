using System.Security.Cryptography;
using Trelm.Content;
using Trelm.Foundation;
using Trelm.UI;

namespace Trelm.Shell;

/// <summary>
/// Controls the first scene: checks that the device can draw the game, downloads the package's expansion file (OBB) if it is missing, and
/// then loads the main scene.
/// </summary>
public sealed class DownloadObb : Component
{
    const string MainScene = "BattleMap";

    /// <summary>Seconds to wait for the remote configuration.</summary>
    const float RequestTimeOut = 10f;

    public const string m_UpdateTip = "New update detected. Size: {0}MB. Tap to proceed with download.";
    public const string m_NetWorkErrorTip = "Connect to a network and try again.";
    public const string m_DownLoadErrorTip = "Download failed. Try again.";
    public const string m_ObbMd5ErrorTip = "Download of data package failed.Please download again";

    public UIImage? progressImg;
    public GameObject? progressUI;
    public GameObject? UpdateTipUI;
    public UILabel? UpdateTipLabel;
    public GameObject? ErrorTipUI;
    public UILabel? ErrorTipLabel;

    CDNDownLoader? m_obbDownloader;

    /// <summary>Address of the expansion file, or empty until the remote configuration has been loaded.</summary>
    string m_ObbUrl = "";

    /// <summary>Expected MD5 hash of the expansion file, or empty until the remote configuration has been loaded.</summary>
    string m_ObbMd5 = "";

    /// <summary>Length of the expansion file in bytes, or -1 while it is unknown.</summary>
    long m_ObbFileLength = -1;

    /// <summary>True when the expansion file has been downloaded and the application's activity restarts.</summary>
    bool m_DownLoadEnd;

    bool isMainSceneRequested;

    /// <summary>The action of the button in the current message.</summary>
    Action? m_OnOkClick;

    public void OnOkClick()
    {
        Show(UpdateTipUI, false);
        m_OnOkClick?.Invoke();
    }

    public void OnCancelClick() => App.Quit();
    public void OnErrorOkClick() => App.Quit();

    /// <summary>Called when the player has answered the request for access to the storage.</summary>
    public void CheckObbPermissionCallBack() => CheckObbOnStart();

    public void HandlerRestart() => LoadMainScene();

    /// <summary>Loads the main scene if the expansion file is there. Otherwise, starts to obtain the file.</summary>
    public void CheckObbOnStart()
    {
        if (CheckObbExist()) LoadMainScene();
    }

    /// <summary>Shows an error when the device cannot draw the game. Otherwise, starts to look for the expansion file.</summary>
    protected override void OnStarted()
    {
        // The game draws its units with instancing, so it cannot run on a device without it.
        Log.Info($"supportsInstancing:{Graphics.SupportsInstancing} graphicsDeviceVersion:{Graphics.DeviceVersion}");
        if (!Graphics.SupportsInstancing)
        {
            Log.Info("systemLanguage:" + App.Language);
            // As on other devices, the progress bar is visible from the beginning. OnFrame does not show it here, because there is no
            // downloader.
            Show(progressUI, true);
            Show(ErrorTipUI, true);
            SetText(ErrorTipLabel, NotSupportedText.In(App.Language));
            return;
        }
        m_obbDownloader = new CDNDownLoader();
        Init();
    }

    /// <summary>Shows the progress of the download.</summary>
    protected override void OnFrame()
    {
        if (m_obbDownloader is not { isDone: false } loader) return;
        Show(progressUI, true);
        if (progressImg != null) progressImg!.fillAmount = (float)loader.progress;
    }

    protected override void OnAppPause(bool paused)
    {
        // The application's activity has restarted after the download. This has mounted the expansion file, so the main scene can use it.
        if (!paused && m_DownLoadEnd) LoadMainScene();
    }

    /// <summary>Loads the remote configuration if necessary, and then checks the expansion file.</summary>
    void Init()
    {
        Log.Info("StartInit");
        if (Network.Reachability == NetworkReachability.None) OnError(DownLoadObbError.NetWorkError);
        else if (m_ObbUrl == "") Run(GetBackDoorInfo());
        else CheckObbOnStart();
    }

    /// <summary>Downloads the remote configuration, which contains the address and the hash of the expansion file.</summary>
    IEnumerator<Wait> GetBackDoorInfo()
    {
        // The time makes every address different, so that caches on the way to the server cannot return an old configuration.
        var url = $"{VersionConst.BackdoorRootUrl}/{GameConst.OsDir}{AppConfigScript.backdoorMode}.json?{DateTime.Now}";
        Log.Info("backDoorUrl:" + url);
        using var request = new HttpRequest(url) { TimeOut = RequestTimeOut }.Send();
        yield return Wait.Until(() => request.IsDone);
        Log.Info("GetBackDoorEnd");
        if (request.Failed)
        {
            Log.Info($"GetBackDoorFail,networkError:{request.IsNetworkError},httpError:{request.IsHttpError},"
                + $"requestError:{request.Error}.");
        }
        else if (ReadBackDoorInfo(request.Text))
        {
            CheckObbOnStart();
            yield break;
        }
        OnError(DownLoadObbError.GetBackDoorFileError);
    }

    /// <summary>Reads the address and the hash of the expansion file. Returns false when the remote configuration lacks them.</summary>
    bool ReadBackDoorInfo(string text)
    {
        if (text == "") return false;
        try
        {
            var info = Json.Read<BackdoorInfo>(text);
            Log.Info("GetBackDoorInfo,obbPath:" + info.AndroidObbUrl);
            Log.Info("GetBackDoorInfo,obbMD5:" + info.AndroidObbMd5);
            // The expansion file is checked against its MD5 hash. Without the hash, every file would count as damaged.
            var isHashMissing = info.AndroidObbMd5 == "" && NeedsExpansionFile;
            if (info.AndroidObbUrl == "" || isHashMissing) return false;
            m_ObbUrl = info.AndroidObbUrl;
            m_ObbMd5 = info.AndroidObbMd5;
            return true;
        }
        catch (Exception exception)
        {
            Log.Error(exception.ToString());
            return false;
        }
    }

    /// <summary>True on Android. On other systems, the package contains all files.</summary>
    static bool NeedsExpansionFile => ObbAndroidImpl.System != null;

    /// <summary>Returns true when the game can start. Otherwise, the steps to obtain the expansion file have been started.</summary>
    bool CheckObbExist()
    {
        if (!NeedsExpansionFile) return true;
        if (m_ObbMd5 == "")
        {
            // The configuration with the expected hash has not been loaded yet, so every file would count as damaged. Load it first.
            Init();
            return false;
        }
        var folder = ObbAndroidImpl.GetExpansionFilePath();
        Log.Info("CheckObbExist,expPath:" + folder);
        if (folder != null && IsMainObbIntact()) return true;
        // Either there is no intact file, or the game has no access to it. So ask for access to the storage, and offer the download as
        // well. After the player's answer about the access, CheckObbPermissionCallBack() checks the file again.
        ObbAndroidImpl.CheckObbPermission();
        // Without a storage, there is no place for the file.
        if (folder != null) OfferDownload();
        return false;
    }

    /// <summary>Returns true when the expansion file exists and matches its hash. A damaged file is deleted.</summary>
    bool IsMainObbIntact()
    {
        var path = ObbAndroidImpl.GetMainOBBPath();
        Log.Info("IsMainOBBExists,filePath:" + path);
        if (!File.Exists(path)) return false;
        string hash;
        using (var file = File.OpenRead(path)) hash = Convert.ToHexStringLower(MD5.HashData(file));
        var isIntact = hash == m_ObbMd5;
        Log.Info($"IsMainOBBExists,md5:{hash},expected:{m_ObbMd5},same:{isIntact}");
        if (isIntact) return true;
        FileUtils.DeleteFile(path);
        return false;
    }

    /// <summary>Tells the player the size of the expansion file, and downloads the file after a confirmation.</summary>
    void OfferDownload()
    {
        if (m_ObbFileLength >= 0)
        {
            const long BytesPerMegabyte = 1 << 20;
            // The size is rounded down to whole megabytes, and shown in the form "12.00".
            var megabytes = m_ObbFileLength / BytesPerMegabyte;
            ShowTip(string.Format(m_UpdateTip, megabytes.ToString("0.00")), StartDownLoad);
            return;
        }
        if (Network.Reachability == NetworkReachability.None)
        {
            OnError(DownLoadObbError.NetWorkError);
            return;
        }
        // The size is not known yet. Ask the server for it, and then call this method again.
        Run(CDNDownLoader.GetFileTotalLength(m_ObbUrl, (ok, length) =>
        {
            if (!ok)
            {
                OnError(DownLoadObbError.GetObbFileLengthError);
                return;
            }
            Log.Info("getFileLength:" + length);
            m_ObbFileLength = length;
            OfferDownload();
        }));
    }

    void StartDownLoad() => Run(m_obbDownloader!.Start(m_ObbUrl, ObbAndroidImpl.GetMainOBBPath()!, OnDownLoadEnd));

    /// <summary>
    /// Called when a download has ended. Continues an incomplete download, asks the player after an error, and restarts the application's
    /// activity when the file is complete and undamaged.
    /// </summary>
    void OnDownLoadEnd(bool isComplete, bool hasFailed)
    {
        if (!isComplete)
        {
            if (hasFailed) ShowTip(m_DownLoadErrorTip, StartDownLoad);
            else StartDownLoad();
            return;
        }
        if (!IsMainObbIntact())
        {
            ShowTip(m_ObbMd5ErrorTip, Init);
            return;
        }
        Log.Info("DownLoadEnd");
        // The restart of the activity pauses the application. When the application continues, OnAppPause() loads the main scene.
        m_DownLoadEnd = true;
        ObbAndroidImpl.DoActivityRestart();
    }

    /// <summary>Tells the player about an error, and starts again from the beginning after a confirmation.</summary>
    void OnError(DownLoadObbError error)
    {
        Log.Info("OnError:" + error);
        ShowTip(error == DownLoadObbError.NetWorkError ? m_NetWorkErrorTip : m_DownLoadErrorTip, Init);
    }

    void ShowTip(string text, Action onOk)
    {
        m_OnOkClick = onOk;
        Show(UpdateTipUI, true);
        SetText(UpdateTipLabel, text);
    }

    void LoadMainScene()
    {
        if (isMainSceneRequested) return;
        isMainSceneRequested = true;
        Scenes.Load(MainScene);
    }

    static void Show(GameObject? shown, bool active)
    {
        if (shown != null) shown!.SetActive(active);
    }

    /// <summary>Sets the text of a label, if the scene has this label.</summary>
    static void SetText(UILabel? label, string text)
    {
        if (label != null) label!.text = text;
    }
}
