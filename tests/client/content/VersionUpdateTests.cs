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

    sealed class Host : IUpdateHost
    {
        public readonly List<string> Reports = [], Chunks = [];
        public bool IsBroken;
        public void ReportUAFinishBackdoor() => Reports.Add(IsBroken ? throw new DllNotFoundException() : "configuration");
        public void ReportUAStartDownloadPatch() => Reports.Add("download");
        public void ReportUAFinishApplyPatch() => Reports.Add("applied");
        public void InstallLuaHotfix(string chunk) => Chunks.Add(chunk);
    }

    /// <summary>Starts the client anew on what lies on the disk and runs one update to its end.</summary>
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
        for (var i = 0; i < 5; i++) GameLoop.Step();
        Assert.Equal(1, finished + errors.Count);
        return system;
    }

    [Fact]
    public void New_content_is_fetched_once_and_its_level_recorded()
    {
        for (var revision = 1; revision <= 3; revision++) Served.AddPatch(new AppVersion(1, 0, 0, revision), Files($"r{revision}", "assets/a", $"assets/only{revision}"));
        Served.Save();
        var progress = new List<float>();
        ulong asked = 0;

        var system = Update(system =>
        {
            system.ProgressEvent += (percent, _) => progress.Add(percent);
            system.ConfirmLoadloadingEvent += () => asked = system.TotalPatchSize;
            system.After(0.2f, () =>
            {
                Assert.DoesNotContain(Server.Requests, request => request.EndsWith(".zip"));
                Assert.Equal(App.NeverSleep, App.SleepTimeout);
                system.ConfirmDownload = true;
            });
        });

        Assert.Equal(Enum.GetValues<VersionUpdateStage>()[1..], stages);
        Assert.Equal(["1.0.0/1.zip", "1.0.0/2.zip", "1.0.0/3.zip"], applied);
        Assert.Equal(["configuration", "download", "applied"], host.Reports);
        Assert.Equal(("r3 assets/a", "r1 assets/only1"), (Patched("assets/a"), Patched("assets/only1")));
        Assert.Equal(new AppVersion(1, 0, 0, 3), VersionConst.PatchedVersion);
        Assert.Equal((ulong)Directory.GetFiles(In("served/Android/1.0.0")).Sum(file => new FileInfo(file).Length), asked);
        Assert.Equal(progress.Order(), progress);
        Assert.Equal(1f, progress[^1]);
        Assert.Equal(VersionUpdateStage.None, system.mVersionUpdateStage);
        Assert.Equal(App.SystemSleep, App.SleepTimeout);
        Assert.Empty(Directory.GetFiles(VersionConst.PatchTmpRoot));

        // who has the patches needs no newer package
        Served.Configuration.LastestVersion = "1.0.0.3";
        Served.Save();
        Update();
        Assert.Equal((1, 0), (finished, applied.Count));
        Assert.DoesNotContain(VersionUpdateStage.DownloadPatches, stages);
    }

    [Fact]
    public void Bridges_lead_to_the_newest_version_with_the_installed_revision_as_lower_bound()
    {
        var (old, next) = (new AppVersion(1, 2, 3, 9), new AppVersion(1, 2, 4, 12));
        for (var revision = 1; revision <= 9; revision++) Served.AddPatch(old with { Revision = revision }, Files("old", $"f{revision}"));
        Served.AddBridge(old, next, Files("bridge", "bridge"));
        for (var revision = 6; revision <= 12; revision++) Served.AddPatch(next with { Revision = revision }, Files("next", $"f{revision}"));
        Served.Save();
        Install("1.2.3.8");

        Update();
        // both versions have a 9.zip: neither may take the other's place
        Assert.Equal(["1.2.3/9.zip", "1.2.4/from-1.2.3.zip", "1.2.4/9.zip", "1.2.4/10.zip", "1.2.4/11.zip", "1.2.4/12.zip"], applied);
        Assert.Equal(("next f9", "bridge bridge"), (Patched("f9"), Patched("bridge")));
        Assert.Equal(next, VersionConst.PatchedVersion);

        // the newest revision of a version stays there, bridge or not
        Directory.Delete(VersionConst.PatchCacheRoot, true);
        Install("1.2.3.9");
        Update();
        Assert.Empty(applied);
    }

    [Fact]
    public void A_chain_that_fails_half_way_is_applied_again_from_its_start()
    {
        var (old, next) = (new AppVersion(1, 0, 0, 1), new AppVersion(1, 0, 1, 2));
        Served.AddPatch(old, Files("old", "a"));
        Served.AddBridge(old, next, Files("bridge", "a"));
        Served.AddPatch(next, Files("next", "a"));
        Served.Save();
        Server.Faults.Set("/Android/1.0.1/2.zip", Fault.BrokenArchive);

        Update();
        Assert.Equal(VersionUpdateError.ApplayPatches, errors[0].Error);
        Assert.Equal(new AppVersion(1, 0, 0, 0), VersionConst.PatchedVersion);

        Server.Faults.Clear();
        Update();
        Assert.Equal(("next a", next), (Patched("a"), VersionConst.PatchedVersion));
    }

    [Theory]
    [InlineData("/AndroidBackdoor.json", Fault.NotFound, VersionUpdateError.DownloadBackdoorError)]
    [InlineData("/AndroidBackdoor.json", Fault.CutBody, VersionUpdateError.DownloadBackdoorError)]
    [InlineData("/AndroidBackdoor.json", Fault.ShortBody, VersionUpdateError.ParseBackdoorConfigError)]
    [InlineData("/Android/PatchInfo.json", Fault.NotFound, VersionUpdateError.DownloadVersionInfoError)]
    [InlineData("/Android/PatchInfo.json", Fault.ShortBody, VersionUpdateError.ParseUpdateInfoError)]
    [InlineData("/Android/1.0.0/1.zip", Fault.WrongDigest, VersionUpdateError.DownloadPatches)]
    [InlineData("/Android/1.0.0/1.zip", Fault.Stall, VersionUpdateError.DownloadPatches)]
    [InlineData("/Android/1.0.0/1.zip", Fault.BrokenArchive, VersionUpdateError.ApplayPatches)]
    public void A_misbehaving_server_costs_a_retry(string path, Fault fault, VersionUpdateError expected)
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), Files("new", "a"));
        Served.Save();
        Server.Faults.Set(path, fault);
        if (fault == Fault.Stall) NetLoadTask.IdleTimeOut = 0.5f;

        var system = Update();
        Assert.Equal(expected, errors[0].Error);
        Assert.Equal((VersionUpdateStage.None, App.SystemSleep), (system.mVersionUpdateStage, App.SleepTimeout));

        Server.Faults.Clear();
        errors.Clear();
        NetLoadTask.IdleTimeOut = 15f;
        system.Execute(); // the retry is another run of the same component
        RunUntil(() => finished > 0);
        Assert.Equal(("new a", new AppVersion(1, 0, 0, 1)), (Patched("a"), VersionConst.PatchedVersion));
    }

    [Theory]
    [InlineData(Fault.ShortBody, 2)]
    [InlineData(Fault.CutBody, 2)]
    [InlineData(Fault.NotFound, 1)]
    public void An_archive_has_three_attempts(Fault fault, int times)
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), Files("new", "a"));
        Served.Save();
        Server.Faults.Set("/Android/1.0.0/1.zip", fault, times);
        Update();
        Assert.Equal("new a", Patched("a"));
        Assert.Equal(times + 1, Server.Requests.Count(request => request.EndsWith("1.zip")));
    }

    [Fact]
    public void A_download_that_stalls_shows_no_speed_and_no_more_than_has_come()
    {
        var patch = Served.AddPatch(new AppVersion(1, 0, 0, 1), Files("new", "a"));
        Server.Faults.Set("/Android/1.0.0/1.zip", Fault.Stall);
        NetLoadTask.IdleTimeOut = 0.2f;
        Clock.Stepped = true;
        (float Share, ulong Speed) shown = default;
        var isFalling = false;
        NetLoadSystem queue = new();
        queue.NetProgressEvent += (share, speed) =>
        {
            isFalling |= share < shown.Share;
            shown = (share, speed);
        };
        queue.AddTask(new() { Url = Server.Url + "/Android/1.0.0/1.zip", Size = patch.FileSize, MaxTryCount = 100 });
        queue.Start();
        LoadUntil(() => shown.Speed > 0);
        LoadUntil(() => shown.Speed == 0);
        LoadUntil(() => Server.Requests.Count > 3);
        Assert.Equal((0.5f, false), (MathF.Round(shown.Share, 1), isFalling));
        queue.Reset();

        // each look is a second after the one before
        void LoadUntil(Func<bool> done) => RunUntil(() =>
        {
            GameLoop.Step(1f);
            queue.Update();
            return done();
        });
    }

    [Theory]
    [InlineData("../../1.zip", "d", VersionUpdateError.AnalysisPatchInfosError)]
    [InlineData("..", "d", VersionUpdateError.AnalysisPatchInfosError)]
    [InlineData("", "d", VersionUpdateError.AnalysisPatchInfosError)]
    [InlineData("1.zip", "", VersionUpdateError.DownloadPatches)] // nothing would prove what it carries
    public void Archives_with_unsafe_names_or_no_digest_are_not_fetched(string name, string md5, VersionUpdateError expected)
    {
        var patch = Served.AddPatch(new AppVersion(1, 0, 0, 1), Files("new", "a"));
        (patch.PatchName, patch.Md5) = (name, md5);
        Served.Save();
        Update();
        Assert.Equal(expected, errors[0].Error);
        Assert.DoesNotContain(Server.Requests, request => request.Contains(".zip"));
    }

    [Fact]
    public void Bridges_in_a_circle_end_the_run()
    {
        var (first, second) = (new AppVersion(1, 0, 0, 1), new AppVersion(1, 0, 1, 1));
        Served.AddPatch(first, Files("a", "a"));
        Served.AddBridge(first, second, Files("a", "a"));
        Served.AddBridge(second, first, Files("a", "a"));
        Served.Save();
        Update();
        Assert.Equal(VersionUpdateError.AnalysisPatchInfosError, errors[0].Error);
    }

    [Fact]
    public void A_list_with_holes_ends_the_run()
    {
        File.WriteAllText(In("served/holes.json"), """{ "VersionUpdateItems": [null] }""");
        Served.Configuration.PatchInfoUrl = "{server}/holes.json";
        Served.Save();
        Update();
        Assert.Equal(VersionUpdateError.AnalysisPatchInfosError, errors[0].Error);
    }

    [Theory]
    [InlineData("1.0.1", "https://store/details?id=org.trelm.game", VersionUpdateError.NeedForceUpdate)]
    [InlineData("1.0.0.1", "https://elsewhere", VersionUpdateError.NeedChangePackage)]
    public void A_newer_package_stops_the_update(string newest, string url, VersionUpdateError expected)
    {
        App.Identifier = "org.trelm.game";
        (Served.Configuration.LastestVersion, Served.Configuration.PackageUrl) = (newest, url);
        Served.Save();
        Update();
        Assert.Equal(expected, errors[0].Error);
        Assert.Equal(url, ((BackdoorInfo)errors[0].Detail!).PackageUrl);
    }

    [Theory]
    [InlineData(-1, DebugUtil.LogLevel.Error)]
    [InlineData(0, DebugUtil.LogLevel.None)]
    public void The_configuration_sets_the_log_and_the_game_server(int mask, DebugUtil.LogLevel expected)
    {
        DebugUtil.SetLogLevel(DebugUtil.LogLevel.Error);
        (Served.Configuration.LogMask, Served.Configuration.EnableStackTrace, Served.Configuration.ServerAddr) = (mask, true, "10.0.0.1");
        DebugPanelCtrl.EnablePopup = false;
        Served.Save();
        Update();
        Assert.Equal((expected, true, "10.0.0.1"), (DebugUtil.logLevel, DebugPanelCtrl.EnablePopup, VersionConst.BackdoorServerUrl));
        DebugUtil.SetLogLevel(DebugUtil.LogLevel.All);
    }

    [Fact]
    public void Patches_are_applied_before_the_game_opens()
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), Files("new", "a"));
        Served.Configuration.ServerOpenTime = DateTimeOffset.UtcNow.AddHours(1).ToUnixTimeSeconds();
        Served.Save();
        Update();
        Assert.Equal(VersionUpdateError.ServerNotOpen, errors[0].Error);
        Assert.Equal(new AppVersion(1, 0, 0, 1), VersionConst.PatchedVersion);
    }

    [Fact]
    public void What_cannot_be_stored_is_an_error()
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), Files("new", "a"));
        Served.Save();
        Directory.CreateDirectory(VersionConst.PatchTmpRoot + "/1.zip/in the way");
        Update();
        Assert.Equal((VersionUpdateError.SavePatchError, "1.zip"), errors[0]);

        Directory.Delete(VersionConst.PatchTmpRoot, true);
        Update(system => system.StageEvent += stage =>
        {
            if (stage == VersionUpdateStage.ApplayPatches) Directory.CreateDirectory(VersionConst.PatchedVersionPath + "/in the way");
        });
        Assert.Equal((VersionUpdateError.SavePatchVersion, "LastBuildVersion.txt"), errors[0]);
    }

    [Fact]
    public void Two_windows_update_one_after_the_other()
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), Files("new", "a"));
        Served.Save();
        var windows = new[] { "first", "second" }.Select(name => new GameObject(name).Add<VersionUpdateSystem>()).ToArray();
        foreach (var window in windows)
        {
            window.Init();
            window.FinishEvent += list => applied.Add($"{list.Count} {window.CurrentAppVersion.Revision}");
        }
        foreach (var window in windows) window.Execute();
        RunUntil(() => applied.Count == 2);
        Assert.Equal(["1 1", "0 1"], applied);
    }

    [Fact]
    public void Who_ends_in_the_middle_of_an_update_leaves_nobody_at_work()
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), Files("new", Enumerable.Range(0, 100).Select(i => $"{i}")));
        Served.Save();
        var system = new GameObject("MainLoop").Add<VersionUpdateSystem>();
        system.Init();
        system.Execute();
        RunUntil(() => File.Exists(VersionConst.PatchResourceRoot + "/0"));
        EngineObject.DestroyNow(system.Object);
        var unpacked = Unpacked();
        Thread.Sleep(20);
        Assert.Equal(unpacked, Unpacked());

        static int Unpacked() => Directory.GetFiles(VersionConst.PatchResourceRoot).Length;
    }

    [Fact]
    public void A_newer_package_drops_the_patches_of_the_old_one()
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), Files("new", "a"));
        Served.Save();
        Update();
        Install("1.0.0.1");
        new GameObject("same").Add<VersionUpdateSystem>().Init();
        Assert.Equal("new a", Patched("a"));
        Install("1.1.0.0");
        new GameObject("newer").Add<VersionUpdateSystem>().Init();
        Assert.False(Directory.Exists(VersionConst.PatchCacheRoot));

        // another window was to drop them, and was killed
        Install("1.0.0.0");
        Update();
        Install("1.1.0.0");
        var other = FileLock.Take(VersionConst.PatchCacheRoot + ".lock")!;
        Update(system => system.After(0.1f, other.Dispose));
        Assert.Equal((1, ""), (finished, Patched("a")));
    }

    [Theory]
    [InlineData(VersionUpdateStage.None)] // by the scripts of before a restart
    [InlineData(VersionUpdateStage.GetBackdoorInfo)]
    public void Neither_a_failed_report_nor_a_missing_hot_fix_stops_an_update(VersionUpdateStage asked)
    {
        Served.AddPatch(new AppVersion(1, 0, 0, 1), Files("new", "a"));
        Served.Save();
        host.IsBroken = true;
        Update(system =>
        {
            if (asked == VersionUpdateStage.None) system.UpdateLuaHotfix();
            system.StageEvent += stage => { if (stage == asked) system.UpdateLuaHotfix(); };
        });
        Assert.Equal(["1.0.0/1.zip"], applied);
    }

    [Fact]
    public void Only_the_hot_fix_that_the_configuration_names_is_run()
    {
        Served.SetLuaHotfix("return { fix = 1 }");
        Served.Save();
        var system = Update();
        system.UpdateLuaHotfix();
        RunUntil(() => host.Chunks.Count > 0);
        Assert.Equal(["return { fix = 1 }"], host.Chunks);

        File.AppendAllText(In("served/AndroidLuaHotFix/Backdoor/LuaHotfix.lua"), " os.exit()");
        system.UpdateLuaHotfix();
        RunUntil(() => errors.Count > 0);
        Assert.Equal(VersionUpdateError.ParseUpdateInfoError, errors[0].Error);
        Assert.Single(host.Chunks);
    }
}
