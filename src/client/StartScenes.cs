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

    static AssetBundleLoader? current, outgoing;

    /// <summary>They are asked last: newer content may bring its own.</summary>
    public static void Offer()
    {
        if (Scenes.Sources.Contains(Find)) return;
        Scenes.Sources.Insert(0, Find);
        Scenes.Loaded += static _ => CloseOutgoing();
    }

    static SceneAsset? Find(string name)
    {
        var path = (GameConst.GameScenesRelativeRootDir + name).ToLowerInvariant();
        var bundle = path + "_assetbundle";
        SceneAsset? scene = null;
        if (File.Exists($"{VersionConst.StreamingVersionPath}/{bundle}"))
        {
            // the scene that still stands needs its own until the next one has replaced it
            CloseOutgoing();
            outgoing = current;
            current = new(ResourcePathMgr.Instance.StreamingQuery);
            current.InitManifest();
            scene = current.LoadAssetBundle(bundle) is { IsOpen: true } opened ? opened.LoadAsset<SceneAsset>(path + ".zorab") : null;
        }
        if (scene is null && name is First or Game)
            App.Fail($"The game's content in '{VersionConst.StreamingPath}' is missing or damaged. Install the game again, or name the folder of its content after --content.");
        return scene;
    }

    static void CloseOutgoing()
    {
        outgoing?.UnloadAll();
        outgoing = null;
    }
}
