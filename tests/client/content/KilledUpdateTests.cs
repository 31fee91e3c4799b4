using Trelm.Content;

namespace Trelm.Tests;

public sealed class KilledUpdateTests : ContentFixture
{
    const int Count = 100;

    [Fact]
    public void However_an_update_is_killed_the_next_start_ends_with_complete_content()
    {
        var all = Enumerable.Range(0, Count).SelectMany(i => new[] { $"assets/{i:000}/kept", $"assets/{i:000}/new" }).ToArray();
        Served.AddPatch(new AppVersion(1, 0, 0, 1), Files("first", all.Where(name => name.EndsWith("kept"))));
        Served.Save();
        RunUpdate();
        var old = In("old");
        FileUtils.CopyDirectory(App.PersistentDataPath, old);

        Served.AddPatch(new AppVersion(1, 0, 0, 2), Files("r2", all[..Count]));
        Served.AddPatch(new AppVersion(1, 0, 0, 3), Files("r3", all[Count..]));
        Served.Save();

        Func<bool>[] moments =
        [
            () => Server.Requests.Any(request => request.EndsWith("PatchInfo.json")),
            () => Server.Requests.Any(request => request.EndsWith("3.zip")),
            () => Directory.Exists(VersionConst.PatchTmpRoot) && Directory.GetFiles(VersionConst.PatchTmpRoot).Length > 0,
            .. new[] { 1, Count / 4, Count / 2, Count - 1 }.Select(count => (Func<bool>)(() => Unpacked() >= count)),
            () => VersionConst.PatchedVersion.Revision == 3,
        ];
        var halfWay = 0;
        foreach (var moment in moments) KillAndGoOn(moment);
        // on a busy machine it may have got past all of them before anybody saw it
        WaitFor(() => halfWay > 0, () => KillAndGoOn(() => Unpacked() > 0));

        void KillAndGoOn(Func<bool> moment)
        {
            Directory.Delete(App.PersistentDataPath, true);
            FileUtils.CopyDirectory(old, App.PersistentDataPath);
            Server.Forget();
            KillUpdateWhen(moment);

            // whatever lies there is of one revision or the other, never a part of a file
            foreach (var name in all) Assert.Contains(Patched(name), new[] { "", $"first {name}", $"r2 {name}", $"r3 {name}" });
            if (Unpacked() is > 0 and < Count)
            {
                halfWay++;
                Assert.Equal(1, VersionConst.PatchedVersion.Revision);
            }

            RunUpdate();
            Assert.Equal(new AppVersion(1, 0, 0, 3), VersionConst.PatchedVersion);
            // what was there before is not fetched again
            Assert.DoesNotContain(Server.Requests, request => request.EndsWith("/1.zip"));
            for (var i = 0; i < all.Length; i++) Assert.Equal($"r{(i < Count ? 2 : 3)} {all[i]}", Patched(all[i]));
        }
    }

    static int Unpacked()
    {
        try { return Directory.GetFiles(VersionConst.PatchResourceRoot, "new", SearchOption.AllDirectories).Length; }
        catch (IOException) { return 0; }
    }

    void KillUpdateWhen(Func<bool> moment)
    {
        using var process = StartUpdate();
        while (!moment() && !process.HasExited) { }
        process.Kill();
        process.WaitForExit();
    }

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
