using System.Globalization;
using System.IO.Compression;
using System.IO.Hashing;
using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>
/// Records the length and the checksum of each file that was unpacked from a patch. If such a file is damaged later, all patches are
/// downloaded again. Otherwise the damaged file could stop the game at every start.
/// </summary>
static class PatchedFiles
{
    /// <summary>Length and checksum that an unpacked file must have.</summary>
    readonly record struct FileRecord(long Length, uint Checksum);

    /// <summary>
    /// The bundle manifest and the asset records. All other files are found through these two, so their checksums are verified at every
    /// start.
    /// </summary>
    static readonly string[] indexFiles = [GameConst.OsDir, VersionConst.RawFileRecordName];

    static string ListPath => VersionConst.PatchCacheRoot + "/PatchedFiles.txt";

    /// <summary>
    /// Returns true when all unpacked files exist and have the recorded length. Only the checksums of the <see cref="indexFiles"/> are
    /// verified, so that the game starts quickly.
    /// </summary>
    public static bool AreWhole()
    {
        foreach (var (name, record) in ReadRecords())
        {
            if (IsWhole(name, record, verifyChecksum: indexFiles.Contains(name))) continue;
            LogDamage(name);
            return false;
        }
        return true;
    }

    /// <summary>
    /// Checks a file that could not be read. If it is damaged, the next update deletes all patches and downloads them again.
    /// </summary>
    public static void InvalidatePatchesIfDamaged(string path)
    {
        var root = VersionConst.PatchResourceRoot + "/";
        var isPatchedFile = path.StartsWith(root, StringComparison.Ordinal);
        if (!isPatchedFile || VersionUpdateSystem.HasUselessPatches) return;
        var name = path[root.Length..];
        // If the checksum is right, the patch itself contained this faulty file, and downloading it again would not help. A file without a
        // record cannot be checked, so it counts as damaged.
        if (ReadRecords().TryGetValue(name, out var record) && IsWhole(name, record, verifyChecksum: true)) return;
        LogDamage(name);
        // Patches with a lower version than the installed package are unusable, and 0.0.0.0 is lower than any other version.
        FileUtils.WriteFile(VersionConst.PatchedVersionPath, Json.Write(AppVersion.InitVersion));
    }

    /// <summary>
    /// Unpacks the archives in order, so that later ones replace files of earlier ones. The records of these files are removed first and
    /// added again at the end: if the update is interrupted, no record describes an outdated file.
    /// </summary>
    public static void Unpack(IReadOnlyCollection<string> archives)
    {
        var newRecords = new Dictionary<string, FileRecord>();
        foreach (var archive in archives)
        {
            using var zip = ZipFile.OpenRead(archive);
            foreach (var entry in zip.Entries)
            {
                var isFolder = entry.Name == "";
                if (isFolder) continue;
                var name = entry.FullName.Replace('\\', '/');
                newRecords[name] = new FileRecord(entry.Length, entry.Crc32);
            }
        }
        RemoveRecords(newRecords.Keys);
        foreach (var archive in archives) ZipHelper.UnZip(archive, VersionConst.PatchResourceRoot, overWrite: true, flush: true);
        var records = ReadRecords();
        foreach (var (name, record) in newRecords) records[name] = record;
        WriteRecords(records);
    }

    /// <summary>Removes the records of files that are about to be changed or deleted.</summary>
    public static void RemoveRecords(IEnumerable<string> names)
    {
        var records = ReadRecords();
        foreach (var name in names) records.Remove(name);
        WriteRecords(records);
    }

    /// <summary>Returns true when a file exists and matches its record.</summary>
    static bool IsWhole(string name, FileRecord record, bool verifyChecksum)
    {
        var file = new FileInfo($"{VersionConst.PatchResourceRoot}/{name}");
        if (!file.Exists || file.Length != record.Length) return false;
        if (!verifyChecksum) return true;
        try
        {
            var checksum = new Crc32();
            using var content = file.OpenRead();
            checksum.Append(content);
            return checksum.GetCurrentHashAsUInt32() == record.Checksum;
        }
        catch (IOException) { return false; }
    }

    static void LogDamage(string name) =>
        DebugUtil.LogE($"The patched file '{name}' is damaged or missing. All patches will be downloaded again.");

    /// <summary>Reads the records. Each line has the form "name|length|checksum", and other lines are ignored.</summary>
    static Dictionary<string, FileRecord> ReadRecords()
    {
        var records = new Dictionary<string, FileRecord>();
        foreach (var line in ReadLines())
        {
            if (line.Split('|') is not [var name, var lengthText, var checksumText]) continue;
            if (!long.TryParse(lengthText, CultureInfo.InvariantCulture, out var length)) continue;
            if (!uint.TryParse(checksumText, CultureInfo.InvariantCulture, out var checksum)) continue;
            records[name] = new FileRecord(length, checksum);
        }
        return records;
    }

    /// <summary>Returns the lines of the record file, or none if the file is missing or unreadable.</summary>
    static string[] ReadLines()
    {
        try { return File.Exists(ListPath) ? File.ReadAllLines(ListPath) : []; }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { return []; }
    }

    /// <summary>Replaces the record file.</summary>
    static void WriteRecords(Dictionary<string, FileRecord> records)
    {
        var lines = records.Select(static entry =>
            string.Create(CultureInfo.InvariantCulture, $"{entry.Key}|{entry.Value.Length}|{entry.Value.Checksum}\n"));
        var isWritten = FileUtils.WriteFile(ListPath, string.Concat(lines), flush: true);
        if (!isWritten) throw new IOException($"'{ListPath}' cannot be written.");
    }
}
