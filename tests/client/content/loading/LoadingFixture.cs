using System.Text;
using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>
/// Base of tests that load assets. Each test has an installed package with a few small bundles, and a new resource manager.
/// </summary>
public abstract class LoadingFixture : RunTest
{
    /// <summary>
    /// The <see cref="ReferenceCounts"/> while one asset of the bundle "a" is loaded. The asset has a reference to its bundle, and this
    /// bundle has one to each of its dependencies, "b" and "c".
    /// </summary>
    protected const string CountsWithOneAsset = "a:1 b:1 c:1";

    /// <summary>The <see cref="ReferenceCounts"/> while both assets of the bundle "a" are loaded.</summary>
    protected const string CountsWithTwoAssets = "a:2 b:1 c:1";

    protected LoadingFixture()
    {
        App.DataPath = $"{Folder}/app";
        // The bundle "a" depends on "b" and "c", and "b" depends on "c".
        Install(new() { ["a"] = ["b", "c"], ["b"] = ["c"], ["c"] = [] },
            ("assets/a1.txt", "a"), ("assets/a2.txt", "a"), ("assets/b1.txt", "b"), ("assets/c1.txt", "c"));
    }

    protected static ResourcesMgr Manager => ResourcesMgr.Instance;
    protected static AssetBundleLoader Loader => (AssetBundleLoader)Manager.GetLoader();

    /// <summary>The open bundles with their reference counts, such as "a:1 b:2". The bundle of the manifest is left out.</summary>
    protected static string ReferenceCounts
    {
        get
        {
            var bundles = Loader.LoadedBundles.Where(bundle => bundle.Key != GameConst.OsDir).OrderBy(bundle => bundle.Key);
            return string.Join(" ", bundles.Select(bundle => $"{bundle.Key}:{bundle.Value.referCount}"));
        }
    }

    protected static string PatchFolder => VersionConst.PatchResourceRoot;
    protected static string PackageFolder => VersionConst.StreamingVersionPath;

    /// <summary>Installs a package with these bundles, by writing its files.</summary>
    protected static void Install(Dictionary<string, string[]> dependencies, params (string Path, string Bundle)[] assets)
    {
        foreach (var bundle in assets.GroupBy(asset => asset.Bundle))
            WriteBundle(PackageFolder, bundle.Key, text: "installed", [.. bundle.Select(asset => asset.Path)]);
        var manifest = new BundleWriter(GameConst.OsDir);
        manifest.Add(new AssetEntry(BundleManifest.AssetName, BundleManifest.KindName), BundleManifest.Write(dependencies));
        manifest.Write($"{PackageFolder}/{GameConst.OsDir}");
        Directory.CreateDirectory(GameConst.GameResourceRootDir);
        const int BuildNumber = 7;      // The tests do not depend on this number.
        var records = assets.Select(asset => $"{asset.Path}|{BuildNumber}|{asset.Bundle}");
        File.WriteAllText($"{GameConst.GameResourceRootDir}/{VersionConst.RawFileRecordName}", string.Join("\r\n", records));
        BuiltIn.Folder = GameConst.GameResourceRootDir;
    }

    /// <summary>
    /// Writes a bundle with one asset for each path. Scenes contain an object "Flag", and all other assets the given text.
    /// </summary>
    protected static void WriteBundle(string folder, string name, string text, params string[] paths)
    {
        var writer = new BundleWriter(name, scenes: paths[0].EndsWith(".zorab", StringComparison.Ordinal));
        foreach (var path in paths)
        {
            var isScene = path.EndsWith(".zorab", StringComparison.Ordinal);
            writer.Add(path, Encoding.UTF8.GetBytes(isScene ? """{ "objects": { "Flag": {} } }""" : text));
        }
        writer.Write($"{folder}/{name}");
    }

    /// <summary>Discards the resource manager, as if the game had been started again.</summary>
    protected static void Restart()
    {
        ResourcesMgr.Forget();
        ResourcePathMgr.Forget();
    }

    /// <summary>
    /// Runs frames until the condition is true. The game time does not advance: nobody knows how many frames it takes to read a file, and
    /// unused assets could be unloaded meanwhile.
    /// </summary>
    protected static void RunUntil(Func<bool> done) => WaitFor(done, static () => GameLoop.Step(0f));

    /// <summary>Advances the game time, and lets the manager unload unused assets.</summary>
    protected static void Idle(float seconds)
    {
        GameLoop.Step(seconds);
        Manager.Update();
    }

    // Remove the arrow and the line break that the client adds to each log entry.
    protected override void OnLogged(string text, string trace, LogKind kind) =>
        base.OnLogged(text.StartsWith("->", StringComparison.Ordinal) ? text[2..].TrimEnd() : text, trace, kind);
}
