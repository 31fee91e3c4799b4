using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Loads assets from single files next to the program. This loader is used when the game runs without bundles.</summary>
public sealed class AssetResourceLoader : IAssetLoader
{
    public void Initialize() => Log.Info("AssetResourceLoader Initialize");

    public T? LoadAsset<T>(string path) where T : EngineObject =>
        BuiltIn.Load<T>(path.Replace(GameConst.GameResourceRelativeRootDir, "", StringComparison.Ordinal));

    public IEnumerator<Wait> LoadAssetAsync<T>(string path, T? asset) where T : EngineObject => throw new NotImplementedException();

    public void LoadAssetAsync(string path, Action<string, EngineObject?>? onLoad) => onLoad?.Invoke(path, LoadAsset<EngineObject>(path));

    public bool Unload(string path) => true;

    public bool LoadScene(string name, bool isAdditive)
    {
        Scenes.Load(name, isAdditive);
        return true;
    }

    public void Reset() { }
    public void Update() { }
}
