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

    static AssetBundleLoader? current;

    /// <summary>They are asked last: newer content may bring its own.</summary>
    public static void Offer()
    {
        if (Scenes.Sources.Contains(Find)) return;
        Scenes.Sources.Insert(0, Find);
        Scenes.Loaded += static _ => CloseOutgoing();
    }

    /// <summary>Has other threads read what a scene needs, while the window opens.</summary>
    public static void ReadAhead(string name)
    {
        if (Open(BundleOf(name)) is null) return;
        foreach (var bundle in current!.LoadedBundles.Values)
            if (bundle.IsOpen) bundle.assetBundle!.LoadAllAsync<EngineObject>();
    }

    static SceneAsset? Find(string name)
    {
        var scene = Open(BundleOf(name))?.LoadAsset<SceneAsset>(PathOf(name) + ".zorab");
        if (scene is null && name is First or Game)
            App.Fail($"The game's content in '{VersionConst.StreamingPath}' is missing or damaged. Install the game again, or name the folder of its content after --content.");
        return scene;
    }

    static LoadedAssetBundle? Open(string bundle)
    {
        if (!File.Exists($"{VersionConst.StreamingVersionPath}/{bundle}")) return null;
        if (current?.LoadedBundles.ContainsKey(bundle) != true)
        {
            // the scene that still stands needs its own until the next one has replaced it
            CloseOutgoing();
            AssetBundleLoader.Outgoing = current;
            current = new(ResourcePathMgr.Instance.StreamingQuery);
            current.InitManifest();
        }
        return current.LoadAssetBundle(bundle) is { IsOpen: true } opened ? opened : null;
    }

    static string PathOf(string scene) => (GameConst.GameScenesRelativeRootDir + scene).ToLowerInvariant();
    static string BundleOf(string scene) => PathOf(scene) + "_assetbundle";

    static void CloseOutgoing()
    {
        AssetBundleLoader.Outgoing?.UnloadAll();
        AssetBundleLoader.Outgoing = null;
    }
}
