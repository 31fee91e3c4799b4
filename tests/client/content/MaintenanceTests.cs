using Trelm.Content;

namespace Trelm.Tests;

public sealed class MaintenanceTests : ContentFixture
{
    [Fact]
    public void Patched_bundles_that_the_records_do_not_list_are_deleted()
    {
        var patch = CreateFiles("", "assets/Kept", "assets/Kept.manifest", "assets/old", "assets/old.manifest");
        Served.AddPatch(new AppVersion(1, 0, 0, 1), patch);
        Directory.CreateDirectory(VersionConst.PatchResourceRoot);
        PatchedFiles.Unpack([In("served/Android/1.0.0/1.zip")]);
        // Each record has the form "asset|build number|bundle". The names of the bundles are in lower case.
        File.WriteAllText(VersionConst.PatchResourceRoot + "/rawFileRecords.txt", "assets/a.png|1|assets/kept\r\nbroken line\r\n");
        VersionUpdateSystem.CleanupFiles();
        var files = Directory.GetFiles(VersionConst.PatchResourceRoot + "/assets");
        Assert.Equal(["Kept", "Kept.manifest"], files.Select(path => Path.GetFileName(path)).Order());
        // The next start must not treat the deleted files as damaged.
        Assert.True(PatchedFiles.AreWhole());
    }

    [Fact]
    public void Time_stamps_with_the_same_tag_are_listed_together()
    {
        TimeTracker.records.Clear();
        TimeTracker.Stamp("begin", "load");
        TimeTracker.Stamp("end", "load");
        TimeTracker.Stamp("begin", "fight");
        var logged = "";
        Action<string, string, LogKind> listener = (text, _, _) => logged = text;
        Log.Entry += listener;
        TimeTracker.DumpLog();
        Log.Entry -= listener;
        // Below each tag are its texts with their times, and then a separator.
        Assert.Matches(@"^load\nbegin:   [\d.E-]+\nend:   [\d.E-]+\n---------\nfight\nbegin:   [\d.E-]+\n---------\n$", logged);
    }

    [Fact]
    public void The_log_on_the_screen_removes_its_oldest_lines()
    {
        GameDebugLog.logs.Clear();
        // The log has room for 10,000 lines. One more removes the first line, "0".
        for (var i = 0; i <= 10_000; i++) GameDebugLog.AddLogCentent(GameDebugLog.Level.Normal, i.ToString());
        Assert.Equal((10_000, "1"), (GameDebugLog.logs.Count, GameDebugLog.logs.Peek().Msg));
        GameDebugLog.logs.Clear();
    }

    [Fact]
    public void The_component_for_loading_tests_shows_its_log_on_the_screen()
    {
        GameDebugLog.logs.Clear();
        Gui.Start();
        var test = new GameObject("test").Add<TestAssetBundleAsync>(test => test.camera = new GameObject("camera").Add<Camera>());
        var colour = Gui.ContentColor;
        // Add more lines than the screen can show at once.
        for (var i = 0; i < 100; i++) GameDebugLog.AddLogCentent(GameDebugLog.Level.Error, "line");
        // When the component starts, it places its camera and adds two lines of sample text to the log.
        GameLoop.Step();
        Assert.Equal(new Vector3(0f, 1f, -10f), test.camera!.Transform.LocalPosition);
        Assert.Equal(["HHHH", "FFFFFFF"], GameDebugLog.logs.TakeLast(2).Select(log => log.Msg));

        // The mouse wheel scrolls the log while the pointer is over it, in the lower right corner of the screen.
        Input.Feed(InputEvent.Pointer(new(Screen.Width - 100f, 50f)));
        Input.Feed(InputEvent.Scroll(-2f));
        GameLoop.Step();
        Assert.True(GameDebugLog.logPos.Y > 0f);
        Assert.Equal(colour, Gui.ContentColor);     // The component restores the colour that it has changed.
        GameDebugLog.logs.Clear();
    }

    [Fact]
    public void Load_times_are_written_to_a_file_with_the_slowest_first()
    {
        Directory.CreateDirectory(App.PersistentDataPath);
        Clock.Stepped = true;
        var (fast, slow) = (LoadTracker.TrackAssetLoad("fast"), LoadTracker.TrackAssetLoad("slow"));
        fast.Complete();
        GameLoop.Step(0.01f);
        slow.Complete();
        LoadTracker.Dump();
        LoadTracker.Dump(); // Writing the file again must not add the times a second time.
        var read = Json.Read<LoadTracker.RecordCollection<AssetLoadTrackerRecord>>(File.ReadAllText(LoadTracker.GetLogPath()));
        Assert.Equal(["slow", "fast"], read.recordList.Select(record => record.asset));
        Assert.Equal(fast.duration + slow.duration, read.totalCost, 5);

        // The load times of bundles are written to another file. Opening this bundle takes one second.
        LoadTracker.TrackBundleLoad("bundle").completeTime = Clock.RealTime + 1f;
        LoadTracker.DumpBundleLoadLog();
        var bundleFile = File.ReadAllText(App.PersistentDataPath + "/bundle_record.txt");
        var newest = Json.Read<LoadTracker.RecordCollection<BundleLoadTrackerRecord>>(bundleFile).recordList[^1];
        Assert.Equal(("bundle", 1f), (newest.bundleName, MathF.Round(newest.duration, 3)));

        // Reset deletes the file with the load times of assets.
        LoadTracker.Reset();
        Assert.False(File.Exists(LoadTracker.GetLogPath()));
    }
}
