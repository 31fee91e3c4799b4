using Trelm.Content;

namespace Trelm.Tests;

/// <summary>Kills the process of an update at different moments, and checks that the next update repairs the content.</summary>
public sealed class KilledUpdateTests : ContentFixture
{
    /// <summary>
    /// Number of files in each of the three patches. Together, the second and the third patch replace the 100 files of the first one, and
    /// add 100 new files.
    /// </summary>
    const int Count = 100;

    [Fact]
    public void After_an_update_was_killed_the_next_one_completes_the_content()
    {
        // In each folder, the first patch contains the file "kept". The next two patches replace it, and add the file "new".
        var names = Enumerable.Range(0, Count).SelectMany(i => new[] { $"assets/{i:000}/kept", $"assets/{i:000}/new" }).ToArray();
        Served.AddPatch(new AppVersion(1, 0, 0, 1), CreateFiles("first", names.Where(name => name.EndsWith("kept"))));
        Served.Save();
        RunUpdate();
        var contentBefore = In("contentBefore");
        FileUtils.CopyDirectory(App.PersistentDataPath, contentBefore);

        Served.AddPatch(new AppVersion(1, 0, 0, 2), CreateFiles("r2", names[..Count]));
        Served.AddPatch(new AppVersion(1, 0, 0, 3), CreateFiles("r3", names[Count..]));
        Served.Save();

        // The update is killed when it requests the patch list, requests the last archive, has stored an archive, has unpacked a part of
        // the files, and has saved the new version.
        Func<bool>[] moments =
        [
            () => Server.Requests.Any(request => request.EndsWith("PatchInfo.json")),
            () => Server.Requests.Any(request => request.EndsWith("3.zip")),
            () => Directory.Exists(VersionConst.PatchTmpRoot) && Directory.GetFiles(VersionConst.PatchTmpRoot).Length > 0,
            .. new[] { 1, Count / 4, Count / 2, Count - 1 }.Select(count => (Func<bool>)(() => CountUnpackedFiles() >= count)),
            () => VersionConst.PatchedVersion.Revision == 3,
        ];
        var interruptedCount = 0;
        foreach (var moment in moments) KillAndUpdateAgain(moment);
        // On a busy machine, the process can be faster than these conditions are checked. Repeat until it was killed while unpacking.
        WaitFor(() => interruptedCount > 0, () => KillAndUpdateAgain(() => CountUnpackedFiles() > 0));

        void KillAndUpdateAgain(Func<bool> moment)
        {
            Directory.Delete(App.PersistentDataPath, true);
            FileUtils.CopyDirectory(contentBefore, App.PersistentDataPath);
            Server.Forget();
            KillUpdateWhen(moment);

            // Every file belongs completely to one revision, or does not exist yet.
            foreach (var name in names) Assert.Contains(ReadPatchedFile(name), new[] { "", $"first {name}", $"r2 {name}", $"r3 {name}" });
            // If only a part was unpacked, the saved version must still be the old one.
            if (CountUnpackedFiles() is > 0 and < Count)
            {
                interruptedCount++;
                Assert.Equal(1, VersionConst.PatchedVersion.Revision);
            }

            RunUpdate();
            Assert.Equal(new AppVersion(1, 0, 0, 3), VersionConst.PatchedVersion);
            // The first patch was complete, so it is not downloaded again.
            Assert.DoesNotContain(Server.Requests, request => request.EndsWith("/1.zip"));
            for (var i = 0; i < names.Length; i++) Assert.Equal($"r{(i < Count ? 2 : 3)} {names[i]}", ReadPatchedFile(names[i]));
        }
    }

    /// <summary>Returns how many files of the new patches exist.</summary>
    static int CountUnpackedFiles()
    {
        try { return Directory.GetFiles(VersionConst.PatchResourceRoot, "new", SearchOption.AllDirectories).Length; }
        catch (IOException) { return 0; }
    }

    /// <summary>Starts an update in another process, and kills this process when the condition is true.</summary>
    void KillUpdateWhen(Func<bool> moment)
    {
        using var process = StartUpdate();
        while (!moment() && !process.HasExited) { }
        process.Kill();
        process.WaitForExit();
    }

    /// <summary>Runs an update in this process until it is finished.</summary>
    static void RunUpdate()
    {
        VersionConst.Forget();
        var finished = false;
        var system = new GameObject("MainLoop").Add<VersionUpdateSystem>();
        system.FinishEvent += _ => finished = true;
        system.Init();
        system.Execute();
        RunUntil(() => finished);
    }
}
