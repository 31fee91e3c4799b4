namespace Trelm.Content;

/// <summary>Finds bundles when each asset has a bundle with its own path as the name. The other queries are not implemented.</summary>
public sealed class AssetbundleFileRecordQuery : IAssetbundleQuery
{
    public string GetAssetBundleName(string assetPath) => assetPath;
    public string GetAssetName(string assetPath) => throw new NotImplementedException();
    public string GetSceneAssetBundleName(string sceneName) => throw new NotImplementedException();
    public string GetSceneAssetName(string assetPath) => throw new NotImplementedException();
}
