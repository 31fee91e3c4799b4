using Trelm.Content;
using Trelm.Foundation;

namespace Trelm;

/// <summary>Finds the scenes of the installed package. They are needed before the content system has started.</summary>
static class StartScenes
{
    /// <summary>The first scene. It checks that the game can run on this device and then loads the game's scene.</summary>
    public const string First = "Bootstrap";

    /// <summary>The scene of the game itself, with its main loop.</summary>
    public const string Game = "BattleMap";

    /// <summary>Loads the bundles of the scene that was requested last.</summary>
    static AssetBundleLoader? sceneLoader;

    /// <summary>Registers these scenes as the last source to be searched, because a content update may contain newer versions.</summary>
    public static void Offer()
    {
        if (Scenes.Sources.Contains(Find)) return;
        // The source that was added last is searched first, so insert this one at the beginning.
        Scenes.Sources.Insert(0, Find);
        Scenes.Loaded += static _ => CloseOutgoing();
    }

    /// <summary>Starts to load a scene's assets on other threads, while the main thread opens the window.</summary>
    public static void ReadAhead(string name)
    {
        if (Open(BundleOf(name)) is null) return;
        foreach (var bundle in sceneLoader!.LoadedBundles.Values)
            if (bundle.IsOpen) bundle.assetBundle!.LoadAllAsync<EngineObject>();
    }

    /// <summary>
    /// Returns the content of a scene, or null when the package does not have it. Without the two scenes that the game starts with, ends
    /// the program with an error message.
    /// </summary>
    static SceneAsset? Find(string name)
    {
        var scene = Open(BundleOf(name))?.LoadAsset<SceneAsset>(PathOf(name) + ".zorab");
        if (scene is null && name is First or Game)
        {
            App.Fail($"The game's content in '{VersionConst.StreamingPath}' is missing or damaged. "
                + "Install the game again, or name the folder of its content after --content.");
        }
        return scene;
    }

    /// <summary>Opens a bundle of the package with a new loader, unless it is open already. Returns null when it is missing.</summary>
    static LoadedAssetBundle? Open(string bundle)
    {
        if (!File.Exists($"{VersionConst.StreamingVersionPath}/{bundle}")) return null;
        if (sceneLoader is null || !sceneLoader.LoadedBundles.ContainsKey(bundle))
        {
            // The current scene uses its loader's bundles until the next scene has replaced it, so keep that loader as the outgoing one.
            CloseOutgoing();
            AssetBundleLoader.Outgoing = sceneLoader;
            sceneLoader = new(ResourcePathMgr.Instance.StreamingQuery);
            sceneLoader.InitManifest();
        }
        return sceneLoader.LoadAssetBundle(bundle) is { IsOpen: true } opened ? opened : null;
    }

    /// <summary>Asset path of a scene, without the file extension.</summary>
    static string PathOf(string scene) => (GameConst.GameScenesRelativeRootDir + scene).ToLowerInvariant();
    static string BundleOf(string scene) => PathOf(scene) + "_assetbundle";

    /// <summary>Closes the bundles of the previous scene.</summary>
    static void CloseOutgoing()
    {
        AssetBundleLoader.Outgoing?.UnloadAll();
        AssetBundleLoader.Outgoing = null;
    }
}
