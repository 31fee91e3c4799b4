using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>
/// Updates the content before the scripts start. It downloads the remote configuration and the patch list, and then downloads and unpacks
/// the missing patches.
/// </summary>
public sealed partial class VersionUpdateSystem : Component
{
    const float RequestTimeOut = 10f;

    /// <summary>Seconds between two attempts to lock the patched content while another instance of the game is updating it.</summary>
    const float LockInterval = 0.2f;

    /// <summary>The patches of the running update, for each version on the way to the newest one.</summary>
    readonly List<VersionUpdateItem> mLoadingPatchInfos = [];
    VersionUpdateInfo? mVersionUpdateInfo;
    PatchDownload? download;
    HttpRequest? request;
    Routine? update, hotfix;

    /// <summary>Lock on the patched content while this instance of the game changes it.</summary>
    IDisposable? updateLock;
    Task? unpackTask;

    /// <summary>Value of <see cref="App.RunInBackground"/> before the update.</summary>
    bool mRunInBackground;

    /// <summary>Value of <see cref="App.SleepTimeout"/> before the update.</summary>
    int mSleepTimeoutSetting = App.NeverSleep;

    public static VersionUpdateSystem? Instance { get; private set; }

    /// <summary>Receives reports and runs the Lua hot fix. If it is null, nothing is reported and no hot fix runs.</summary>
    public IUpdateHost? Host { get; set; }

    /// <summary>Raised when the update begins its next step.</summary>
    public event Action<VersionUpdateStage>? StageEvent;

    /// <summary>
    /// Raised during the download. The first value is the finished part, from 0 to 1. The second one is the number of bytes that were
    /// received in about the last second.
    /// </summary>
    public event Action<float, ulong>? ProgressEvent;

    /// <summary>Raised when the update has failed. To try again, call <see cref="Execute"/>.</summary>
    public event Action<VersionUpdateError, object?>? ErrorEvent;

    /// <summary>Raised when the update has succeeded, with the applied patches. This list is cleared directly after the event.</summary>
    public event Action<List<VersionUpdateItem>>? FinishEvent;

    /// <summary>
    /// Raised when the download size is known. The download starts when the handler sets <see cref="ConfirmDownload"/>, which may be later.
    /// Without a handler, it starts immediately.
    /// </summary>
    public event Action? ConfirmLoadloadingEvent;

    public VersionUpdateStage mVersionUpdateStage { get; private set; }
    public AppVersion CurrentAppVersion { get; private set; }

    /// <summary>Number of bytes that the update has to download.</summary>
    public ulong TotalPatchSize { get; private set; }

    /// <summary>The last remote configuration that was downloaded.</summary>
    public BackdoorInfo? BackdoorInfo { get; private set; }

    /// <summary>True when the download of the patches may start. The handler of <see cref="ConfirmLoadloadingEvent"/> sets this.</summary>
    public bool ConfirmDownload { get; set; }

    /// <summary>
    /// True when the patches belong to an older package, or when a damaged file has made them unusable. The next update deletes them.
    /// </summary>
    public static bool HasUselessPatches =>
        File.Exists(VersionConst.PatchedVersionPath) && VersionConst.PatchedVersion < VersionConst.ReleasedAppVersion;

    /// <summary>Deletes unusable patches and finds out the current version.</summary>
    public void Init()
    {
        Instance = this;
        // Remove the handler before adding it, so that it is registered only once.
        Bundle.Unreadable -= PatchedFiles.InvalidatePatchesIfDamaged;
        Bundle.Unreadable += PatchedFiles.InvalidatePatchesIfDamaged;
        DropPatches(isStart: true);
        // Patches may have raised the version above that of the package. If updates are switched off, only the package counts.
        CurrentAppVersion = VersionConst.NeedVersionUpdate() ? VersionConst.CurrentAppVersion : VersionConst.ReleasedAppVersion;
    }

    /// <summary>Starts an update. An update that is still running is stopped first.</summary>
    public void Execute()
    {
        // A running update has changed the settings of the application. Restore them, so that the original values are stored below.
        var isUpdateRunning = update is { IsDone: false };
        if (isUpdateRunning) RestoreSetting();
        // Keep the device awake and the game running in the background during the update. RestoreSetting undoes this.
        mSleepTimeoutSetting = App.SleepTimeout;
        mRunInBackground = App.RunInBackground;
        App.SleepTimeout = App.NeverSleep;
        App.RunInBackground = true;
        Clear();
        DropPatches();
        CurrentAppVersion = VersionConst.CurrentAppVersion;
        update = Run(ReportFailures(UpdateVersion()));
    }

    /// <summary>Stops the running update and resets its state.</summary>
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
        // Wait until the running task has finished unpacking. Otherwise it would write to files that the next update uses. Unlike Wait,
        // WaitAny does not throw the exception of a failed task.
        if (unpackTask != null) Task.WaitAny(unpackTask);
        updateLock?.Dispose();
        updateLock = null;
    }

    /// <summary>Restores the settings of the application that <see cref="Execute"/> has changed.</summary>
    public void RestoreSetting()
    {
        App.SleepTimeout = mSleepTimeoutSetting;
        App.RunInBackground = mRunInBackground;
    }

    /// <summary>Deletes all patches if they belong to an older package or are damaged.</summary>
    /// <param name="isStart">True at program start. Only then are the files checked for damage, because nothing uses them yet.</param>
    public static void DropPatches(bool isStart = false)
    {
        using var contentLock = Lock();
        // If the lock is taken, another instance of the game is updating these files.
        if (contentLock == null) return;
        var areUnusable = HasUselessPatches || (isStart && !PatchedFiles.AreWhole());
        if (areUnusable) FileUtils.DelDir(VersionConst.PatchCacheRoot);
    }

    /// <summary>Downloads the Lua hot fix, and runs it if its hash is the one in the remote configuration.</summary>
    public void UpdateLuaHotfix()
    {
        DropLuaHotfix();
        hotfix = Run(LuaHotfix.Fetch(BackdoorInfo?.LuaHotfixSha256, Host, OnHotfixError));
    }

    /// <summary>
    /// Stops the download of a hot fix. Called when the scripts that requested it end: if it failed later, the failure would be blamed on
    /// the next update.
    /// </summary>
    public void DropLuaHotfix() => hotfix?.Stop();

    protected override void OnFrame()
    {
        if (mVersionUpdateStage != VersionUpdateStage.None) download?.Update();
    }

    /// <summary>Stops the running update, so that it no longer writes to files that the next run reads.</summary>
    protected override void OnDestroyed() => Clear();

    /// <summary>
    /// Locks the patched content, so that only one instance of the game changes it. Returns null while another one holds the lock. The lock
    /// file is next to the content folder, because that folder may be deleted.
    /// </summary>
    static IDisposable? Lock() => FileLock.Take(VersionConst.PatchCacheRoot + ".lock");

    /// <summary>Routine with all steps of an update. Between two steps, it lets the game draw a frame.</summary>
    IEnumerator<Wait> UpdateVersion()
    {
        DebugUtil.LogI("VersionUpdateSystem start from " + CurrentAppVersion.GetVersionStringWithPatch());
        yield return Wait.Frame;

        foreach (var wait in ReadBackdoorInfo()) yield return wait;
        ApplyBackdoorInfo();
        yield return Wait.Frame;

        foreach (var wait in ReadPatchList()) yield return wait;
        // Another instance of the game may be updating the same files. Wait for it, as it may leave nothing to do.
        updateLock = Lock();
        while (updateLock == null)
        {
            yield return Wait.Seconds(LockInterval);
            updateLock = Lock();
        }
        // The other instance may have been closed before it could delete unusable patches.
        if (HasUselessPatches) FileUtils.DelDir(VersionConst.PatchCacheRoot);
        // If the unusable patches cannot be deleted, for example because the folder is read-only, stop here. Otherwise the new package
        // would run old scripts.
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

        var isServerClosed = BackdoorInfo != null && DateTimeOffset.UtcNow.ToUnixTimeSeconds() < BackdoorInfo.GetServerOpenTime();
        if (isServerClosed)
            throw new UpdateFailure(VersionUpdateError.ServerNotOpen, BackdoorInfo);
        yield return Wait.Frame;

        DebugUtil.LogI("VersionUpdateSystem.OnFinish*********************");
        RestoreSetting();
        OnStage(VersionUpdateStage.Done);
        FinishEvent?.Invoke(mLoadingPatchInfos);
        Clear();
    }

    /// <summary>Reports a step to the host. If the report fails, the update continues.</summary>
    void Report(Action<IUpdateHost> report)
    {
        try { if (Host != null) report(Host); }
        catch (Exception failure) { Log.Exception(failure); }
    }

    /// <summary>Downloads the remote configuration. Applies its settings for the log and the address of the patch list.</summary>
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
        catch (Exception)
        {
            // The text means: "Reason: The JSON file may not be stored as UTF-8, and has to be changed."
            throw new UpdateFailure(VersionUpdateError.ParseBackdoorConfigError, "错误原因：可能Json的文件格式不是UTF-8，需要修改。\n" + text);
        }
        if (BackdoorInfo.LogMask >= 0) DebugUtil.SetLogLevel((DebugUtil.LogLevel)BackdoorInfo.LogMask);
        // Despite its name, this setting decides whether errors can pop up on the screen.
        DebugPanelCtrl.EnablePopup = BackdoorInfo.EnableStackTrace;
        VersionConst.PatchInfoUrl = BackdoorInfo.PatchInfoUrl;
        Report(static host => host.ReportUAFinishBackdoor());
    }

    /// <summary>Applies the server addresses of the remote configuration. Ends the update if players need a newer package first.</summary>
    void ApplyBackdoorInfo()
    {
        if (BackdoorInfo is not { } info) return;
        var needsNewPackage = new AppVersion(info.LastestVersion) > VersionConst.CurrentAppVersion;
        if (needsNewPackage)
        {
            // If the address does not contain the identifier of this app, the newer package is another app.
            var isSameApp = info.PackageUrl.Contains(App.Identifier);
            throw new UpdateFailure(isSameApp ? VersionUpdateError.NeedForceUpdate : VersionUpdateError.NeedChangePackage, info);
        }
        VersionConst.BackdoorServerUrl = info.ServerAddr;
        VersionConst.BackdoorServerPort = info.ServerPort;
        if (info.HotFixUrl != "") VersionConst.HotFixUrl = info.HotFixUrl;
    }

    /// <summary>
    /// Downloads the patch list. An empty answer is not an error: the list of an earlier attempt stays in use. If there is none, no patches
    /// are downloaded.
    /// </summary>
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

    /// <summary>Finds out which patches have to be downloaded.</summary>
    void SelectPatches()
    {
        OnStage(VersionUpdateStage.AnalysisPatchInfos);
        try { mLoadingPatchInfos.AddRange(MissingPatches()); }
        // A faulty patch list can cause any exception, and the player must be told about each of them.
        catch (Exception failure) { throw new UpdateFailure(VersionUpdateError.AnalysisPatchInfosError, failure.Message); }
    }

    /// <summary>Returns the missing patches, or an empty list if the content is up to date.</summary>
    List<VersionUpdateItem> MissingPatches()
    {
        if (mVersionUpdateInfo is not { VersionUpdateItems.Count: > 0 } list)
        {
            DebugUtil.LogI("******not need update version00");
            return [];
        }
        var version = VersionConst.CurrentAppVersion;
        // The entry is for the installed version, but its revision can be newer.
        var item = PatchSelection.Find(list, version);
        var newestVersion = item?.Version ?? version;
        DebugUtil.LogI("****** OMG lastCurrentVersionUpdateItem = " + item?.Version.GetVersionStringWithPatch());
        DebugUtil.LogI("****** OMG lastAppVersion = " + newestVersion.GetVersionStringWithPatch());
        DebugUtil.LogI("****** OMG mCurrentVersion = " + version.GetVersionStringWithPatch());
        if (newestVersion > version) return PatchSelection.Select(list, version, installedRevision: version.Revision);
        DebugUtil.LogI("******not need update version");
        return [];
    }

    /// <summary>Waits until the player confirms the download, and then downloads the missing patches.</summary>
    IEnumerable<Wait> DownloadPatches()
    {
        Report(static host => host.ReportUAStartDownloadPatch());
        FileUtils.CreateDirectory(VersionConst.PatchTmpRoot);
        var patchDownload = new PatchDownload(mLoadingPatchInfos);
        download = patchDownload;
        patchDownload.Progress += (share, speed) => ProgressEvent?.Invoke(share, speed);
        patchDownload.Failed += OnError;
        TotalPatchSize = patchDownload.Size;
        if (patchDownload.IsDone) yield break;
        // Wait until the player confirms the download. Without an event handler that asks the player, start at once.
        if (ConfirmLoadloadingEvent == null) ConfirmDownload = true;
        else ConfirmLoadloadingEvent();
        while (!ConfirmDownload) yield return Wait.Frame;
        patchDownload.Start();
        OnStage(VersionUpdateStage.DownloadPatches);
        yield return Wait.Frame;
        while (!patchDownload.IsDone) yield return Wait.Frame;
    }

    /// <summary>Unpacks the downloaded patches in a background task, and saves the version that they lead to.</summary>
    IEnumerable<Wait> ApplayPatches()
    {
        OnStage(VersionUpdateStage.ApplayPatches);
        // Wait three frames, in which the handlers of StageEvent can show this step before the work begins.
        for (var i = 0; i < 3; i++) yield return Wait.Frame;

        // Save the version before unpacking. Unpacking may be interrupted, and the player may then install a newer package. By this
        // version, the new package recognises that the unpacked files are outdated.
        if (!File.Exists(VersionConst.PatchedVersionPath)) SavePatchedVersion(CurrentAppVersion);
        var archives = mLoadingPatchInfos
            .SelectMany(static item => item.Patches)
            .Select(static patch => $"{VersionConst.PatchTmpRoot}/{patch.TmpName}")
            .ToArray();
        var task = Task.Run(() => PatchedFiles.Unpack(archives));
        unpackTask = task;
        while (!task.IsCompleted) yield return Wait.Frame;
        // Keep the saved version if unpacking has failed, so that the next update applies all these patches again.
        if (task.Exception is { } failure) throw new UpdateFailure(VersionUpdateError.ApplayPatches, failure.GetBaseException().Message);
        foreach (var archive in archives) FileUtils.DeleteFile(archive);
        var lastPatchedItem = mLoadingPatchInfos.FindLast(static item => item.Patches.Count > 0);
        SavePatchedVersion(lastPatchedItem?.Version ?? CurrentAppVersion);

        // Let the game draw a frame before the next step of the update.
        yield return Wait.Frame;
    }

    /// <summary>Stores the version that the patched content has reached.</summary>
    void SavePatchedVersion(AppVersion reached)
    {
        var isSaved = FileUtils.WriteFile(VersionConst.PatchedVersionPath, Json.Write(reached), flush: true);
        if (!isSaved)
            throw new UpdateFailure(VersionUpdateError.SavePatchVersion, VersionConst.VersionFileName);
        CurrentAppVersion = reached;
    }

    /// <summary>Reports a failed hot fix, but not during an update, because reporting an error would stop that update.</summary>
    void OnHotfixError(VersionUpdateError error, object? detail)
    {
        var isUpdateRunning = update is { IsDone: false };
        if (!isUpdateRunning) OnError(error, detail);
    }

    /// <summary>Runs the steps of an update. An exception ends it and is reported as an error.</summary>
    IEnumerator<Wait> ReportFailures(IEnumerator<Wait> steps)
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
                // The enum has no value for unexpected errors, so report all of them with this value.
                OnError(VersionUpdateError.AnalysisPatchInfosError, failure.Message);
                yield break;
            }
            yield return steps.Current;
        }
    }

    /// <summary>Ends the update and reports an error.</summary>
    void OnError(VersionUpdateError error, object? detail)
    {
        DebugUtil.LogI("OnError:" + error);
        DebugUtil.LogE(detail?.ToString() ?? "");
        RestoreSetting();
        Clear();
        ErrorEvent?.Invoke(error, detail);
    }

    /// <summary>Stores the current step of the update and reports it.</summary>
    void OnStage(VersionUpdateStage stage)
    {
        DebugUtil.LogI($"VersionUpdateSystem stage:{stage} enabled:{Enabled}");
        mVersionUpdateStage = stage;
        StageEvent?.Invoke(stage);
    }
}
