using Trelm.Content;
using Trelm.Foundation;

namespace Trelm;

/// <summary>The scenes that come with the program, for the time before the content system runs.</summary>
static class StartScenes
{
    /// <summary>Makes sure that all is there, and goes on to the game.</summary>
    public const string First = "Bootstrap";

    /// <summary>The game itself.</summary>
    public const string Game = "BattleMap";

    static readonly List<Bundle> open = [], outgoing = [];

    /// <summary>They are asked last: newer content may bring its own.</summary>
    public static void Offer()
    {
        if (Scenes.Sources.Contains(Find)) return;
        Scenes.Sources.Insert(0, Find);
        Scenes.Loaded += static _ => CloseOutgoing();
    }

    static SceneAsset? Find(string name)
    {
        var folder = VersionConst.StreamingVersionPath;
        var path = (GameConst.GameScenesRelativeRootDir + name).ToLowerInvariant();
        var bundle = path + "_assetbundle";
        if (!File.Exists($"{folder}/{bundle}") || Bundle.Open($"{folder}/{GameConst.OsDir}") is not { } index) return null;
        // the scene that still stands needs its own until the next one has replaced it
        outgoing.AddRange(open);
        open.Clear();
        foreach (var needed in index.Load<BundleManifest>(BundleManifest.AssetName)!.DependenciesOf(bundle).Append(bundle))
            if (Bundle.Open($"{folder}/{needed}") is { } opened) open.Add(opened);
        index.Unload();
        return open[^1].Load<SceneAsset>(path + ".zorab");
    }

    static void CloseOutgoing()
    {
        foreach (var unused in outgoing) unused.Unload();
        outgoing.Clear();
    }
}
