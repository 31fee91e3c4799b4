namespace Trelm.Foundation;

/// <summary>Pictures, binary files and path texts for the tools; file errors are the caller's.</summary>
public static class FileUtil
{
    static readonly char[] blash = ['/', '\\'];

    /// <summary>Null where there is no file, or none that is a picture.</summary>
    public static Texture2D? LoadImage(string path) =>
        File.Exists(path) ? Texture2D.Decode(File.ReadAllBytes(path), path, keepCopy: true) : null;

    /// <summary>Writes a PNG file, whatever the extension given.</summary>
    public static void SaveImage(string path, Texture2D tex)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        File.WriteAllBytes(Path.ChangeExtension(path, ".png"), tex.EncodePng());
    }

    /// <summary>Writes a part of the texture, given in 0 to 1 of its size, in another size.</summary>
    public static void SaveImage(string path, Texture2D tex, Rect rect, int savedWidth, int savedHeight)
    {
        var part = TextureExtension.CopyTexture(tex, rect, savedWidth, savedHeight, TextureFormat.Rgba32);
        try { SaveImage(path, part); }
        finally { Texture2DPool.Instance.Destroy(ref part!); }
    }

    public static void SaveImage(string path, RenderTexture rt)
    {
        Texture2D picture = new(rt.Width, rt.Height);
        try
        {
            TextureExtension.CopyToTexture(rt, picture);
            SaveImage(path, picture);
        }
        finally { EngineObject.DestroyNow(picture); }
    }

    /// <summary>Writes the first bytes of the array as the whole file; nothing for null.</summary>
    public static void SaveBinary(string path, byte[]? data, int size)
    {
        if (data is null) return;
        using FileStream file = new(path, FileMode.Create, FileAccess.Write, FileShare.None, 1024);
        file.Write(data, 0, size);
    }

    /// <summary>The path from the application's data folder on; unchanged where it does not lead through it.</summary>
    public static string RelativeToAssets(string path) =>
        path.IndexOf(App.DataPath, StringComparison.Ordinal) is >= 0 and var at ? path[at..] : path;

    /// <summary>The file of an asset path, which begins with "Assets".</summary>
    public static string GetFullPathFromAssets(string assetPath) => App.DataPath + assetPath["Assets".Length..];

    /// <summary>The folder directly above the last name; the path itself where it has no two separators.</summary>
    public static string GetPathFolderName(string path)
    {
        var end = path.LastIndexOfAny(blash);
        var start = end > 0 ? path.LastIndexOfAny(blash, end - 1) : -1;
        return start < 0 ? path : path[(start + 1)..end];
    }

    /// <summary>The way from one absolute path to another.</summary>
    public static string GetRelativePath(string fullpath, string root) =>
        Uri.UnescapeDataString(new Uri(root).MakeRelativeUri(new Uri(fullpath)).ToString());

    /// <summary>The rest of a path below a root, upper and lower case alike; false and null for one elsewhere.</summary>
    public static bool GetRelativePath(string fullpath, string root, out string? relative)
    {
        if (root is not [.., '/' or '\\']) root += "/";
        relative = fullpath.StartsWith(root, StringComparison.OrdinalIgnoreCase) ? fullpath[root.Length..] : null;
        return relative is not null;
    }

    public static void RemoveReadOnly(string path)
    {
        if (File.Exists(path) && File.GetAttributes(path) is var attributes && attributes.HasFlag(FileAttributes.ReadOnly))
            File.SetAttributes(path, attributes & ~FileAttributes.ReadOnly);
    }

    public static void RemoveReadOnlyInFolder(string folder, bool recursive)
    {
        if (!Directory.Exists(folder)) return;
        foreach (var file in Directory.EnumerateFiles(folder, "*", recursive ? SearchOption.AllDirectories : SearchOption.TopDirectoryOnly)) RemoveReadOnly(file);
    }

    /// <summary>Where version control would check a file out before a tool writes it; there is none here.</summary>
    public static bool CheckOutFile(string path) => false;

    /// <inheritdoc cref="CheckOutFile"/>
    public static bool CheckOutFolder(string path, bool recursive) => false;
}
