using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Brings the installed content up to date before the scripts start: finds, downloads, verifies and unpacks what is new.</summary>
public sealed partial class VersionUpdateSystem : Component
{
    const float RequestTimeOut = 10f;

    /// <summary>Seconds between two looks whether another window has finished its update.</summary>
    const float LockInterval = 0.2f;

    readonly List<VersionUpdateItem> mLoadingPatchInfos = [];
    VersionUpdateInfo? mVersionUpdateInfo;
    PatchDownload? download;
    HttpRequest? request;
    Routine? update, hotfix;
    IDisposable? updateLock;
    Task? unpacking;
    bool mRunInBackground;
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

    /// <summary>The patches belong to an older package, or a damaged file has made them void: the next run drops them.</summary>
    public static bool HasUselessPatches => File.Exists(VersionConst.PatchedVersionPath) && VersionConst.PatchedVersion < VersionConst.ReleasedAppVersion;

    /// <summary>Reads the patch level, and drops the patches of an older package.</summary>
    public void Init()
    {
        Instance = this;
        Bundle.Unreadable -= PatchedFiles.Doubt;
        Bundle.Unreadable += PatchedFiles.Doubt;
        DropPatches(isStart: true);
        CurrentAppVersion = VersionConst.NeedVersionUpdate() ? VersionConst.CurrentAppVersion : VersionConst.ReleasedAppVersion;
    }

    public void Execute()
    {
        if (update is { IsDone: false }) RestoreSetting();
        (mSleepTimeoutSetting, mRunInBackground) = (App.SleepTimeout, App.RunInBackground);
        (App.SleepTimeout, App.RunInBackground) = (App.NeverSleep, true);
        Clear();
        DropPatches();
        CurrentAppVersion = VersionConst.CurrentAppVersion;
        update = Run(Guard(UpdateVersion()));
    }

    public void Clear()
    {
        DebugUtil.LogI("Clear");
        TotalPatchSize = 0;
        mVersionUpdateStage = VersionUpdateStage.None;
        ConfirmDownload = false;
        mLoadingPatchInfos.Clear();
        download?.Stop();
        download = null;
        request?.Dispose();
        update?.Stop();
        // a run that is broken off here must not write into the next one's files
        if (unpacking != null) Task.WaitAny(unpacking);
        updateLock?.Dispose();
        updateLock = null;
    }

    public void RestoreSetting() => (App.SleepTimeout, App.RunInBackground) = (mSleepTimeoutSetting, mRunInBackground);

    /// <summary>Drops the patches of an older package, and those that have suffered damage.</summary>
    /// <param name="isStart">Nobody has read them yet: look whether they are whole.</param>
    public static void DropPatches(bool isStart = false)
    {
        using var held = Lock();
        // another window may be at work there
        if (held != null && (HasUselessPatches || isStart && !PatchedFiles.AreWhole())) FileUtils.DelDir(VersionConst.PatchCacheRoot);
    }

    /// <summary>Fetches the script hot fix and runs it when it is the one that the remote configuration names.</summary>
    public void UpdateLuaHotfix()
    {
        DropLuaHotfix();
        hotfix = Run(LuaHotfix.Fetch(BackdoorInfo?.LuaHotfixSha256, Host, OnHotfixError));
    }

    /// <summary>The scripts that have asked for it end: should it fail now, it is no fault of what follows.</summary>
    public void DropLuaHotfix() => hotfix?.Stop();

    protected override void OnFrame()
    {
        if (mVersionUpdateStage != VersionUpdateStage.None) download?.Update();
    }

    /// <summary>Nobody may be at work on files that somebody else uses from here on.</summary>
    protected override void OnDestroyed() => Clear();

    /// <summary>One window at a time changes the patched content. The lock lies beside its folder, which may be deleted.</summary>
    static IDisposable? Lock() => FileLock.Take(VersionConst.PatchCacheRoot + ".lock");

    IEnumerator<Wait> UpdateVersion()
    {
        DebugUtil.LogI("VersionUpdateSystem start from " + CurrentAppVersion.GetVersionStringWithPatch());
        yield return Wait.Frame;

        foreach (var wait in ReadBackdoorInfo()) yield return wait;
        UseAddresses();
        yield return Wait.Frame;

        foreach (var wait in ReadPatchList()) yield return wait;
        // another window may be at it, and leave nothing to do
        while ((updateLock = Lock()) == null) yield return Wait.Seconds(LockInterval);
        // it may have ended before it had dropped them
        if (HasUselessPatches) FileUtils.DelDir(VersionConst.PatchCacheRoot);
        // where nobody may write, old scripts would run in the new package
        if (HasUselessPatches) throw new UpdateFailure(VersionUpdateError.ApplayPatches, VersionConst.PatchCacheRoot);
        CurrentAppVersion = VersionConst.CurrentAppVersion;
        SelectPatches();
        yield return Wait.Frame;

        if (mLoadingPatchInfos.Count > 0)
        {
            foreach (var wait in DownloadPatches()) yield return wait;
            foreach (var wait in ApplayPatches()) yield return wait;
            Report(static host => host.ReportUAFinishApplyPatch());
        }
        else DebugUtil.LogI("******no patch need download");

        if (BackdoorInfo != null && DateTimeOffset.UtcNow.ToUnixTimeSeconds() < BackdoorInfo.GetServerOpenTime())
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
        var loading = download = new(mLoadingPatchInfos);
        loading.Progress += (percent, speed) => ProgressEvent?.Invoke(percent, speed);
        loading.Failed += OnError;
        TotalPatchSize = loading.Size;
        if (loading.IsDone) yield break;
        if (ConfirmLoadloadingEvent == null) ConfirmDownload = true;
        else ConfirmLoadloadingEvent();
        while (!ConfirmDownload) yield return Wait.Frame;
        loading.Start();
        OnStage(VersionUpdateStage.DownloadPatches);
        yield return Wait.Frame;
        while (!loading.IsDone) yield return Wait.Frame;
    }

    IEnumerable<Wait> ApplayPatches()
    {
        OnStage(VersionUpdateStage.ApplayPatches);
        for (var i = 0; i < 3; i++) yield return Wait.Frame;

        // a later package recognises what is half unpacked by the level beside it
        if (!File.Exists(VersionConst.PatchedVersionPath)) SavePatchedVersion(CurrentAppVersion);
        var archives = mLoadingPatchInfos.SelectMany(static item => item.Patches).Select(static patch => $"{VersionConst.PatchTmpRoot}/{patch.TmpName}").ToArray();
        var work = unpacking = Task.Run(() => PatchedFiles.Unpack(archives));
        while (!work.IsCompleted) yield return Wait.Frame;
        // the recorded level stays where the run began, so that the next one applies the whole chain again
        if (work.Exception is { } failure) throw new UpdateFailure(VersionUpdateError.ApplayPatches, failure.GetBaseException().Message);
        foreach (var archive in archives) FileUtils.DeleteFile(archive);
        SavePatchedVersion(mLoadingPatchInfos.FindLast(static item => item.Patches.Count > 0)?.Version ?? CurrentAppVersion);
        yield return Wait.Frame;
    }

    void SavePatchedVersion(AppVersion reached)
    {
        if (!FileUtils.WriteFile(VersionConst.PatchedVersionPath, Json.Write(reached), flush: true))
            throw new UpdateFailure(VersionUpdateError.SavePatchVersion, VersionConst.VersionFileName);
        CurrentAppVersion = reached;
    }

    /// <summary>An update that runs meanwhile is not at fault, and goes on.</summary>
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
