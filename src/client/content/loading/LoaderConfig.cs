namespace Trelm.Content;

/// <summary>Selects the asset loader. Changes have no effect after the first use of <see cref="ResourcesMgr"/>.</summary>
public static class LoaderConfig
{
    static LoaderConfig() => App.RunEnded += static () => CurrentLoadMode = GetLoadMode();

    public static LoaderMode CurrentLoadMode { get; set; } = GetLoadMode();

    public static LoaderMode GetLoadMode() => LoaderMode.AssetBundleLoader;
}
