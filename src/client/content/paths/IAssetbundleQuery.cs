namespace Trelm.Content;

/// <summary>Answers which bundle holds what.</summary>
public interface IAssetbundleQuery
{
    string GetAssetBundleName(string assetPath);
    string GetAssetName(string assetPath);
    string GetSceneAssetBundleName(string sceneName);
    string GetSceneAssetName(string assetPath);
}
