using System.Text;

namespace Trelm.Content;

/// <summary>
/// Helpers for files and for paths that are given as text. Many file operations make up to three attempts and return whether they have
/// succeeded.
/// </summary>
public static class FileUtils
{
    const int MaxAttemptCount = 3;

    /// <summary>Attributes that are removed from a file before it is deleted, because they can prevent this.</summary>
    const FileAttributes AttributesToClear = FileAttributes.ReadOnly | FileAttributes.Hidden | FileAttributes.Archive;

    /// <summary>Replaces the whole file in one step. If writing fails, the old file stays unchanged and the error is logged.</summary>
    /// <param name="flush">Waits until the data is on the disk, so that the file is complete even after a power failure.</param>
    public static bool WriteFile(string path, string text, bool flush = false) => WriteFile(path, Encoding.UTF8.GetBytes(text), flush);

    /// <inheritdoc cref="WriteFile(string, string, bool)"/>
    public static bool WriteFile(string path, byte[] bytes, bool flush = false) =>
        TryRepeatedly(
            () => AtomicFile.Replace(path, file => file.Write(bytes), flush),
            failure => Log.Error($"'{path}' cannot be written: {failure.Message}"));

    /// <summary>
    /// Writes a part of the array over the start of the file and keeps the rest of the file. If writing fails, the file is deleted.
    /// </summary>
    public static bool WriteFile(string path, byte[] bytes, int offset, int length)
    {
        var written = TryRepeatedly(() =>
        {
            using var file = new FileStream(path, FileMode.OpenOrCreate, FileAccess.Write, FileShare.ReadWrite);
            file.Write(bytes, offset, length);
        });
        if (!written) DeleteFile(path);
        return written;
    }

    /// <summary>Returns the content of a file, or null if the file is missing, empty or unreadable.</summary>
    public static byte[]? ReadFile(string path)
    {
        if (!File.Exists(path)) return null;
        byte[]? content = null;
        TryRepeatedly(() =>
        {
            var bytes = File.ReadAllBytes(path);
            // This exception makes TryRepeatedly read an empty file again. If the file stays empty, the result is null.
            if (bytes.Length == 0) throw new IOException();
            content = bytes;
        });
        return content;
    }

    public static bool DeleteFile(string path) => TryRepeatedly(() => { if (File.Exists(path)) File.Delete(path); });
    public static bool DeleteDirectory(string path) => TryRepeatedly(() => { if (Directory.Exists(path)) Directory.Delete(path, true); });
    public static bool CreateDirectory(string path) =>
        TryRepeatedly(
            () => Directory.CreateDirectory(path),
            failure => Log.Error($"The folder '{path}' cannot be created: {failure.Message}"));

    /// <summary>Returns the length of a file in bytes, or 0 if it is missing or unreadable.</summary>
    public static int GetFileLength(string path)
    {
        if (!File.Exists(path)) return 0;
        var length = 0;
        TryRepeatedly(
            () => length = (int)new FileInfo(path).Length,
            failure => Log.Info($"Get FileLength of {path} Error! Exception = {failure}"));
        return length;
    }

    /// <summary>
    /// Deletes the folder and everything in it, including read-only files. After an error, which is logged, some files may remain.
    /// </summary>
    /// <param name="removeMeta">Also deletes the .meta file next to the folder.</param>
    public static void DelDir(string path, bool removeMeta = false)
    {
        var folder = new DirectoryInfo(path);
        try
        {
            if (folder.Exists)
            {
                foreach (var subfolder in folder.GetDirectories())
                {
                    // Delete the link itself, not the folder that it points to.
                    if (subfolder.LinkTarget != null) subfolder.Delete();
                    else DelDir(subfolder.FullName);
                }
                foreach (var file in folder.GetFiles())
                {
                    file.Attributes &= ~AttributesToClear;
                    file.Delete();
                }
                folder.Attributes &= ~AttributesToClear;
                folder.Delete();
            }
            if (removeMeta) DoDelFile(GetFileMetaPath(path));
        }
        catch (Exception exception) { Log.Error($"DelDir ({folder.Name}) get error: {exception.Message}"); }
    }

    /// <summary>Deletes a file, even if it is read-only. With <paramref name="removeMeta"/>, its .meta file is deleted too.</summary>
    public static void DelFile(string path, bool removeMeta = false)
    {
        DoDelFile(path);
        if (removeMeta) DoDelFile(GetFileMetaPath(path));
    }

    public static void DelFileWithMeta(string path) => DelFile(path, removeMeta: true);

    /// <summary>Deletes a file, even if it is read-only. Does nothing if the file does not exist.</summary>
    public static void DoDelFile(string path)
    {
        if (!File.Exists(path)) return;
        SetAttrAsNormal(path);
        File.Delete(path);
    }

    public static void SetAttrAsNormal(string path) => File.SetAttributes(path, FileAttributes.Normal);

    /// <summary>Returns the path of the .meta file, which the editor stores next to each asset.</summary>
    public static string GetFileMetaPath(string path) => path + ".meta";

    /// <summary>Deletes everything in the folder, but not the folder itself.</summary>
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

    /// <summary>
    /// Deletes the files whose path contains one of the <paramref name="extensions"/>, and the subfolders whose path contains one of the
    /// <paramref name="folders"/>. Null stands for an empty list. Returns false if something could not be deleted.
    /// </summary>
    public static bool ClearDirectory(string path, IReadOnlyCollection<string>? extensions, IReadOnlyCollection<string>? folders)
    {
        try
        {
            var allDeleted = true;
            if (extensions != null)
                foreach (var file in Directory.GetFiles(path))
                    if (extensions.Any(file.Contains)) allDeleted &= DeleteFile(file);
            if (folders != null)
                foreach (var folder in Directory.GetDirectories(path))
                    if (folders.Any(folder.Contains)) allDeleted &= DeleteDirectory(folder);
            return allDeleted;
        }
        catch (Exception) { return false; }
    }

    public static void ClearDirectoryReadOnly(string path) => ClearReadOnly(new DirectoryInfo(path));

    /// <summary>Resets the attributes of a folder and of everything in it, so that nothing is read-only any more.</summary>
    public static void ClearReadOnly(DirectoryInfo folder)
    {
        if (!folder.Exists)
        {
            Log.Error("could not found dir path:" + folder.Name);
            return;
        }
        folder.Attributes = FileAttributes.Normal;
        foreach (var file in folder.GetFiles()) file.Attributes = FileAttributes.Normal;
        foreach (var subfolder in folder.GetDirectories()) ClearReadOnly(subfolder);
    }

    /// <summary>
    /// Copies the files of a folder that match the pattern, and replaces existing ones. By default, this includes the files in subfolders.
    /// </summary>
    public static void CopyDirectory(string source, string dest, string pattern = "*", SearchOption option = SearchOption.AllDirectories)
    {
        foreach (var file in Directory.GetFiles(source, pattern, option))
        {
            var pathBelowSource = file[source.Length..];
            var target = Path.Join(dest, pathBelowSource);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            CopyFile(file, target);
        }
    }

    public static void CopyFile(string source, string dest) => File.Copy(source, dest, overwrite: true);

    public static bool IsFileExist(string path) => File.Exists(path);
    public static bool IsDirectoryExist(string path) => Directory.Exists(path);

    /// <summary>Joins two parts of a path with a slash between them.</summary>
    public static string CombinePath(string a, string b)
    {
        var needsSlash = a != "" && !a.EndsWith('/');
        var start = needsSlash ? a + "/" : a;
        var end = b.StartsWith('/') ? b[1..] : b;
        return start + end;
    }

    public static string CombinePaths(params IReadOnlyList<string> values) => values.Count switch
    {
        0 => "",
        1 => CombinePath(values[0], ""),
        _ => values.Aggregate(CombinePath),
    };

    /// <summary>Returns a name without its extension. If the only dot is the first character, it does not start an extension.</summary>
    [return: System.Diagnostics.CodeAnalysis.NotNullIfNotNull(nameof(name))]
    public static string? EraseExtension(string? name)
    {
        if (name is null) return null;
        var dotIndex = name.LastIndexOf('.');
        return dotIndex > 0 ? name[..dotIndex] : name;
    }

    /// <summary>
    /// Returns the extension with its dot. The result is empty when the name has no dot, or when its last dot is the first or last
    /// character.
    /// </summary>
    public static string GetExtension(string name)
    {
        var dotIndex = name.LastIndexOf('.');
        var hasExtension = dotIndex > 0 && dotIndex < name.Length - 1;
        return hasExtension ? name[dotIndex..] : "";
    }

    /// <summary>Returns the extension without its dot, or the whole name when it has no dot.</summary>
    public static string GetFileExt(string name) => name[(name.LastIndexOf('.') + 1)..];

    /// <summary>Returns the name of the file at the end of a path, with or without its extension.</summary>
    public static string GetFileName(string path, bool withExt)
    {
        var name = path[(path.LastIndexOf('/') + 1)..];
        if (withExt) return name;
        var dotIndex = name.LastIndexOf('.');
        return dotIndex >= 0 ? name[..dotIndex] : name;
    }

    /// <summary>
    /// Returns the name of the file at the end of a path, including its extension. If the only slash is at the start of the path, it is
    /// kept.
    /// </summary>
    [return: System.Diagnostics.CodeAnalysis.NotNullIfNotNull(nameof(path))]
    public static string? GetFullName(string? path)
    {
        if (path is null) return null;
        var slashIndex = path.LastIndexOf('/');
        return slashIndex > 0 ? path[(slashIndex + 1)..] : path;
    }

    public static string RemoveLastSeparator(string path) => path.EndsWith('/') ? path[..^1] : path;

    /// <summary>Resolves the parts "." and ".." of a path, and converts backslashes to slashes.</summary>
    public static string RelativeToAbsolutePath(string path)
    {
        var resolvedParts = new List<string>();
        foreach (var part in path.Replace('\\', '/').Split('/'))
        {
            if (part == ".") continue;
            if (part == ".." && resolvedParts.Count > 0) resolvedParts.RemoveAt(resolvedParts.Count - 1);
            else resolvedParts.Add(part);
        }
        return string.Join('/', resolvedParts);
    }

    /// <summary>Returns the part of a path that starts with its last folder "Assets", or the whole path if there is none.</summary>
    public static string GetPathFromAssets(string path) => path[(path.LastIndexOf("/Assets", StringComparison.Ordinal) + 1)..];

    /// <summary>Returns the part of a path below "Assets/Resources/", or an empty text if the path does not contain this folder.</summary>
    public static string GetFullPathInResources(string path)
    {
        const string root = "Assets/Resources/";
        path = path.Replace('\\', '/');
        var rootIndex = path.IndexOf(root, StringComparison.Ordinal);
        return rootIndex >= 0 ? path[(rootIndex + root.Length)..] : "";
    }

    /// <summary>Returns true when a path has this extension, which is given with its dot. Upper and lower case count as equal.</summary>
    public static bool ExistExtension(string path, string ext) => Path.GetExtension(path).Equals(ext, StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Returns true when a path has this extension, which is given without its dot. Upper and lower case count as different.
    /// </summary>
    public static bool HasExtension(string path, string ext) =>
        path.Length > ext.Length && path.EndsWith(ext, StringComparison.Ordinal) && path[^(ext.Length + 1)] == '.';

    /// <summary>
    /// Returns true when a file name without its extension equals another name. A backslash in the file name counts as a slash.
    /// </summary>
    public static bool IsFilenameEqual(string fileName, string fileNameWithoutExt)
    {
        var length = fileNameWithoutExt.Length;
        if (length == 0 || fileName.Length <= length) return false;
        if (fileName[length] != '.') return false;
        for (var i = 0; i < length; i++)
        {
            var areEqual = fileName[i] == fileNameWithoutExt[i];
            var areSeparators = fileName[i] == '\\' && fileNameWithoutExt[i] == '/';
            if (!areEqual && !areSeparators) return false;
        }
        return true;
    }

    /// <summary>Runs an action until it throws no exception, at most three times. Returns true when it has succeeded.</summary>
    /// <param name="onFailure">Called with the exception of the last attempt.</param>
    static bool TryRepeatedly(Action action, Action<Exception>? onFailure = null)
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
                if (attempt < MaxAttemptCount) continue;
                onFailure?.Invoke(exception);
                return false;
            }
        }
    }
}
