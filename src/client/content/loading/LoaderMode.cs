namespace Trelm.Content;

/// <summary>The ways to load assets. AssetBundleLoader loads them from bundles, all others from single files next to the program.</summary>
public enum LoaderMode { EditorLoader = 0, ResourcesLoader = 1, SimulateAssetBundleLoader = 2, AssetBundleLoader = 3 }
