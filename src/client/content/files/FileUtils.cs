using System.Text;

namespace Trelm.Content;

/// <summary>File operations that try up to three times and report by their result, and operations on path texts.</summary>
public static class FileUtils
{
    const int Attempts = 3;

    /// <summary>Replaces the file whole or not at all: where that fails, the old one stays, and the log says why.</summary>
    /// <param name="flush">Waits for the disk, so that the file is whole even when the device loses its power.</param>
    public static bool WriteFile(string path, string text, bool flush = false) => WriteFile(path, Encoding.UTF8.GetBytes(text), flush);

    /// <inheritdoc cref="WriteFile(string, string, bool)"/>
    public static bool WriteFile(string path, byte[] bytes, bool flush = false) =>
        Try(() => WholeFile.Replace(path, file => file.Write(bytes), flush), failure => Log.Error($"'{path}' cannot be written: {failure.Message}"));

    /// <summary>Writes the bytes over the file's beginning; what lies behind them stays. A file that is half written is deleted.</summary>
    public static bool WriteFile(string path, byte[] bytes, int offset, int length)
    {
        var written = Try(() =>
        {
            using var file = new FileStream(path, FileMode.OpenOrCreate, FileAccess.Write, FileShare.ReadWrite);
            file.Write(bytes, offset, length);
        });
        if (!written) DeleteFile(path);
        return written;
    }

    /// <summary>Null when the file is missing, empty or can't be read.</summary>
    public static byte[]? ReadFile(string path)
    {
        byte[]? bytes = null;
        if (File.Exists(path)) Try(() => bytes = File.ReadAllBytes(path) is { Length: > 0 } read ? read : throw new IOException());
        return bytes;
    }

    public static bool DeleteFile(string path) => Try(() => { if (File.Exists(path)) File.Delete(path); });
    public static bool DeleteDirectory(string path) => Try(() => { if (Directory.Exists(path)) Directory.Delete(path, true); });
    public static bool CreateDirectory(string path) =>
        Try(() => Directory.CreateDirectory(path), failure => Log.Error($"The folder '{path}' cannot be made: {failure.Message}"));

    public static int GetFileLength(string path)
    {
        if (!File.Exists(path)) return 0;
        var length = 0;
        Try(() => length = (int)new FileInfo(path).Length, failure => Log.Info($"Get FileLength of {path} Error! Exception = {failure}"));
        return length;
    }

    /// <summary>Deletes the folder depth first, read-only files included; a failure is logged and leaves the rest.</summary>
    public static void DelDir(string path, bool removeMeta = false)
    {
        var folder = new DirectoryInfo(path);
        try
        {
            if (folder.Exists)
            {
                foreach (var inner in folder.GetDirectories())
                {
                    // a link is removed, not what it leads to
                    if (inner.LinkTarget != null) inner.Delete();
                    else DelDir(inner.FullName);
                }
                foreach (var file in folder.GetFiles())
                {
                    file.Attributes &= ~Removable;
                    file.Delete();
                }
                folder.Attributes &= ~Removable;
                folder.Delete();
            }
            if (removeMeta) DoDelFile(GetFileMetaPath(path));
        }
        catch (Exception exception) { Log.Error($"DelDir ({folder.Name}) get error: {exception.Message}"); }
    }

    const FileAttributes Removable = FileAttributes.ReadOnly | FileAttributes.Hidden | FileAttributes.Archive;

    public static void DelFile(string path, bool removeMeta = false)
    {
        DoDelFile(path);
        if (removeMeta) DoDelFile(GetFileMetaPath(path));
    }

    public static void DelFileWithMeta(string path) => DelFile(path, removeMeta: true);

    public static void DoDelFile(string path)
    {
        if (!File.Exists(path)) return;
        SetAttrAsNormal(path);
        File.Delete(path);
    }

    public static void SetAttrAsNormal(string path) => File.SetAttributes(path, FileAttributes.Normal);
    public static string GetFileMetaPath(string path) => path + ".meta";

    /// <summary>Empties the folder and keeps it.</summary>
    public static bool ClearDirectory(string path)
    {
        if (!Directory.Exists(path)) return true;
        try
        {
            foreach (var file in Directory.GetFiles(path)) File.Delete(file);
            foreach (var folder in Directory.GetDirectories(path)) Directory.Delete(folder, true);
            return true;
        }
        catch (Exception exception)
        {
            Log.Error("ClearDirectory:" + exception.Message);
            return false;
        }
    }

    /// <summary>Deletes the files and subfolders whose path contains one of the texts; a null list leaves its half alone.</summary>
    public static bool ClearDirectory(string path, IReadOnlyCollection<string>? extensions, IReadOnlyCollection<string>? folders)
    {
        try
        {
            var done = true;
            if (extensions != null)
                foreach (var file in Directory.GetFiles(path))
                    if (extensions.Any(file.Contains)) done &= DeleteFile(file);
            if (folders != null)
                foreach (var folder in Directory.GetDirectories(path))
                    if (folders.Any(folder.Contains)) done &= DeleteDirectory(folder);
            return done;
        }
        catch (Exception) { return false; }
    }

    public static void ClearDirectoryReadOnly(string path) => ClearReadOnly(new DirectoryInfo(path));

    public static void ClearReadOnly(DirectoryInfo folder)
    {
        if (!folder.Exists)
        {
            Log.Error("could not found dir path:" + folder.Name);
            return;
        }
        folder.Attributes = FileAttributes.Normal;
        foreach (var file in folder.GetFiles()) file.Attributes = FileAttributes.Normal;
        foreach (var inner in folder.GetDirectories()) ClearReadOnly(inner);
    }

    public static void CopyDirectory(string source, string dest, string pattern = "*", SearchOption option = SearchOption.AllDirectories)
    {
        foreach (var file in Directory.GetFiles(source, pattern, option))
        {
            var target = Path.Join(dest, file[source.Length..]);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            CopyFile(file, target);
        }
    }

    public static void CopyFile(string source, string dest) => File.Copy(source, dest, overwrite: true);

    public static bool IsFileExist(string path) => File.Exists(path);
    public static bool IsDirectoryExist(string path) => Directory.Exists(path);

    public static string CombinePath(string a, string b) =>
        (a == "" || a.EndsWith('/') ? a : a + "/") + (b.StartsWith('/') ? b[1..] : b);

    public static string CombinePaths(params IReadOnlyList<string> values) => values.Count switch
    {
        0 => "",
        1 => CombinePath(values[0], ""),
        _ => values.Aggregate(CombinePath),
    };

    [return: System.Diagnostics.CodeAnalysis.NotNullIfNotNull(nameof(name))]
    public static string? EraseExtension(string? name) => name?.LastIndexOf('.') is > 0 and var dot ? name[..dot] : name;

    /// <summary>With its dot; a name that only begins or ends with the dot has none.</summary>
    public static string GetExtension(string name) => name.LastIndexOf('.') is > 0 and var dot && dot < name.Length - 1 ? name[dot..] : "";

    /// <summary>Without its dot; a name without one is given back whole.</summary>
    public static string GetFileExt(string name) => name[(name.LastIndexOf('.') + 1)..];

    public static string GetFileName(string path, bool withExt)
    {
        var name = path[(path.LastIndexOf('/') + 1)..];
        return !withExt && name.LastIndexOf('.') is >= 0 and var dot ? name[..dot] : name;
    }

    [return: System.Diagnostics.CodeAnalysis.NotNullIfNotNull(nameof(path))]
    public static string? GetFullName(string? path) => path?.LastIndexOf('/') is > 0 and var slash ? path[(slash + 1)..] : path;

    public static string RemoveLastSeparator(string path) => path.EndsWith('/') ? path[..^1] : path;

    public static string RelativeToAbsolutePath(string path)
    {
        var kept = new List<string>();
        foreach (var part in path.Replace('\\', '/').Split('/'))
        {
            if (part == ".") continue;
            if (part == ".." && kept.Count > 0) kept.RemoveAt(kept.Count - 1);
            else kept.Add(part);
        }
        return string.Join('/', kept);
    }

    public static string GetPathFromAssets(string path) => path[(path.LastIndexOf("/Assets", StringComparison.Ordinal) + 1)..];

    public static string GetFullPathInResources(string path)
    {
        const string root = "Assets/Resources/";
        path = path.Replace('\\', '/');
        return path.IndexOf(root, StringComparison.Ordinal) is >= 0 and var at ? path[(at + root.Length)..] : "";
    }

    /// <summary>The extension is given with its dot; case is ignored.</summary>
    public static bool ExistExtension(string path, string ext) => Path.GetExtension(path).Equals(ext, StringComparison.OrdinalIgnoreCase);

    /// <summary>The extension is given without its dot; case counts.</summary>
    public static bool HasExtension(string path, string ext) =>
        path.Length > ext.Length && path.EndsWith(ext, StringComparison.Ordinal) && path[^(ext.Length + 1)] == '.';

    public static bool IsFilenameEqual(string fileName, string fileNameWithoutExt)
    {
        if (fileNameWithoutExt == "" || fileName.Length <= fileNameWithoutExt.Length || fileName[fileNameWithoutExt.Length] != '.') return false;
        for (var i = 0; i < fileNameWithoutExt.Length; i++)
            if (fileName[i] != fileNameWithoutExt[i] && !(fileName[i] == '\\' && fileNameWithoutExt[i] == '/')) return false;
        return true;
    }

    static bool Try(Action action, Action<Exception>? failed = null)
    {
        for (var attempt = 1; ; attempt++)
        {
            try
            {
                action();
                return true;
            }
            catch (Exception exception)
            {
                if (attempt < Attempts) continue;
                failed?.Invoke(exception);
                return false;
            }
        }
    }
}
