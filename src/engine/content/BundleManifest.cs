using System.Text.Json;

namespace Trelm.Engine;

/// <summary>An asset that tells for each bundle which other bundles it needs, directly or indirectly.</summary>
public sealed class BundleManifest : EngineObject
{
    /// <summary>Path of the manifest in the bundle that contains it.</summary>
    public const string AssetName = "AssetBundleManifest";

    /// <summary>The kind of this asset in the index of a bundle.</summary>
    public const string KindName = "manifest";

    readonly Dictionary<string, string[]> dependencies;

    BundleManifest(Dictionary<string, string[]> dependencies) => this.dependencies = dependencies;

    public IReadOnlyCollection<string> Bundles => dependencies.Keys;

    /// <summary>Returns the names of all bundles that a bundle needs. Empty for an unknown bundle.</summary>
    public string[] DependenciesOf(string bundle) => dependencies.TryGetValue(bundle, out var found) ? found : [];

    /// <summary>Returns the content of a manifest file.</summary>
    public static byte[] Write(IReadOnlyDictionary<string, string[]> dependencies) => JsonSerializer.SerializeToUtf8Bytes(dependencies);

    /// <summary>Reads manifest files: {"bundle": ["neededBundle", ...], ...}.</summary>
    sealed class Importer : IImporter
    {
        public string Kind => KindName;
        public IReadOnlyList<string> Extensions => [];

        public Func<EngineObject?> Read(AssetFile file)
        {
            var dependencies = new Dictionary<string, string[]>();
            foreach (var bundle in file.Json.EnumerateObject())
                dependencies[bundle.Name] = [.. bundle.Value.EnumerateArray().Select(name => name.GetString()!)];
            return () => new BundleManifest(dependencies);
        }
    }
}
