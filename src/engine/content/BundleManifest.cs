using System.Text.Json;

namespace Trelm.Engine;

/// <summary>Which bundles each bundle needs, directly and indirectly.</summary>
public sealed class BundleManifest : EngineObject
{
    /// <summary>The manifest's path in the bundle that holds it.</summary>
    public const string AssetName = "AssetBundleManifest";

    public const string KindName = "manifest";

    readonly Dictionary<string, string[]> dependencies;

    BundleManifest(Dictionary<string, string[]> dependencies) => this.dependencies = dependencies;

    public IReadOnlyCollection<string> Bundles => dependencies.Keys;

    /// <summary>All dependencies of a bundle, in an order that stays the same; none for an unknown bundle.</summary>
    public string[] DependenciesOf(string bundle) => dependencies.TryGetValue(bundle, out var found) ? found : [];

    public static byte[] Write(IReadOnlyDictionary<string, string[]> dependencies) => JsonSerializer.SerializeToUtf8Bytes(dependencies);

    sealed class Importer : IImporter
    {
        public string Kind => KindName;
        public IReadOnlyList<string> Extensions => [];

        public Func<EngineObject?> Read(AssetFile file)
        {
            var dependencies = new Dictionary<string, string[]>();
            foreach (var bundle in file.Json.EnumerateObject()) dependencies[bundle.Name] = [.. bundle.Value.EnumerateArray().Select(name => name.GetString()!)];
            return () => new BundleManifest(dependencies);
        }
    }
}
