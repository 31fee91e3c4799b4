using Trelm.Content;
using Trelm.Foundation;
using Trelm.Sample.Server;

namespace Trelm.Tests;

public sealed class VersionUpdateTests : ContentFixture
{
    readonly List<VersionUpdateStage> stages = [];
    readonly List<(VersionUpdateError Error, object? Detail)> errors = [];
    readonly List<string> applied = [];
    readonly Host host = new();
    int finished;

    /// <summary>Stands in for the application, and records what the update calls.</summary>
    sealed class Host : IUpdateHost
    {
        public readonly List<string> Reports = [];

        /// <summary>The Lua hot fixes that were run.</summary>
        public readonly List<string> Chunks = [];

        /// <summary>True when the first report of each update throws an exception.</summary>
        public bool IsBroken;

        public void ReportUAFinishBackdoor() => Reports.Add(IsBroken ? throw new DllNotFoundException() : "configuration");
        public void ReportUAStartDownloadPatch() => Reports.Add("download");
        public void ReportUAFinishApplyPatch() => Reports.Add("applied");
        public void InstallLuaHotfix(string chunk) => Chunks.Add(chunk);
    }

    /// <summary>Runs an update until it has succeeded or failed, like after a new start of the client.</summary>
    VersionUpdateSystem Update(Action<VersionUpdateSystem>? setUp = null)
    {
        VersionConst.Forget();
        stages.Clear();
        errors.Clear();
        applied.Clear();
        finished = 0;
        var system = new GameObject("MainLoop").Add<VersionUpdateSystem>();
        system.Host = host;
        system.Init();
        system.StageEvent += stages.Add;
        system.ErrorEvent += (error, detail) => errors.Add((error, detail));
        system.FinishEvent += list =>
        {
            finished++;
            applied.AddRange(list.SelectMany(item => item.Patches.Select(patch => $"{item.Version}/{patch.PatchName}")));
        };
        setUp?.Invoke(system);
        system.Execute();
        RunUntil(() => finished + errors.Count > 0);
        // Run a few more frames: an update must report its end only once.
        for (var i = 0; i < 5; i++) GameLoop.Step();
        Assert.Equal(1, finished + errors.Count);
        return system;
    }

    [Fact]
    public void Missing_patches_are_downloaded_once_and_the_new_version_is_stored()
    {
        for (var revision = 1; revision <= 3; revision++)
        {
            var files = CreateFiles($"r{revision}", "assets/a", $"assets/only{revision}");
            Served.AddPatch(new AppVersion(1, 0, 0, revision), files);
        }
        Served.Save();
        var progress = new List<float>();
        ulong sizeToConfirm = 0;

        var system = Update(system =>
        {
            system.ProgressEvent += (percent, _) => progress.Add(percent);
            system.ConfirmLoadloadingEvent += () => sizeToConfirm = system.TotalPatchSize;
            // Confirm the download a little later. Until then, it must not start.
            system.After(0.2f, () =>
            {
                Assert.DoesNotContain(Server.Requests, request => request.EndsWith(".zip"));
                Assert.Equal(App.NeverSleep, App.SleepTimeout);
                system.ConfirmDownload = true;
            });
        });

        // The update has gone through all stages except None, and has applied all patches in their order.
        Assert.Equal(Enum.GetValues<VersionUpdateStage>()[1..], stages);
        Assert.Equal(["1.0.0/1.zip", "1.0.0/2.zip", "1.0.0/3.zip"], applied);
        Assert.Equal(["configuration", "download", "applied"], host.Reports);
        Assert.Equal(new AppVersion(1, 0, 0, 3), VersionConst.PatchedVersion);

        // All patches contain the file "a", and the last one counts. Only the first patch contains the file "only1".
        Assert.Equal(("r3 assets/a", "r1 assets/only1"), (ReadPatchedFile("assets/a"), ReadPatchedFile("assets/only1")));

        // The player has confirmed the size of all archives. The progress never decreases.
        Assert.Equal((ulong)Directory.GetFiles(In("served/Android/1.0.0")).Sum(file => new FileInfo(file).Length), sizeToConfirm);
        Assert.Equal(progress.Order(), progress);
        Assert.Equal(1f, progress[^1]);

        // After the update, the settings of the application are restored, and the downloaded archives are deleted.
        Assert.Equal(VersionUpdateStage.None, system.mVersionUpdateStage);
        Assert.Equal(App.SystemSleep, App.SleepTimeout);
        Assert.Empty(Directory.GetFiles(VersionConst.PatchTmpRoot));

        // The package 1.0.0.0 with patches up to revision 3 counts as version 1.0.0.3, so players do not need a newer package.
        Served.Configuration.LastestVersion = "1.0.0.3";
        Served.Save();
        Update();
        Assert.Equal((1, 0), (finished, applied.Count));
        Assert.DoesNotContain(VersionUpdateStage.DownloadPatches, stages);
    }

    [Fact]
    public void Cross_patches_lead_to_the_newest_version()
    {
        // AddBridge adds the cross patch, which leads from one version to the next.
        var (old, next) = (new AppVersion(1, 2, 3, 9), new AppVersion(1, 2, 4, 12));
        for (var revision = 1; revision <= 9; revision++)
            Served.AddPatch(old with { Revision = revision }, CreateFiles("old", $"f{revision}"));
        Served.AddBridge(old, next, CreateFiles("cross patch", "b"));
        for (var revision = 6; revision <= 12; revision++)
            Served.AddPatch(next with { Revision = revision }, CreateFiles("next", $"f{revision}"));
        Served.Save();
        Install("1.2.3.8");

        Update();
        // The installed revision is 8, so only archives with a higher number are applied, in both versions. The cross patch does not
        // replace those of the new version. Each version has an archive with the name 9.zip, and neither may replace the other.
        Assert.Equal(["1.2.3/9.zip", "1.2.4/from-1.2.3.zip", "1.2.4/9.zip", "1.2.4/10.zip", "1.2.4/11.zip", "1.2.4/12.zip"], applied);
        Assert.Equal(("next f9", "cross patch b"), (ReadPatchedFile("f9"), ReadPatchedFile("b")));
        Assert.Equal(next, VersionConst.PatchedVersion);

        // An update only starts if the server offers a newer revision of the installed version. 1.2.3.9 is the newest revision of 1.2.3, so
        // the cross patch to 1.2.4 is not applied either.
        Directory.Delete(VersionConst.PatchCacheRoot, true);
        Install("1.2.3.9");
        Update();
        Assert.Empty(applied);
    }

    [Fact]
    public void After_a_failed_patch_all_patches_of_the_update_are_applied_again()
    {
        // Three patches lead from the installed version, 1.0.0.0, to the newest one: a patch to 1.0.0.1, a cross patch from there to the
        // next version, 1.0.1, and a patch to 1.0.1.2. AddBridge adds the cross patch.
        var (old, next) = (new AppVersion(1, 0, 0, 1), new AppVersion(1, 0, 1, 2));
        Served.AddPatch(old, CreateFiles("old", "a"));
        Served.AddBridge(old, next, CreateFiles("bridge", "a"));
        Served.AddPatch(next, CreateFiles("next", "a"));
        Served.Save();
        Server.Faults.Set("/Android/1.0.1/2.zip", Fault.BrokenArchive);

        // The last archive is damaged, so the saved version is still 1.0.0.0. This makes the next update apply all three patches again.
        Update();
        Assert.Equal(VersionUpdateError.ApplayPatches, errors[0].Error);
        Assert.Equal(new AppVersion(1, 0, 0, 0), VersionConst.PatchedVersion);

        Server.Faults.Clear();
        Update();
        Assert.Equal(("next a", next), (ReadPatchedFile("a"), VersionConst.PatchedVersion));
    }

    /// <summary>
    /// With CutBody, the connection is closed in the middle of the file, so the download fails. With ShortBody, it succeeds, but the last
    /// byte of the file is missing, so the file cannot be parsed.
    /// </summary>
    [Theory]
    [InlineData("/AndroidBackdoor.json", Fault.NotFound, VersionUpdateError.DownloadBackdoorError)]
    [InlineData("/AndroidBackdoor.json", Fault.CutBody, VersionUpdateError.DownloadBackdoorError)]
    [InlineData("/AndroidBackdoor.json", Fault.ShortBody, VersionUpdateError.ParseBackdoorConfigError)]
    [InlineData("/Android/PatchInfo.json", Fault.NotFound, VersionUpdateError.DownloadVersionInfoError)]
    [InlineData("/Android/PatchInfo.json", Fault.ShortBody, VersionUpdateError.ParseUpdateInfoError)]
    [InlineData("/Android/1.0.0/1.zip", Fault.WrongDigest, VersionUpdateError.DownloadPatches)]
    [InlineData("/Android/1.0.0/1.zip", Fault.Stall, VersionUpdateError.DownloadPatches)]
    [InlineData("/Android/1.0.0/1.zip", Fault.BrokenArchive, VersionUpdateError.ApplayPatches)]
    public void After_an_error_of_the_server_the_update_can_be_repeated(string path, Fault fault, VersionUpdateError expected)
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), CreateFiles("new", "a"));
        Served.Save();
        Server.Faults.Set(path, fault);
        // A stalled download normally fails after 15 seconds. Shorten this for the test.
        if (fault == Fault.Stall) NetLoadTask.IdleTimeOut = 0.5f;

        var system = Update();
        Assert.Equal(expected, errors[0].Error);
        // The update has kept the device awake. After the error, the device may sleep again.
        Assert.Equal((VersionUpdateStage.None, App.SystemSleep), (system.mVersionUpdateStage, App.SleepTimeout));

        Server.Faults.Clear();
        errors.Clear();
        NetLoadTask.IdleTimeOut = 15f;
        // Try again with the same component.
        system.Execute();
        RunUntil(() => finished > 0);
        Assert.Equal(("new a", new AppVersion(1, 0, 0, 1)), (ReadPatchedFile("a"), VersionConst.PatchedVersion));
    }

    /// <summary>An archive is requested up to three times, so the update succeeds after one or two failures.</summary>
    [Theory]
    [InlineData(Fault.ShortBody, 2)]
    [InlineData(Fault.CutBody, 2)]
    [InlineData(Fault.NotFound, 1)]
    public void A_failed_download_is_repeated_until_it_succeeds(Fault fault, int failureCount)
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), CreateFiles("new", "a"));
        Served.Save();
        // The fault occurs only this many times. The attempt after it succeeds.
        Server.Faults.Set("/Android/1.0.0/1.zip", fault, failureCount);
        Update();
        Assert.Equal("new a", ReadPatchedFile("a"));
        Assert.Equal(failureCount + 1, Server.Requests.Count(request => request.EndsWith("1.zip")));
    }

    [Fact]
    public void A_stalled_download_shows_no_speed_and_its_progress_never_decreases()
    {
        var patch = Served.AddPatch(new AppVersion(1, 0, 0, 1), CreateFiles("new", "a"));
        Server.Faults.Set("/Android/1.0.0/1.zip", Fault.Stall);
        NetLoadTask.IdleTimeOut = 0.2f;
        Clock.Stepped = true;
        (float Share, ulong Speed) progress = default;
        var hasDecreased = false;
        NetLoadSystem queue = new();
        queue.NetProgressEvent += (share, speed) =>
        {
            hasDecreased |= share < progress.Share;
            progress = (share, speed);
        };
        queue.AddTask(new() { Url = Server.Url + "/Android/1.0.0/1.zip", Size = patch.FileSize, MaxTryCount = 100 });
        queue.Start();
        // The first half of the file arrives, and then nothing more.
        LoadUntil(() => progress.Speed > 0);
        LoadUntil(() => progress.Speed == 0);
        // After each time-out, the download starts again.
        LoadUntil(() => Server.Requests.Count > 3);
        // The server sends only half of the file before it stalls.
        Assert.Equal((0.5f, false), (MathF.Round(progress.Share, 1), hasDecreased));
        queue.Reset();

        // Each check is one second after the previous one.
        void LoadUntil(Func<bool> done) => RunUntil(() =>
        {
            GameLoop.Step(1f);
            queue.Update();
            return done();
        });
    }

    /// <summary>The hash "d" is never compared, because the name is checked before the download.</summary>
    [Theory]
    [InlineData("../../1.zip", "d", VersionUpdateError.AnalysisPatchInfosError)]
    [InlineData("..", "d", VersionUpdateError.AnalysisPatchInfosError)]
    [InlineData("", "d", VersionUpdateError.AnalysisPatchInfosError)]
    [InlineData("1.zip", "", VersionUpdateError.DownloadPatches)] // Without a hash, the content of the archive cannot be verified.
    public void Archives_with_an_unsafe_name_or_without_a_hash_are_not_downloaded(string name, string md5, VersionUpdateError expected)
    {
        var patch = Served.AddPatch(new AppVersion(1, 0, 0, 1), CreateFiles("new", "a"));
        (patch.PatchName, patch.Md5) = (name, md5);
        Served.Save();
        Update();
        Assert.Equal(expected, errors[0].Error);
        Assert.DoesNotContain(Server.Requests, request => request.Contains(".zip"));
    }

    [Fact]
    public void Cross_patches_that_lead_in_a_circle_end_the_update()
    {
        var (first, second) = (new AppVersion(1, 0, 0, 1), new AppVersion(1, 0, 1, 1));
        // The last number is the revision. The installed version is 1.0.0.0, so this patch to 1.0.0.1 lets an update start.
        Served.AddPatch(first, CreateFiles("a", "a"));
        // AddBridge adds a cross patch from one version to another. These two lead from 1.0.0 to 1.0.1 and back.
        Served.AddBridge(first, second, CreateFiles("a", "a"));
        Served.AddBridge(second, first, CreateFiles("a", "a"));
        Served.Save();
        Update();
        Assert.Equal(VersionUpdateError.AnalysisPatchInfosError, errors[0].Error);
    }

    [Fact]
    public void A_patch_list_with_empty_entries_ends_the_update()
    {
        File.WriteAllText(In("served/holes.json"), """{ "VersionUpdateItems": [null] }""");
        Served.Configuration.PatchInfoUrl = "{server}/holes.json";
        Served.Save();
        Update();
        Assert.Equal(VersionUpdateError.AnalysisPatchInfosError, errors[0].Error);
    }

    /// <summary>
    /// Both versions are newer than the installed one, 1.0.0.0. The error depends only on the address of the newer package. If the address
    /// contains the identifier of this app, it leads to a newer version of the app, and otherwise to another app.
    /// </summary>
    [Theory]
    [InlineData("1.0.1", "https://store/details?id=org.trelm.game", VersionUpdateError.NeedForceUpdate)]
    [InlineData("1.0.0.1", "https://elsewhere", VersionUpdateError.NeedChangePackage)]
    public void The_update_stops_if_players_need_a_newer_package(string newest, string url, VersionUpdateError expected)
    {
        App.Identifier = "org.trelm.game";
        (Served.Configuration.LastestVersion, Served.Configuration.PackageUrl) = (newest, url);
        Served.Save();
        Update();
        Assert.Equal(expected, errors[0].Error);
        Assert.Equal(url, ((BackdoorInfo)errors[0].Detail!).PackageUrl);
    }

    [Theory]
    [InlineData(-1, DebugUtil.LogLevel.Error)]      // A negative value keeps the current level.
    [InlineData(0, DebugUtil.LogLevel.None)]
    public void The_remote_configuration_sets_the_log_level_and_the_game_server(int mask, DebugUtil.LogLevel expected)
    {
        DebugUtil.SetLogLevel(DebugUtil.LogLevel.Error);
        DebugPanelCtrl.EnablePopup = false;
        Served.Configuration.LogMask = mask;
        Served.Configuration.EnableStackTrace = true;       // Despite its name, this setting lets errors pop up on the screen.
        Served.Configuration.ServerAddr = "10.0.0.1";
        Served.Save();
        Update();
        Assert.Equal((expected, true, "10.0.0.1"), (DebugUtil.logLevel, DebugPanelCtrl.EnablePopup, VersionConst.BackdoorServerUrl));
        DebugUtil.SetLogLevel(DebugUtil.LogLevel.All);
    }

    [Fact]
    public void Patches_are_applied_even_before_the_opening_time_of_the_game()
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), CreateFiles("new", "a"));
        // The game opens in an hour. The update ends with an error that tells the player so, but only after the patches were applied.
        Served.Configuration.ServerOpenTime = DateTimeOffset.UtcNow.AddHours(1).ToUnixTimeSeconds();
        Served.Save();
        Update();
        Assert.Equal(VersionUpdateError.ServerNotOpen, errors[0].Error);
        Assert.Equal(new AppVersion(1, 0, 0, 1), VersionConst.PatchedVersion);
    }

    [Fact]
    public void An_update_fails_if_its_files_cannot_be_stored()
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), CreateFiles("new", "a"));
        Served.Save();
        // The archive of the patch to revision 1 is "1.zip". A folder with the same name makes it impossible to write this file.
        Directory.CreateDirectory(VersionConst.PatchTmpRoot + "/1.zip/in the way");
        Update();
        Assert.Equal((VersionUpdateError.SavePatchError, "1.zip"), errors[0]);

        // Now only the file with the new version cannot be written. Update() first clears the list of errors.
        Directory.Delete(VersionConst.PatchTmpRoot, true);
        Update(system => system.StageEvent += stage =>
        {
            if (stage == VersionUpdateStage.ApplayPatches) Directory.CreateDirectory(VersionConst.PatchedVersionPath + "/in the way");
        });
        Assert.Equal((VersionUpdateError.SavePatchVersion, "LastBuildVersion.txt"), errors[0]);
    }

    [Fact]
    public void Two_instances_of_the_game_update_the_content_one_after_the_other()
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), CreateFiles("new", "a"));
        Served.Save();
        var instances = new[] { "first", "second" }.Select(name => new GameObject(name).Add<VersionUpdateSystem>()).ToArray();
        foreach (var instance in instances)
        {
            instance.Init();
            instance.FinishEvent += list => applied.Add($"{list.Count} {instance.CurrentAppVersion.Revision}");
        }
        foreach (var instance in instances) instance.Execute();
        RunUntil(() => applied.Count == 2);
        // Each text contains the number of updated versions and the revision that was reached. The first instance applies the patch, and
        // the second one has nothing to do.
        Assert.Equal(["1 1", "0 1"], applied);
    }

    [Fact]
    public void Destroying_the_component_stops_the_unpacking_of_patches()
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), CreateFiles("new", Enumerable.Range(0, 100).Select(i => $"{i}")));
        Served.Save();
        var system = new GameObject("MainLoop").Add<VersionUpdateSystem>();
        system.Init();
        system.Execute();
        // Destroy the component when it has unpacked the first of the 100 files.
        RunUntil(() => File.Exists(VersionConst.PatchResourceRoot + "/0"));
        EngineObject.DestroyNow(system.Object);
        // If patches were still being unpacked, there would be more files after a short time.
        var unpacked = Unpacked();
        Thread.Sleep(20);
        Assert.Equal(unpacked, Unpacked());

        static int Unpacked() => Directory.GetFiles(VersionConst.PatchResourceRoot).Length;
    }

    [Fact]
    public void A_newer_package_deletes_the_patches_of_the_old_one()
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), CreateFiles("new", "a"));
        Served.Save();
        Update();
        // The patches have raised the content to the version 1.0.0.1. A package with the same version keeps the patches.
        Install("1.0.0.1");
        new GameObject("same").Add<VersionUpdateSystem>().Init();
        Assert.Equal("new a", ReadPatchedFile("a"));

        // A package with a higher version deletes the patches.
        Install("1.1.0.0");
        new GameObject("newer").Add<VersionUpdateSystem>().Init();
        Assert.False(Directory.Exists(VersionConst.PatchCacheRoot));

        // Another instance of the game holds the lock, and ends before it has deleted the old patches. The update waits for the lock, and
        // then deletes them.
        Install("1.0.0.0");
        Update();
        Install("1.1.0.0");
        var other = FileLock.Take(VersionConst.PatchCacheRoot + ".lock")!;
        Update(system => system.After(0.1f, other.Dispose));
        Assert.Equal("", ReadPatchedFile("a"));
        Assert.Equal(1, finished);      // Each call of Update sets this count to 0 first.
    }

    [Theory]
    [InlineData(VersionUpdateStage.None)] // The hot fix is requested before the update starts, by scripts of the previous run.
    [InlineData(VersionUpdateStage.GetBackdoorInfo)] // The hot fix is requested during the update.
    public void An_update_continues_after_a_failed_report_or_a_missing_hot_fix(VersionUpdateStage requestStage)
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), CreateFiles("new", "a"));
        Served.Save();
        // The first report throws an exception, and the server has no hot fix.
        host.IsBroken = true;
        Update(system =>
        {
            if (requestStage == VersionUpdateStage.None) system.UpdateLuaHotfix();
            system.StageEvent += stage => { if (stage == requestStage) system.UpdateLuaHotfix(); };
        });
        Assert.Equal(["1.0.0/1.zip"], applied);
    }

    [Fact]
    public void A_hot_fix_is_run_only_if_its_hash_is_in_the_remote_configuration()
    {
        Served.SetLuaHotfix("return { fix = 1 }");
        Served.Save();
        var system = Update();
        system.UpdateLuaHotfix();
        RunUntil(() => host.Chunks.Count > 0);
        Assert.Equal(["return { fix = 1 }"], host.Chunks);

        // A file that was changed afterwards has another hash, so it is not run. ParseUpdateInfoError also stands for a wrong hash.
        File.AppendAllText(In("served/AndroidLuaHotFix/Backdoor/LuaHotfix.lua"), " os.exit()");
        system.UpdateLuaHotfix();
        RunUntil(() => errors.Count > 0);
        Assert.Equal(VersionUpdateError.ParseUpdateInfoError, errors[0].Error);
        Assert.Single(host.Chunks);
    }
}
