using Trelm.Foundation;

namespace Trelm.Tour;

/// <summary>The small scenes of the sample, in which each thing that can be seen stands alone.</summary>
sealed class SampleScenes
{
    const string Folder = "assets/scenes/", Ending = "_assetbundle";

    readonly string root = $"{App.DataPath}!assets/{GameConst.OsDir}";
    readonly BundleManifest manifest;
    readonly List<Bundle> open = [];

    public SampleScenes()
    {
        if (Bundle.Open($"{root}/{GameConst.OsDir}")?.Load<BundleManifest>(BundleManifest.AssetName) is not { } found)
            throw new HostException($"There is no content in {root}. ./play makes it.");
        manifest = found;
        Names = [.. manifest.Bundles.Where(IsScene).Select(bundle => bundle[Folder.Length..^Ending.Length]).Order(StringComparer.Ordinal)];
    }

    public IReadOnlyList<string> Names { get; }

    /// <summary>Replaces what is shown by the scene.</summary>
    public AsyncOperation Open(string name)
    {
        if (name == StartScenes.First) return Scenes.Load(name);
        if (!Names.Contains(name)) throw new HostException($"The sample has no scene '{name}', but {string.Join(", ", Names)}.");
        var old = open.ToArray();
        open.Clear();
        var bundle = Folder + name + Ending;
        foreach (var needed in manifest.DependenciesOf(bundle).Append(bundle))
            if (Bundle.Open($"{root}/{needed}") is { } opened) open.Add(opened);
        var loading = Scenes.Load(name);
        loading.Completed += _ =>
        {
            foreach (var unused in old) unused.Unload();
        };
        return loading;
    }

    bool IsScene(string bundle)
    {
        if (!bundle.StartsWith(Folder, StringComparison.Ordinal) || bundle.IndexOf('/', Folder.Length) >= 0) return false;
        var opened = Bundle.Open($"{root}/{bundle}");
        if (opened == null) return false;
        var isScene = opened.HoldsScenes;
        opened.Unload();
        return isScene;
    }
}
