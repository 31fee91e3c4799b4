namespace Trelm.Content;

/// <summary>Loads assets by path for the <see cref="ResourcesMgr"/>.</summary>
public interface IAssetLoader
{
    void Initialize();
    T? LoadAsset<T>(string path) where T : EngineObject;

    /// <summary>Loads the asset over several frames. The caller runs the returned steps.</summary>
    /// <param name="asset">Not used. It only tells the compiler the type of the asset.</param>
    IEnumerator<Wait> LoadAssetAsync<T>(string path, T? asset) where T : EngineObject;

    /// <summary>Loads an asset in the background and passes it to the callback. The asset is null if loading has failed.</summary>
    void LoadAssetAsync(string path, Action<string, EngineObject?>? onLoad);

    /// <summary>Releases the reference to an asset's bundle that one load has added. Returns false for an unknown path.</summary>
    bool Unload(string path);

    /// <summary>Starts to load a scene. Returns false when the scene is missing from the asset records.</summary>
    bool LoadScene(string name, bool isAdditive);

    /// <summary>Closes everything that was loaded, except what <see cref="ResourcesMgr.AddSoftResetExclude"/> protects.</summary>
    void Reset();

    void Update();
}
