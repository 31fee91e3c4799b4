using System.Text.Json;

namespace Trelm.Engine;

/// <summary>Lists the other bundles that each bundle needs, directly or indirectly.</summary>
public sealed class BundleManifest : EngineObject
{
    /// <summary>Path of the manifest in the bundle that contains it.</summary>
    public const string AssetName = "AssetBundleManifest";

    public const string KindName = "manifest";

    readonly Dictionary<string, string[]> dependencies;

    BundleManifest(Dictionary<string, string[]> dependencies) => this.dependencies = dependencies;

    public IReadOnlyCollection<string> Bundles => dependencies.Keys;

    /// <summary>Returns all bundles that a bundle needs, always in the same order. Empty for an unknown bundle.</summary>
    public string[] DependenciesOf(string bundle) => dependencies.TryGetValue(bundle, out var found) ? found : [];

    public static byte[] Write(IReadOnlyDictionary<string, string[]> dependencies) => JsonSerializer.SerializeToUtf8Bytes(dependencies);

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
