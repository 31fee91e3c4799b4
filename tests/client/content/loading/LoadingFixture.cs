using System.Text;
using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>An installed package with a few small bundles, and a resource manager that has just started.</summary>
public abstract class LoadingFixture : IDisposable
{
    readonly string root = Directory.CreateTempSubdirectory("trelm-").FullName;
    readonly (string Data, string Persistent) before = (App.DataPath, App.PersistentDataPath);
    protected readonly List<string> Errors = [];

    protected LoadingFixture()
    {
        MainThread.Claim();
        (App.DataPath, App.PersistentDataPath) = ($"{root}/app", $"{root}/player");
        Log.Output = null;
        Log.Entry += Note;
        // "a" needs "b", and "b" needs "c"
        Install(new() { ["a"] = ["b", "c"], ["b"] = ["c"], ["c"] = [] },
            ("assets/a1.txt", "a"), ("assets/a2.txt", "a"), ("assets/b1.txt", "b"), ("assets/c1.txt", "c"));
        Restart();
        // the quality levels change it
        ResourcesMgr.assetUnloadTime = 15f;
    }

    protected static ResourcesMgr Manager => ResourcesMgr.Instance;
    protected static AssetBundleLoader Loader => (AssetBundleLoader)Manager.GetLoader();

    /// <summary>The open bundles with their holds, without the one of the manifest.</summary>
    protected static string Holds =>
        string.Join(" ", Loader.LoadedBundles.Where(bundle => bundle.Key != GameConst.OsDir).OrderBy(bundle => bundle.Key).Select(bundle => $"{bundle.Key}{bundle.Value.referCount}"));

    protected static string PatchFolder => VersionConst.PatchResourceRoot;
    protected static string PackageFolder => VersionConst.StreamingVersionPath;

    protected static void Install(Dictionary<string, string[]> dependencies, params (string Path, string Bundle)[] assets)
    {
        foreach (var bundle in assets.GroupBy(asset => asset.Bundle)) WriteBundle(PackageFolder, bundle.Key, "installed", [.. bundle.Select(asset => asset.Path)]);
        var manifest = new BundleWriter(GameConst.OsDir);
        manifest.Add(new AssetEntry(BundleManifest.AssetName, BundleManifest.KindName), BundleManifest.Write(dependencies));
        manifest.Write($"{PackageFolder}/{GameConst.OsDir}");
        Directory.CreateDirectory(GameConst.GameResourceRootDir);
        File.WriteAllText($"{GameConst.GameResourceRootDir}/{VersionConst.RawFileRecordName}", string.Join("\r\n", assets.Select(asset => $"{asset.Path}|7|{asset.Bundle}")));
        BuiltIn.Folder = GameConst.GameResourceRootDir;
    }

    /// <summary>A bundle whose texts all read the same.</summary>
    protected static void WriteBundle(string folder, string name, string text, params string[] paths)
    {
        var writer = new BundleWriter(name, scenes: paths[0].EndsWith(".zorab", StringComparison.Ordinal));
        foreach (var path in paths) writer.Add(path, Encoding.UTF8.GetBytes(path.EndsWith(".zorab", StringComparison.Ordinal) ? """{ "objects": { "Flag": {} } }""" : text));
        writer.Write($"{folder}/{name}");
    }

    protected static void Restart()
    {
        ResourcesMgr.Forget();
        ResourcePathMgr.Forget();
    }

    /// <summary>Runs frames of no length until the condition holds; files are read in real time.</summary>
    protected static void RunUntil(Func<bool> done)
    {
        for (var i = 0; !done(); i++)
        {
            Assert.True(i < 5000, "It never came to its end.");
            GameLoop.Step(0f);
            if (i > 10) Thread.Sleep(1);
        }
    }

    /// <summary>Lets game time pass and the manager look round once.</summary>
    protected static void Idle(float seconds)
    {
        GameLoop.Step(seconds);
        Manager.Update();
    }

    void Note(string text, string trace, LogKind kind)
    {
        // without the frame that the client's log puts round its texts
        if (kind != LogKind.Info) Errors.Add(text.StartsWith("->", StringComparison.Ordinal) ? text[2..].TrimEnd() : text);
    }

    public virtual void Dispose()
    {
        Log.Entry -= Note;
        Scenes.Clear();
        Restart();
        BuiltIn.Folder = "";
        (App.DataPath, App.PersistentDataPath) = before;
        Directory.Delete(root, recursive: true);
        GC.SuppressFinalize(this);
    }
}
