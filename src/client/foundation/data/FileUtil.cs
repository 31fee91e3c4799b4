namespace Trelm.Foundation;

/// <summary>
/// Reads and writes pictures and other files, and converts paths, for the tools. Exceptions of the file system reach the caller.
/// </summary>
public static class FileUtil
{
    static readonly char[] separators = ['/', '\\'];

    /// <summary>Loads a picture. Returns null if the file does not exist or is not a picture.</summary>
    public static Texture2D? LoadImage(string path) =>
        File.Exists(path) ? Texture2D.Decode(File.ReadAllBytes(path), path, keepCopy: true) : null;

    /// <summary>Writes a texture to a PNG file. Any other extension of the path is replaced.</summary>
    public static void SaveImage(string path, Texture2D tex)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        File.WriteAllBytes(Path.ChangeExtension(path, ".png"), tex.EncodePng());
    }

    /// <summary>
    /// Writes a part of a texture, scaled to another size. The rectangle is in fractions of the texture's size, from 0 to 1.
    /// </summary>
    public static void SaveImage(string path, Texture2D tex, Rect rect, int savedWidth, int savedHeight)
    {
        var part = TextureExtension.CopyTexture(tex, rect, savedWidth, savedHeight, TextureFormat.Rgba32);
        try
        {
            SaveImage(path, part);
        }
        finally
        {
            Texture2DPool.Instance.Destroy(ref part!);
        }
    }

    /// <summary>Writes a render texture to a PNG file.</summary>
    public static void SaveImage(string path, RenderTexture rt)
    {
        Texture2D picture = new(rt.Width, rt.Height);
        try
        {
            TextureExtension.CopyToTexture(rt, picture);
            SaveImage(path, picture);
        }
        finally
        {
            EngineObject.DestroyNow(picture);
        }
    }

    /// <summary>
    /// Writes the first <paramref name="size"/> bytes of an array to a file, which is created or replaced. Does nothing if the array is
    /// null.
    /// </summary>
    public static void SaveBinary(string path, byte[]? data, int size)
    {
        if (data is null) return;
        using FileStream file = new(path, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 1024);
        file.Write(data, 0, size);
    }

    /// <summary>
    /// Returns the part of a path that starts with the application's data folder, or the whole path if it does not contain this folder.
    /// </summary>
    public static string RelativeToAssets(string path)
    {
        var start = path.IndexOf(App.DataPath, StringComparison.Ordinal);
        return start < 0 ? path : path[start..];
    }

    /// <summary>Returns the full path of an asset. The asset path has to begin with "Assets".</summary>
    public static string GetFullPathFromAssets(string assetPath) => App.DataPath + assetPath["Assets".Length..];

    /// <summary>Returns the name of the last folder in a path, or the whole path if it has fewer than two separators.</summary>
    public static string GetPathFolderName(string path)
    {
        var end = path.LastIndexOfAny(separators);
        var start = end > 0 ? path.LastIndexOfAny(separators, end - 1) : -1;
        return start < 0 ? path : path[(start + 1)..end];
    }

    /// <summary>
    /// Returns the path that leads from <paramref name="root"/> to <paramref name="fullpath"/>. Both have to be absolute.
    /// </summary>
    public static string GetRelativePath(string fullpath, string root) =>
        Uri.UnescapeDataString(new Uri(root).MakeRelativeUri(new Uri(fullpath)).ToString());

    /// <summary>
    /// Finds the part of a path below a root folder, ignoring upper and lower case. Returns false if the path is not below the root.
    /// </summary>
    public static bool GetRelativePath(string fullpath, string root, out string? relative)
    {
        if (root is not [.., '/' or '\\']) root += "/";
        relative = fullpath.StartsWith(root, StringComparison.OrdinalIgnoreCase) ? fullpath[root.Length..] : null;
        return relative is not null;
    }

    /// <summary>Removes the read-only attribute of a file, so that it can be changed.</summary>
    public static void RemoveReadOnly(string path)
    {
        if (!File.Exists(path)) return;
        var attributes = File.GetAttributes(path);
        if (attributes.HasFlag(FileAttributes.ReadOnly)) File.SetAttributes(path, attributes & ~FileAttributes.ReadOnly);
    }

    public static void RemoveReadOnlyInFolder(string folder, bool recursive)
    {
        if (!Directory.Exists(folder)) return;
        var depth = recursive ? SearchOption.AllDirectories : SearchOption.TopDirectoryOnly;
        foreach (var file in Directory.EnumerateFiles(folder, "*", depth)) RemoveReadOnly(file);
    }

    /// <summary>
    /// Does nothing and returns false. Tools call this before they write to a file that is under version control, but this client uses no
    /// version control.
    /// </summary>
    public static bool CheckOutFile(string path) => false;

    /// <inheritdoc cref="CheckOutFile"/>
    public static bool CheckOutFolder(string path, bool recursive) => false;
}
