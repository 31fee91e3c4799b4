using System.Security.Cryptography;
using System.Text;
using Trelm.Foundation;

namespace Trelm.Sample.Build;

/// <summary>One state of the content: as it is installed, or as it is after a patch.</summary>
sealed class Revision
{
    readonly SortedDictionary<string, List<SourceFile>> bundles;
    SortedDictionary<string, string[]>? dependencies;

    public Revision(List<SourceFile> files)
    {
        bundles = BundlePlan.Group(files);
        Stamps = bundles.ToDictionary(bundle => bundle.Key, bundle => Digest(string.Join('\n', bundle.Value.Select(file => file.Stamp))));
    }

    /// <summary>A digest for each bundle, which changes with any of the bundle's sources.</summary>
    public IReadOnlyDictionary<string, string> Stamps { get; }

    public void WriteBundles(string folder, IEnumerable<string> names)
    {
        string[] chosen = [.. names];
        foreach (var file in chosen.SelectMany(name => bundles[name])) file.GetReady();
        chosen.AsParallel().ForAll(name =>
        {
            var hasScene = bundles[name].Any(file => file.Path.EndsWith(BundlePlan.SceneEnding, StringComparison.Ordinal));
            var writer = new BundleWriter(name, scenes: hasScene);
            foreach (var file in bundles[name]) writer.Add(file.Entry, file.Read());
            writer.Write($"{folder}/{name}");
        });
    }

    /// <summary>
    /// Returns a list that tells for each asset which bundle it is in. There is no line break at the end, because the client would take the
    /// empty line for a damaged one.
    /// </summary>
    public string Records(int buildNumber) =>
        string.Join('\n', bundles.SelectMany(bundle => bundle.Value.Select(file => $"{file.Path}|{buildNumber}|{bundle.Key}")));

    public void WriteManifest(string folder)
    {
        var writer = new BundleWriter(GameConst.OsDir);
        writer.Add(new AssetEntry(BundleManifest.AssetName, BundleManifest.KindName), BundleManifest.Write(Dependencies));
        writer.Write($"{folder}/{GameConst.OsDir}");
    }

    /// <summary>
    /// Returns a fault for each bundle that the game's permanent scene needs. This scene is opened before the content is updated. The
    /// assets that it shares with the game would be loaded twice, and the scene would keep the old ones.
    /// </summary>
    public IEnumerable<string> SharedByGame() => Dependencies.GetValueOrDefault(BundlePlan.GameScene, []).Select(static bundle =>
        $"The scene BattleMap uses '{bundle}'. It can share nothing: have the game load that through the ResourcesMgr.");

    /// <summary>The bundles that each bundle needs, directly or through other bundles.</summary>
    SortedDictionary<string, string[]> Dependencies => dependencies ??= FindDependencies();

    SortedDictionary<string, string[]> FindDependencies()
    {
        // The bundle of each asset, by the asset's path.
        var holders = bundles
            .SelectMany(bundle => bundle.Value.Select(file => (file.Path, bundle.Key)))
            .ToDictionary(StringComparer.Ordinal);
        var direct = bundles.AsParallel().ToDictionary(bundle => bundle.Key, bundle => FindDirect(bundle.Key, bundle.Value));
        var all = new SortedDictionary<string, string[]>(StringComparer.Ordinal);
        foreach (var name in bundles.Keys)
        {
            var found = new List<string>();
            Collect(name, found);
            if (found.Remove(name))
                Log.Warning($"The bundle '{name}' needs itself through others: once open, none of them is ever closed.");
            all[name] = [.. found];
        }
        return all;

        string[] FindDirect(string name, List<SourceFile> files)
        {
            var used = files.SelectMany(References).Select(path => holders.GetValueOrDefault(path)).OfType<string>();
            return [.. used.Where(other => other != name).Distinct().Order(StringComparer.Ordinal)];
        }

        void Collect(string name, List<string> found)
        {
            foreach (var dependency in direct[name])
            {
                if (found.Contains(dependency)) continue;
                found.Add(dependency);
                Collect(dependency, found);
            }
        }
    }

    static IEnumerable<string> References(SourceFile file)
    {
        if (file.StandsAlone) return [];
        try { return Importers.ReferencesOf(file.Entry, file.Read()); }
        catch (Exception exception) { throw SourceFile.Mistake(file.Origin, exception); }
    }

    static string Digest(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
}
