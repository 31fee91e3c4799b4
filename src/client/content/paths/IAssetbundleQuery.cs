namespace Trelm.Content;

/// <summary>Finds the names of the bundles that hold assets and scenes.</summary>
public interface IAssetbundleQuery
{
    string GetAssetBundleName(string assetPath);
    string GetAssetName(string assetPath);
    string GetSceneAssetBundleName(string sceneName);
    string GetSceneAssetName(string assetPath);
}
