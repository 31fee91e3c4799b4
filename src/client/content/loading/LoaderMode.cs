namespace Trelm.Content;

/// <summary>Where assets come from.</summary>
public enum LoaderMode { EditorLoader = 0, ResourcesLoader = 1, SimulateAssetBundleLoader = 2, AssetBundleLoader = 3 }
