namespace Trelm.Content;

/// <summary>Gets assets by path for the <see cref="ResourcesMgr"/>.</summary>
public interface IAssetLoader
{
    void Initialize();
    T? LoadAsset<T>(string path) where T : EngineObject;

    /// <summary>Loads in steps over several frames.</summary>
    IEnumerator<Wait> LoadAssetAsync<T>(string path, T? asset) where T : EngineObject;

    void LoadAssetAsync(string path, Action<string, EngineObject?>? onLoad);

    /// <summary>Gives back the hold that one load has taken; false for an unknown path.</summary>
    bool Unload(string path);

    /// <summary>True when the scene comes from a bundle and is still on its way.</summary>
    bool LoadScene(string name, bool isAdditive);

    /// <summary>Drops what was loaded, but for what the next soft reset is to keep.</summary>
    void Reset();

    void Update();
}
