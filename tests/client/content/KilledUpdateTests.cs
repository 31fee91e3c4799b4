using Trelm.Content;

namespace Trelm.Tests;

/// <summary>Kills the process of an update at different moments, and checks that the next update repairs the content.</summary>
public sealed class KilledUpdateTests : ContentFixture
{
    /// <summary>Number of files in each of the three patches.</summary>
    const int FilesPerPatch = 100;

    [Fact]
    public void After_an_update_was_killed_the_next_one_completes_the_content()
    {
        // The content consists of 100 folders with two files each. The first patch contains the file "kept" of every folder, and is
        // installed now.
        var names = Enumerable.Range(0, FilesPerPatch)
            .SelectMany(i => new[] { $"assets/{i:000}/kept", $"assets/{i:000}/new" })
            .ToArray();
        Served.AddPatch(new AppVersion(1, 0, 0, 1), CreateFiles("first", names.Where(name => name.EndsWith("kept"))));
        Served.Save();
        RunUpdate();
        var contentBefore = In("contentBefore");
        FileUtils.CopyDirectory(App.PersistentDataPath, contentBefore);

        // The second patch contains both files of the first 50 folders, and the third patch those of the other 50 folders.
        Served.AddPatch(new AppVersion(1, 0, 0, 2), CreateFiles("second", names[..FilesPerPatch]));
        Served.AddPatch(new AppVersion(1, 0, 0, 3), CreateFiles("third", names[FilesPerPatch..]));
        Served.Save();

        // The update is killed once at each of these moments.
        Func<bool>[] moments =
        [
            // The update has requested the patch list.
            () => Server.Requests.Any(request => request.EndsWith("PatchInfo.json")),
            // The update has requested the last archive.
            () => Server.Requests.Any(request => request.EndsWith("3.zip")),
            // The update has stored a downloaded archive.
            () => Directory.Exists(VersionConst.PatchTmpRoot) && Directory.GetFiles(VersionConst.PatchTmpRoot).Length > 0,
            // The update has unpacked some of the 100 files "new".
            .. new[] { 1, 25, 50, 99 }.Select(count => (Func<bool>)(() => CountNewFiles() >= count)),
            // The update has saved the new version.
            () => VersionConst.PatchedVersion.Revision == 3,
        ];
        var interruptedCount = 0;
        foreach (var moment in moments) KillAndUpdateAgain(moment);
        // On a busy machine, the process can be faster than these conditions are checked. Repeat until it was killed while unpacking.
        WaitFor(() => interruptedCount > 0, () => KillAndUpdateAgain(() => CountNewFiles() > 0));

        // Kills an update from the first to the third patch at the given moment. Then checks that the next update completes the content.
        void KillAndUpdateAgain(Func<bool> moment)
        {
            // Go back to the content that has only the first patch.
            Directory.Delete(App.PersistentDataPath, true);
            FileUtils.CopyDirectory(contentBefore, App.PersistentDataPath);
            Server.Forget();
            KillUpdateWhen(moment);

            // Each file has the complete text from one of the patches, or does not exist yet.
            foreach (var name in names)
                Assert.Contains(ReadPatchedFile(name), new[] { "", $"first {name}", $"second {name}", $"third {name}" });
            // The second and the third patch add a file "new" to each of the 100 folders. If only some of these files exist, the update was
            // killed while unpacking, and the saved version must still be the old one.
            if (CountNewFiles() is > 0 and < 100)
            {
                interruptedCount++;
                Assert.Equal(1, VersionConst.PatchedVersion.Revision);
            }

            RunUpdate();
            Assert.Equal(new AppVersion(1, 0, 0, 3), VersionConst.PatchedVersion);
            // The first patch was installed before the killed update, so its archive is not downloaded again.
            Assert.DoesNotContain(Server.Requests, request => request.EndsWith("/1.zip"));
            // The second patch contains the first half of the files, and the third patch the other half.
            foreach (var name in names[..FilesPerPatch]) Assert.Equal($"second {name}", ReadPatchedFile(name));
            foreach (var name in names[FilesPerPatch..]) Assert.Equal($"third {name}", ReadPatchedFile(name));
        }
    }

    /// <summary>Returns how many folders contain a file "new". Each of the last two patches adds this file to 50 folders.</summary>
    static int CountNewFiles()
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
