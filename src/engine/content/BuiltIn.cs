namespace Trelm.Engine;

/// <summary>The assets that lie beside the program as loose files, there before any bundle is open.</summary>
public static class BuiltIn
{
    static Bundle? files;

    static BuiltIn() => App.RunEnded += static () => Folder = "";

    /// <summary>Where they lie; setting it, also to the same folder, looks at the files anew.</summary>
    public static string Folder
    {
        get;
        set
        {
            field = value;
            if (files != null) files.Unload();
            files = new(new FolderSource(value));
        }
    } = "";

    /// <summary>Finds an asset by its path in the folder without extension, in any case; null where there is none.</summary>
    public static T? Load<T>(string name) where T : class
    {
        if (files == null) return null;
        foreach (var path in files.AssetNames)
            if (path.Length > name.Length && path[name.Length] == '.' && path.LastIndexOf('.') == name.Length && path.StartsWith(name, StringComparison.OrdinalIgnoreCase)
                && files.Load<T>(path) is { } asset) return asset;
        return null;
    }
}
