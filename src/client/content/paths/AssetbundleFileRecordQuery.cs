namespace Trelm.Content;

/// <summary>Maps each asset to a bundle with the same name. The other lookups are not implemented.</summary>
public sealed class AssetbundleFileRecordQuery : IAssetbundleQuery
{
    public string GetAssetBundleName(string assetPath) => assetPath;
    public string GetAssetName(string assetPath) => throw new NotImplementedException();
    public string GetSceneAssetBundleName(string sceneName) => throw new NotImplementedException();
    public string GetSceneAssetName(string assetPath) => throw new NotImplementedException();
}
