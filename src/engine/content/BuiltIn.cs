namespace Trelm.Engine;

/// <summary>The assets that are installed with the program as single files, and can be used before any bundle is open.</summary>
public static class BuiltIn
{
    static Bundle? files;

    static BuiltIn() => App.RunEnded += static () => Folder = "";

    /// <summary>The folder of the built-in files. It is searched when this is set, so set it again after adding files.</summary>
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

    /// <summary>
    /// Returns an asset by the path of its file in the folder, without extension. Upper and lower case are equal. Null if there is none.
    /// </summary>
    public static T? Load<T>(string name) where T : class
    {
        if (files == null) return null;
        foreach (var path in files.AssetNames)
            if (IsPathOf(path, name) && files.Load<T>(path) is { } asset) return asset;
        return null;
    }

    /// <summary>Returns true when the path consists of the name and an extension.</summary>
    static bool IsPathOf(string path, string name)
    {
        var hasExtension = path.Length > name.Length && path[name.Length] == '.' && path.LastIndexOf('.') == name.Length;
        return hasExtension && path.StartsWith(name, StringComparison.OrdinalIgnoreCase);
    }
}
