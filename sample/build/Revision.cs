using System.Security.Cryptography;
using System.Text;
using Trelm.Foundation;

namespace Trelm.Sample.Build;

/// <summary>The whole content at one time: as it is installed, or as it is after a patch.</summary>
sealed class Revision
{
    /// <summary>The assets of each bundle.</summary>
    readonly SortedDictionary<string, List<SourceFile>> bundles;
    SortedDictionary<string, string[]>? dependencies;

    public Revision(List<SourceFile> files)
    {
        bundles = BundlePlan.Group(files);
        Stamps = bundles.ToDictionary(bundle => bundle.Key, bundle => Digest(string.Join('\n', bundle.Value.Select(file => file.Stamp))));
    }

    /// <summary>A digest for each bundle, which changes when a source of the bundle changes.</summary>
    public IReadOnlyDictionary<string, string> Stamps { get; }

    /// <summary>Builds some of the bundles and writes them to a folder.</summary>
    public void WriteBundles(string folder, IEnumerable<string> names)
    {
        string[] chosen = [.. names];
        // Do the work that needs the main thread first, because the bundles are built on several threads.
        foreach (var file in chosen.SelectMany(name => bundles[name])) file.RunPreparation();
        chosen.AsParallel().ForAll(name =>
        {
            var hasScene = bundles[name].Any(file => file.Path.EndsWith(BundlePlan.SceneEnding, StringComparison.Ordinal));
            var writer = new BundleWriter(name, scenes: hasScene);
            foreach (var file in bundles[name]) writer.Add(file.Entry, file.Read());
            writer.Write($"{folder}/{name}");
        });
    }

    /// <summary>
    /// Returns the list from which the client learns which bundle contains each asset. It does not end with a line break, because the
    /// client would report the empty line as damaged.
    /// </summary>
    public string ListAssets(int revision) =>
        string.Join('\n', bundles.SelectMany(bundle => bundle.Value.Select(file => $"{file.Path}|{revision}|{bundle.Key}")));

    /// <summary>Writes the bundle with the manifest, which lists the dependencies of all bundles.</summary>
    public void WriteManifest(string folder)
    {
        var writer = new BundleWriter(GameConst.OsDir);
        writer.Add(new AssetEntry(BundleManifest.AssetName, BundleManifest.KindName), BundleManifest.Write(Dependencies));
        writer.Write($"{folder}/{GameConst.OsDir}");
    }

    /// <summary>
    /// Returns a fault for each bundle that the game's permanent scene needs. This scene is opened before the content is updated. If it
    /// shared assets with the game, they would be loaded twice, and the scene would keep the old ones.
    /// </summary>
    public IEnumerable<string> FindFaultsOfGameScene() => Dependencies.GetValueOrDefault(BundlePlan.GameScene, []).Select(static bundle =>
        $"The scene BattleMap refers to assets in the bundle '{bundle}'. Let the game load them with the ResourcesMgr instead.");

    /// <summary>The bundles that each bundle needs, directly or through other bundles.</summary>
    SortedDictionary<string, string[]> Dependencies => dependencies ??= FindDependencies();

    /// <summary>Finds the bundles that each bundle needs, by the assets to which its assets refer.</summary>
    SortedDictionary<string, string[]> FindDependencies()
    {
        var bundleOfAsset = bundles
            .SelectMany(bundle => bundle.Value.Select(file => (file.Path, bundle.Key)))
            .ToDictionary(StringComparer.Ordinal);
        var direct = bundles.AsParallel().ToDictionary(bundle => bundle.Key, bundle => FindDirect(bundle.Key, bundle.Value));
        var all = new SortedDictionary<string, string[]>(StringComparer.Ordinal);
        foreach (var name in bundles.Keys)
        {
            var found = new List<string>();
            Collect(name, found);
            // A bundle that is found among its own dependencies is part of a circle.
            if (found.Remove(name))
                Log.Warning($"The bundle '{name}' and others need each other. Once they are open, the client never closes them.");
            all[name] = [.. found];
        }
        return all;

        // Returns the bundles to whose assets a bundle refers directly.
        string[] FindDirect(string name, List<SourceFile> files)
        {
            var used = files.SelectMany(References).Select(path => bundleOfAsset.GetValueOrDefault(path)).OfType<string>();
            return [.. used.Where(other => other != name).Distinct().Order(StringComparer.Ordinal)];
        }

        // Adds all bundles that a bundle needs, directly or through others.
        void Collect(string name, List<string> found)
        {
            foreach (var dependency in direct[name])
            {
                // Bundles can need each other. Visit each of them only once.
                if (found.Contains(dependency)) continue;
                found.Add(dependency);
                Collect(dependency, found);
            }
        }
    }

    /// <summary>Returns the paths of all assets to which an asset refers.</summary>
    static IEnumerable<string> References(SourceFile file)
    {
        if (file.StandsAlone) return [];
        try { return Importers.ReferencesOf(file.Entry, file.Read()); }
        catch (Exception exception) { throw SourceFile.ErrorIn(file.Origin, exception); }
    }

    static string Digest(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
}
