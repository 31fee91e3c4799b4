using Trelm.Foundation;

namespace Trelm.Sample.Tour;

/// <summary>Lists and opens the sample's small scenes. Each scene shows one feature of the client alone.</summary>
static class SampleScenes
{
    /// <summary>Start and end of the name of each scene's bundle. The name of the scene is between them.</summary>
    const string Folder = "assets/scenes/", Ending = "_assetbundle";

    /// <summary>The bundles of the current scene.</summary>
    static readonly List<Bundle> openBundles = [];

    /// <summary>Folder of the installed bundles.</summary>
    static string Root => $"{App.DataPath}!assets/{GameConst.OsDir}";

    /// <summary>The names of all scenes, in alphabetical order.</summary>
    public static string[] Names =>
    [
        .. Manifest().Bundles
            .Where(IsScene)
            .Select(static bundle => bundle[Folder.Length..^Ending.Length])
            .Order(StringComparer.Ordinal),
    ];

    /// <summary>Loads the scene with this name in place of the current one.</summary>
    /// <exception cref="HostException">There is no such scene. The message lists the scenes that exist.</exception>
    public static AsyncOperation Open(string name)
    {
        var sceneBundle = Folder + name.ToLowerInvariant() + Ending;
        var manifest = Manifest();
        if (!manifest.Bundles.Contains(sceneBundle) || !IsScene(sceneBundle))
            throw new HostException($"The sample has no scene '{name}'. Its scenes are {string.Join(", ", Names)}.");

        var previousBundles = openBundles.ToArray();
        openBundles.Clear();
        foreach (var bundleName in manifest.DependenciesOf(sceneBundle).Append(sceneBundle))
            if (Bundle.Open($"{Root}/{bundleName}") is { } bundle) openBundles.Add(bundle);

        // The previous scene needs its bundles until the new scene has replaced it.
        var loading = Scenes.Load(name);
        loading.Completed += _ =>
        {
            foreach (var bundle in previousBundles) bundle.Unload();
        };
        return loading;
    }

    /// <summary>Returns the list of all installed bundles.</summary>
    static BundleManifest Manifest() =>
        Bundle.Open($"{Root}/{GameConst.OsDir}")?.Load<BundleManifest>(BundleManifest.AssetName)
        ?? throw new HostException($"There is no content in {Root}. Run ./play to make it.");

    /// <summary>
    /// Returns true when a bundle contains a scene. The name alone does not tell, because folders beside the scene files, such as "common",
    /// have bundles with the same kind of name.
    /// </summary>
    static bool IsScene(string bundle)
    {
        if (!bundle.StartsWith(Folder, StringComparison.Ordinal)) return false;
        var isInSubfolder = bundle.IndexOf('/', Folder.Length) >= 0;
        if (isInSubfolder) return false;
        var opened = Bundle.Open($"{Root}/{bundle}");
        if (opened == null) return false;
        var isScene = opened.HoldsScenes;
        opened.Unload();
        return isScene;
    }
}
