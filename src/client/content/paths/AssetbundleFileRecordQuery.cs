namespace Trelm.Content;

/// <summary>Takes every asset for a bundle of its own.</summary>
public sealed class AssetbundleFileRecordQuery : IAssetbundleQuery
{
    public string GetAssetBundleName(string assetPath) => assetPath;
    public string GetAssetName(string assetPath) => throw new NotImplementedException();
    public string GetSceneAssetBundleName(string sceneName) => throw new NotImplementedException();
    public string GetSceneAssetName(string assetPath) => throw new NotImplementedException();
}
