using Trelm.Foundation;

namespace Trelm.Sample.Tour;

/// <summary>The small scenes of the sample, in which each thing that can be seen stands alone.</summary>
static class SampleScenes
{
    const string Folder = "assets/scenes/", Ending = "_assetbundle";

    static readonly List<Bundle> open = [];

    static string Root => $"{App.DataPath}!assets/{GameConst.OsDir}";

    public static string[] Names => [.. Manifest().Bundles.Where(IsScene).Select(bundle => bundle[Folder.Length..^Ending.Length]).Order(StringComparer.Ordinal)];

    /// <summary>Replaces what is shown by the scene.</summary>
    /// <exception cref="HostException">Names the scenes that there are instead.</exception>
    public static AsyncOperation Open(string name)
    {
        var bundle = Folder + name.ToLowerInvariant() + Ending;
        var manifest = Manifest();
        if (!manifest.Bundles.Contains(bundle) || !IsScene(bundle)) throw new HostException($"The sample has no scene '{name}', but {string.Join(", ", Names)}.");
        var before = open.ToArray();
        open.Clear();
        open.AddRange(manifest.DependenciesOf(bundle).Append(bundle).Select(needed => Bundle.Open($"{Root}/{needed}")).OfType<Bundle>());
        var loading = Scenes.Load(name);
        loading.Completed += _ =>
        {
            foreach (var unused in before) unused.Unload();
        };
        return loading;
    }

    static BundleManifest Manifest() => Bundle.Open($"{Root}/{GameConst.OsDir}")?.Load<BundleManifest>(BundleManifest.AssetName)
        ?? throw new HostException($"There is no content in {Root}. ./play makes it.");

    /// <summary>The folders beside the scenes have bundles too.</summary>
    static bool IsScene(string bundle)
    {
        if (!bundle.StartsWith(Folder, StringComparison.Ordinal) || bundle.IndexOf('/', Folder.Length) >= 0) return false;
        var opened = Bundle.Open($"{Root}/{bundle}");
        if (opened == null) return false;
        var isScene = opened.HoldsScenes;
        opened.Unload();
        return isScene;
    }
}
