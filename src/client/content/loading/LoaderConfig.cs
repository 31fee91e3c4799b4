namespace Trelm.Content;

/// <summary>Chooses the loader; what is set before the first asset is loaded counts.</summary>
public static class LoaderConfig
{
    static LoaderConfig() => App.RunEnded += static () => CurrentLoadMode = GetLoadMode();

    public static LoaderMode CurrentLoadMode { get; set; } = GetLoadMode();

    public static LoaderMode GetLoadMode() => LoaderMode.AssetBundleLoader;
}
