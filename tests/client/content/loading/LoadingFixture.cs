using System.Text;
using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>An installed package with a few small bundles, and a resource manager that has just started.</summary>
public abstract class LoadingFixture : RunTest
{
    protected LoadingFixture()
    {
        App.DataPath = $"{Folder}/app";
        // "a" needs "b", and "b" needs "c"
        Install(new() { ["a"] = ["b", "c"], ["b"] = ["c"], ["c"] = [] },
            ("assets/a1.txt", "a"), ("assets/a2.txt", "a"), ("assets/b1.txt", "b"), ("assets/c1.txt", "c"));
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
    protected static void RunUntil(Func<bool> done) => WaitFor(done, static () => GameLoop.Step(0f));

    /// <summary>Lets game time pass and the manager look round once.</summary>
    protected static void Idle(float seconds)
    {
        GameLoop.Step(seconds);
        Manager.Update();
    }

    // without the frame that the client's log puts round its texts
    protected override void OnLogged(string text, string trace, LogKind kind) =>
        base.OnLogged(text.StartsWith("->", StringComparison.Ordinal) ? text[2..].TrimEnd() : text, trace, kind);
}
