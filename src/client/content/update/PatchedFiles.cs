using System.Globalization;
using System.IO.Compression;
using System.IO.Hashing;
using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>
/// Records the length and checksum of each file that patches have unpacked. If the disk damages such a file later, the patches are
/// downloaded again. Without this, the damaged file could stop the game at every start.
/// </summary>
static class PatchedFiles
{
    readonly record struct Mark(long Length, uint Checksum);

    /// <summary>
    /// The bundle manifest and the asset records. All other files are found through these two, so
    /// their checksums are verified at every start.
    /// </summary>
    static readonly string[] lists = [GameConst.OsDir, VersionConst.RawFileRecordName];

    static string ListPath => VersionConst.PatchCacheRoot + "/PatchedFiles.txt";

    /// <summary>
    /// Returns whether all files exist and have the right length. To keep the start fast, only the checksums
    /// of the <see cref="lists"/> are verified.
    /// </summary>
    public static bool AreWhole()
    {
        foreach (var (name, mark) in Read())
        {
            if (IsWhole(name, mark, readThrough: lists.Contains(name))) continue;
            Report(name);
            return false;
        }
        return true;
    }

    /// <summary>
    /// Checks a file that could not be read. If it is damaged, marks all patches as unusable, so that the next update downloads them again.
    /// </summary>
    public static void Doubt(string path)
    {
        var root = VersionConst.PatchResourceRoot + "/";
        if (!path.StartsWith(root, StringComparison.Ordinal) || VersionUpdateSystem.HasUselessPatches) return;
        var name = path[root.Length..];
        // If the checksum is right, the file was already faulty in the patch, and downloading it again would not help.
        if (Read().TryGetValue(name, out var mark) && IsWhole(name, mark, readThrough: true)) return;
        Report(name);
        FileUtils.WriteFile(VersionConst.PatchedVersionPath, Json.Write(AppVersion.InitVersion));
    }

    /// <summary>
    /// Unpacks the archives in order, so that later ones replace files of earlier ones. The records of these files are removed first and
    /// added again at the end: if the update is interrupted, no record describes an outdated file.
    /// </summary>
    public static void Unpack(IReadOnlyCollection<string> archives)
    {
        var coming = new Dictionary<string, Mark>();
        foreach (var archive in archives)
        {
            using var zip = ZipFile.OpenRead(archive);
            foreach (var entry in zip.Entries)
                if (entry.Name != "") coming[entry.FullName.Replace('\\', '/')] = new(entry.Length, entry.Crc32);
        }
        Forget(coming.Keys);
        foreach (var archive in archives) ZipHelper.UnZip(archive, VersionConst.PatchResourceRoot, overWrite: true, flush: true);
        var marks = Read();
        foreach (var (name, mark) in coming) marks[name] = mark;
        Write(marks);
    }

    /// <summary>Removes the records of files that are about to be changed or deleted.</summary>
    public static void Forget(IEnumerable<string> names)
    {
        var marks = Read();
        foreach (var name in names) marks.Remove(name);
        Write(marks);
    }

    static bool IsWhole(string name, Mark mark, bool readThrough)
    {
        var file = new FileInfo($"{VersionConst.PatchResourceRoot}/{name}");
        if (!file.Exists || file.Length != mark.Length) return false;
        if (!readThrough) return true;
        try
        {
            var checksum = new Crc32();
            using var content = file.OpenRead();
            checksum.Append(content);
            return checksum.GetCurrentHashAsUInt32() == mark.Checksum;
        }
        catch (IOException) { return false; }
    }

    static void Report(string name) => DebugUtil.LogE($"The patched file '{name}' is damaged or gone: all patches will be fetched again.");

    static Dictionary<string, Mark> Read()
    {
        var marks = new Dictionary<string, Mark>();
        foreach (var line in ReadLines())
            if (line.Split('|') is [var name, var length, var checksum]
                && long.TryParse(length, CultureInfo.InvariantCulture, out var bytes) && uint.TryParse(checksum, CultureInfo.InvariantCulture, out var sum))
                marks[name] = new(bytes, sum);
        return marks;
    }

    static string[] ReadLines()
    {
        try { return File.Exists(ListPath) ? File.ReadAllLines(ListPath) : []; }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { return []; }
    }

    static void Write(Dictionary<string, Mark> marks)
    {
        var text = string.Concat(marks.Select(static known => string.Create(CultureInfo.InvariantCulture, $"{known.Key}|{known.Value.Length}|{known.Value.Checksum}\n")));
        if (!FileUtils.WriteFile(ListPath, text, flush: true)) throw new IOException($"'{ListPath}' cannot be written.");
    }
}
