using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Holds the asset records, which tell for each asset path in which bundle the asset is.</summary>
public sealed class HotFixFileMgr
{
    static HotFixFileMgr? instance;

    static HotFixFileMgr() => App.RunEnded += static () => instance = null;

    public static HotFixFileMgr Instance => instance ??= new();

    public Dictionary<string, HotFixFileInfo> assetRecords { get; } = [];

    /// <summary>True when <see cref="Load"/> found a list of asset records.</summary>
    public bool fileExisted { get; private set; }

    /// <summary>
    /// Reads the list of asset records from the patch folder or, when there is none, from the package. If an asset is listed twice, its
    /// first record is used.
    /// </summary>
    public void Load()
    {
        var lines = ReadLines();
        fileExisted = lines is not null;
        foreach (var line in lines ?? [])
        {
            if (HotFixFileInfo.Parse(line) is not { } record) continue;
            var isNew = assetRecords.TryAdd(record.assetName, record);
            if (!isNew) DebugUtil.LogW($"assetPath: ({record.assetName}) found conflict. may file names same but extention diffent");
        }
    }

    public void Reset() => assetRecords.Clear();

    public void Reload()
    {
        Reset();
        Load();
    }

    public HotFixFileInfo? GetAssetInfo(string path, bool outlog = false) => assetRecords.GetValueOrDefault(path);

    /// <summary>Logs an error if the asset records do not list an asset.</summary>
    public void CheckRecord(string path)
    {
        if (fileExisted && !assetRecords.ContainsKey(path)) DebugUtil.LogE("[Resource Error] Can`t find asset: " + path);
    }

    /// <summary>Returns the first record whose asset path contains the text. The text is converted to lower case first.</summary>
    public HotFixFileInfo? ConvertOldData(string oldResPath)
    {
        if (string.IsNullOrEmpty(oldResPath)) return null;
        var part = oldResPath.ToLowerInvariant();
        return assetRecords.Values.FirstOrDefault(record => record.assetName.Contains(part, StringComparison.Ordinal));
    }

    /// <summary>Returns the lines of the list of asset records, or null if there is no list.</summary>
    static string[]? ReadLines()
    {
        var patchedList = $"{VersionConst.PatchResourceRoot}/{VersionConst.RawFileRecordName}";
        if (File.Exists(patchedList)) return File.ReadAllLines(patchedList);
        if (BuiltIn.Load<TextAsset>(Path.GetFileNameWithoutExtension(VersionConst.RawFileRecordName)) is not { } asset)
        {
            DebugUtil.LogW("No Default HotFixFile Records");
            return null;
        }
        // Remove the carriage return of Windows line ends. Otherwise it becomes part of the bundle name, the last field of the line.
        var lines = Array.ConvertAll(asset.Text.Split('\n'), static line => line.TrimEnd('\r'));
        EngineObject.DestroyNow(asset);
        return lines;
    }
}
