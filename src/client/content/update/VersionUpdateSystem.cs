using System.Security.Cryptography;
using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Brings the installed content up to date before the scripts start: finds, downloads, verifies and unpacks what is new.</summary>
public sealed partial class VersionUpdateSystem : Component
{
    const float RequestTimeOut = 10f;
    const int MaxTryCount = 3;

    readonly List<VersionUpdateItem> mLoadingPatchInfos = [];
    VersionUpdateInfo? mVersionUpdateInfo;
    NetLoadSystem? mNetLoadSystem;
    HttpRequest? request;
    Routine? update;
    bool mAllLoadFinish, mRunInBackground;
    int mSleepTimeoutSetting = App.NeverSleep;

    public static VersionUpdateSystem? Instance { get; private set; }

    /// <summary>The application around the update; without one nothing is reported and no hot fix runs.</summary>
    public IUpdateHost? Host { get; set; }

    public event Action<VersionUpdateStage>? StageEvent;

    /// <summary>Share of the download, 0 to 1, and the bytes received in the last window of at least a second.</summary>
    public event Action<float, ulong>? ProgressEvent;

    /// <summary>The run has ended with an error; a retry is a new <see cref="Execute"/>.</summary>
    public event Action<VersionUpdateError, object?>? ErrorEvent;

    /// <summary>The run has ended well. The list of what was applied is emptied right after the event.</summary>
    public event Action<List<VersionUpdateItem>>? FinishEvent;

    /// <summary>The size to download is known: the handler sets <see cref="ConfirmDownload"/>, now or later. Without a handler the download begins at once.</summary>
    public event Action? ConfirmLoadloadingEvent;

    public VersionUpdateStage mVersionUpdateStage { get; private set; }
    public AppVersion CurrentAppVersion { get; private set; }
    public ulong TotalPatchSize { get; private set; }

    /// <summary>The remote configuration last read.</summary>
    public BackdoorInfo? BackdoorInfo { get; private set; }

    public bool ConfirmDownload { get; set; }

    /// <summary>Reads the patch level, and drops the patches of an older package.</summary>
    public void Init()
    {
        Instance = this;
        CurrentAppVersion = VersionConst.ReleasedAppVersion;
        if (!VersionConst.NeedVersionUpdate()) return;
        if (File.Exists(VersionConst.PatchedVersionPath) && VersionConst.PatchedVersion < VersionConst.ReleasedAppVersion)
            FileUtils.DelDir(VersionConst.PatchCacheRoot);
        CurrentAppVersion = VersionConst.CurrentAppVersion;
    }

    public void Execute()
    {
        if (update is { IsDone: false }) RestoreSetting();
        (mSleepTimeoutSetting, mRunInBackground) = (App.SleepTimeout, App.RunInBackground);
        (App.SleepTimeout, App.RunInBackground) = (App.NeverSleep, true);
        Clear();
        update = Run(Guard(UpdateVersion()));
    }

    public void Clear()
    {
        DebugUtil.LogI("Clear");
        TotalPatchSize = 0;
        mVersionUpdateStage = VersionUpdateStage.None;
        mAllLoadFinish = ConfirmDownload = false;
        mLoadingPatchInfos.Clear();
        DropDownloads();
        request?.Dispose();
        update?.Stop();
    }

    public void RestoreSetting() => (App.SleepTimeout, App.RunInBackground) = (mSleepTimeoutSetting, mRunInBackground);

    /// <summary>Fetches the script hot fix and runs it when it is the one that the remote configuration names.</summary>
    public void UpdateLuaHotfix() => Run(FetchLuaHotfix());

    protected override void OnFrame()
    {
        if (mVersionUpdateStage != VersionUpdateStage.None) mNetLoadSystem?.Update();
    }

    IEnumerator<Wait> UpdateVersion()
    {
        DebugUtil.LogI("VersionUpdateSystem start from " + CurrentAppVersion.GetVersionStringWithPatch());
        yield return Wait.Frame;

        foreach (var wait in ReadBackdoorInfo()) yield return wait;
        UseAddresses();
        yield return Wait.Frame;

        foreach (var wait in ReadPatchList()) yield return wait;
        SelectPatches();
        yield return Wait.Frame;

        if (mLoadingPatchInfos.Count > 0)
        {
            foreach (var wait in DownloadPatches()) yield return wait;
            while (!mAllLoadFinish) yield return Wait.Frame;
            foreach (var wait in ApplayPatches()) yield return wait;
            Report(static host => host.ReportUAFinishApplyPatch());
        }
        else DebugUtil.LogI("******no patch need download");

        if (BackdoorInfo != null && DateTimeOffset.UtcNow.ToUnixTimeSeconds() < BackdoorInfo.ServerOpenTime)
            throw new UpdateFailure(VersionUpdateError.ServerNotOpen, BackdoorInfo);
        yield return Wait.Frame;

        DebugUtil.LogI("VersionUpdateSystem.OnFinish*********************");
        RestoreSetting();
        OnStage(VersionUpdateStage.Done);
        FinishEvent?.Invoke(mLoadingPatchInfos);
        Clear();
    }

    /// <summary>A report that fails costs nobody the update.</summary>
    void Report(Action<IUpdateHost> report)
    {
        try { if (Host != null) report(Host); }
        catch (Exception failure) { Log.Exception(failure); }
    }

    IEnumerable<Wait> ReadBackdoorInfo()
    {
        OnStage(VersionUpdateStage.GetBackdoorInfo);
        var url = VersionConst.VersionBackdoorUrl;
        DebugUtil.LogI("GetBackdoorInfo:" + url);
        request = new HttpRequest(url) { TimeOut = RequestTimeOut }.Send();
        yield return Wait.Until(() => request.IsDone);
        if (request.Failed)
        {
            DebugUtil.LogI("GetBackdoorInfo Error: " + (request.Error ?? "empty"));
            DebugUtil.LogI("GetBackdoorInfo Error: " + url);
            throw new UpdateFailure(VersionUpdateError.DownloadBackdoorError, request.Error);
        }
        var text = request.Text;
        if (text == "") throw new UpdateFailure(VersionUpdateError.ParseBackdoorConfigError, text);
        try { BackdoorInfo = Json.Read<BackdoorInfo>(text); }
        catch (Exception) { throw new UpdateFailure(VersionUpdateError.ParseBackdoorConfigError, "错误原因：可能Json的文件格式不是UTF-8，需要修改。\n" + text); }
        if (BackdoorInfo.LogMask >= 0) DebugUtil.SetLogLevel((DebugUtil.LogLevel)BackdoorInfo.LogMask);
        DebugPanelCtrl.EnablePopup = BackdoorInfo.EnableStackTrace;
        VersionConst.PatchInfoUrl = BackdoorInfo.PatchInfoUrl;
        Report(static host => host.ReportUAFinishBackdoor());
    }

    void UseAddresses()
    {
        if (BackdoorInfo is not { } info) return;
        if (new AppVersion(info.LastestVersion) > VersionConst.CurrentAppVersion)
            throw new UpdateFailure(info.PackageUrl.Contains(App.Identifier) ? VersionUpdateError.NeedForceUpdate : VersionUpdateError.NeedChangePackage, info);
        VersionConst.BackdoorServerUrl = info.ServerAddr;
        VersionConst.BackdoorServerPort = info.ServerPort;
        if (info.HotFixUrl != "") VersionConst.HotFixUrl = info.HotFixUrl;
    }

    IEnumerable<Wait> ReadPatchList()
    {
        OnStage(VersionUpdateStage.GetServerVersionInfo);
        var url = VersionConst.PatchInfoUrl;
        DebugUtil.LogI("cdn:" + url);
        request = new HttpRequest(url) { TimeOut = RequestTimeOut }.Send();
        yield return Wait.Until(() => request.IsDone);
        if (request.Failed)
        {
            DebugUtil.LogI($"GetServerVersionInfo Error: {request.Error ?? "empty"} {url}");
            throw new UpdateFailure(VersionUpdateError.DownloadVersionInfoError, request.Error);
        }
        var text = request.Text;
        if (text == "") yield break;
        try { mVersionUpdateInfo = Json.Read<VersionUpdateInfo>(text); }
        catch (Exception) { throw new UpdateFailure(VersionUpdateError.ParseUpdateInfoError, text); }
    }

    void SelectPatches()
    {
        OnStage(VersionUpdateStage.AnalysisPatchInfos);
        try { mLoadingPatchInfos.AddRange(MissingPatches()); }
        // whatever the list is like, the player must hear of it
        catch (Exception failure) { throw new UpdateFailure(VersionUpdateError.AnalysisPatchInfosError, failure.Message); }
    }

    List<VersionUpdateItem> MissingPatches()
    {
        if (mVersionUpdateInfo is not { VersionUpdateItems.Count: > 0 } list)
        {
            DebugUtil.LogI("******not need update version00");
            return [];
        }
        var version = VersionConst.CurrentAppVersion;
        var item = PatchSelection.Find(list, version);
        var last = item?.Version ?? CurrentAppVersion;
        DebugUtil.LogI("****** OMG lastCurrentVersionUpdateItem = " + item?.Version.GetVersionStringWithPatch());
        DebugUtil.LogI("****** OMG lastAppVersion = " + last.GetVersionStringWithPatch());
        DebugUtil.LogI("****** OMG mCurrentVersion = " + CurrentAppVersion.GetVersionStringWithPatch());
        if (last > CurrentAppVersion) return PatchSelection.Select(list, version, CurrentAppVersion);
        DebugUtil.LogI("******not need update version");
        return [];
    }

    IEnumerable<Wait> DownloadPatches()
    {
        Report(static host => host.ReportUAStartDownloadPatch());
        FileUtils.CreateDirectory(VersionConst.PatchTmpRoot);
        mNetLoadSystem = new NetLoadSystem();
        mNetLoadSystem.NetOneFinishEvent += OnOneLoaded;
        mNetLoadSystem.NetAllFinishEvent += OnAllLoaded;
        mNetLoadSystem.NetProgressEvent += OnProgress;
        mNetLoadSystem.NetErrorEvent += OnLoadFailed;
        TotalPatchSize = 0;
        var queued = false;
        foreach (var item in mLoadingPatchInfos)
        {
            foreach (var patch in item.Patches)
            {
                // archives carry scripts: what can't be verified is not fetched
                if (patch.Md5 == "") throw new UpdateFailure(VersionUpdateError.DownloadPatches, patch.PatchName);
                TotalPatchSize += patch.FileSize;
                mNetLoadSystem.AddTask(new NetLoadParam
                {
                    Url = $"{VersionConst.GetPatchUrl(item.Version)}/{patch.PatchName}",
                    FileName = TmpName(item, patch),
                    MaxTryCount = MaxTryCount,
                    Md5 = patch.Md5,
                    Size = patch.FileSize,
                });
                queued = true;
            }
        }
        if (!queued)
        {
            mAllLoadFinish = true;
            yield break;
        }
        if (ConfirmLoadloadingEvent == null) ConfirmDownload = true;
        else ConfirmLoadloadingEvent();
        while (!ConfirmDownload) yield return Wait.Frame;
        mNetLoadSystem.Start();
        OnStage(VersionUpdateStage.DownloadPatches);
        yield return Wait.Frame;
    }

    /// <summary>Two versions of one run may have archives of the same name.</summary>
    string TmpName(VersionUpdateItem item, PatchInfo patch) =>
        mLoadingPatchInfos.Find(first => first.Patches.Exists(other => other.PatchName == patch.PatchName)) == item
            ? patch.PatchName
            : $"{item.Version}-{patch.PatchName}";

    void OnOneLoaded(NetLoadParam param, byte[] body)
    {
        DebugUtil.LogI("one patch download finish:" + param.Url);
        if (!FileUtils.WriteFile($"{VersionConst.PatchTmpRoot}/{param.FileName}", body)) OnError(VersionUpdateError.SavePatchError, param.FileName);
    }

    void OnAllLoaded()
    {
        mAllLoadFinish = true;
        DropDownloads();
    }

    void OnProgress(float percent, ulong speed) => ProgressEvent?.Invoke(percent, speed);

    void OnLoadFailed(NetLoadParam param) => OnError(VersionUpdateError.DownloadPatches, param.FileName);

    void DropDownloads()
    {
        if (mNetLoadSystem is not { } dropped) return;
        mNetLoadSystem = null;
        dropped.NetOneFinishEvent -= OnOneLoaded;
        dropped.NetAllFinishEvent -= OnAllLoaded;
        dropped.NetProgressEvent -= OnProgress;
        dropped.NetErrorEvent -= OnLoadFailed;
        dropped.Reset();
    }

    IEnumerable<Wait> ApplayPatches()
    {
        OnStage(VersionUpdateStage.ApplayPatches);
        for (var i = 0; i < 3; i++) yield return Wait.Frame;

        // a later package recognises what is half unpacked by the level beside it
        if (!File.Exists(VersionConst.PatchedVersionPath)) SavePatchedVersion(CurrentAppVersion);
        var reached = CurrentAppVersion;
        try
        {
            foreach (var item in mLoadingPatchInfos)
            {
                foreach (var patch in item.Patches)
                {
                    var archive = $"{VersionConst.PatchTmpRoot}/{TmpName(item, patch)}";
                    ZipHelper.UnZip(archive, VersionConst.PatchResourceRoot, overWrite: true);
                    FileUtils.DeleteFile(archive);
                }
                if (item.Patches.Count > 0) reached = item.Version;
            }
        }
        catch (Exception failure)
        {
            // the recorded level stays where the run began, so that the next one applies the whole chain again
            throw new UpdateFailure(VersionUpdateError.ApplayPatches, failure.Message);
        }
        SavePatchedVersion(reached);
        yield return Wait.Frame;
    }

    void SavePatchedVersion(AppVersion reached)
    {
        if (!FileUtils.WriteFile(VersionConst.PatchedVersionPath, Json.Write(reached)))
            throw new UpdateFailure(VersionUpdateError.SavePatchVersion, VersionConst.VersionFileName);
        CurrentAppVersion = reached;
    }

    IEnumerator<Wait> FetchLuaHotfix()
    {
        var url = VersionConst.LuaHotfixUrl;
        DebugUtil.LogI("LuaHotfix:" + url);
        using var fetched = new HttpRequest(url) { TimeOut = RequestTimeOut }.Send();
        yield return Wait.Until(() => fetched.IsDone);
        if (fetched.Failed)
        {
            DebugUtil.LogI("LuaHotfix Request Error: " + (fetched.Error ?? "empty"));
            OnHotfixError(VersionUpdateError.DownloadVersionInfoError, fetched.Error);
            yield break;
        }
        if (fetched.Body.Length == 0) yield break;
        try
        {
            if (BackdoorInfo?.LuaHotfixSha256 != Convert.ToHexStringLower(SHA256.HashData(fetched.Body)))
                throw new InvalidDataException("The hot fix is not the one that the remote configuration names.");
            if (Host == null) throw new InvalidOperationException("No script state is there to take the hot fix.");
            Host.InstallLuaHotfix(fetched.Text);
        }
        catch (Exception failure)
        {
            DebugUtil.LogE("LuaHotfix refused: " + failure.Message);
            OnHotfixError(VersionUpdateError.ParseUpdateInfoError, fetched.Text);
        }
    }

    /// <summary>The scripts of before a restart may have asked: that is no fault of the update that runs now.</summary>
    void OnHotfixError(VersionUpdateError error, object? detail)
    {
        if (update is not { IsDone: false }) OnError(error, detail);
    }

    IEnumerator<Wait> Guard(IEnumerator<Wait> steps)
    {
        while (true)
        {
            try
            {
                if (!steps.MoveNext()) yield break;
            }
            catch (UpdateFailure failure)
            {
                OnError(failure.Error, failure.Detail);
                yield break;
            }
            catch (Exception failure)
            {
                Log.Exception(failure);
                OnError(VersionUpdateError.AnalysisPatchInfosError, failure.Message);
                yield break;
            }
            yield return steps.Current;
        }
    }

    void OnError(VersionUpdateError error, object? detail)
    {
        DebugUtil.LogI("OnError:" + error);
        DebugUtil.LogE(detail?.ToString() ?? "");
        RestoreSetting();
        Clear();
        ErrorEvent?.Invoke(error, detail);
    }

    void OnStage(VersionUpdateStage stage)
    {
        DebugUtil.LogI($"VersionUpdateSystem stage:{stage} enabled:{Enabled}");
        mVersionUpdateStage = stage;
        StageEvent?.Invoke(stage);
    }
}
