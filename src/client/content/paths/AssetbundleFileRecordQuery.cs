namespace Trelm.Content;

/// <summary>
/// Finds bundles if each asset has its own bundle, whose name is the path of the asset. Only <see cref="GetAssetBundleName"/> is
/// implemented.
/// </summary>
public sealed class AssetbundleFileRecordQuery : IAssetbundleQuery
{
    public string GetAssetBundleName(string assetPath) => assetPath;
    public string GetAssetName(string assetPath) => throw new NotImplementedException();
    public string GetSceneAssetBundleName(string sceneName) => throw new NotImplementedException();
    public string GetSceneAssetName(string assetPath) => throw new NotImplementedException();
}
