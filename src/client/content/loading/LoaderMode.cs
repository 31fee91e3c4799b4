namespace Trelm.Content;

/// <summary>Sources of assets. All values except AssetBundleLoader load loose files next to the program.</summary>
public enum LoaderMode { EditorLoader = 0, ResourcesLoader = 1, SimulateAssetBundleLoader = 2, AssetBundleLoader = 3 }
