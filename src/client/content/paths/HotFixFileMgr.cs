using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>The table that tells for each asset path which bundle holds it.</summary>
public sealed class HotFixFileMgr
{
    static HotFixFileMgr? instance;

    static HotFixFileMgr() => App.RunEnded += static () => instance = null;

    public static HotFixFileMgr Instance => instance ??= new();

    public Dictionary<string, HotFixFileInfo> assetRecords { get; } = [];

    /// <summary>A list was there when the records were last read.</summary>
    public bool fileExisted { get; private set; }

    /// <summary>Reads the patched list, or else the one of the package. The first record of an asset counts.</summary>
    public void Load()
    {
        var lines = ReadLines();
        fileExisted = lines is not null;
        foreach (var line in lines ?? [])
            if (HotFixFileInfo.Parse(line) is { } record && !assetRecords.TryAdd(record.assetName, record))
                DebugUtil.LogW($"assetPath: ({record.assetName}) found conflict. may file names same but extention diffent");
    }

    public void Reset() => assetRecords.Clear();

    public void Reload()
    {
        Reset();
        Load();
    }

    public HotFixFileInfo? GetAssetInfo(string path, bool outlog = false) => assetRecords.GetValueOrDefault(path);

    public void CheckRecord(string path)
    {
        if (fileExisted && !assetRecords.ContainsKey(path)) DebugUtil.LogE("[Resource Error] Can`t find asset: " + path);
    }

    /// <summary>The first record whose path contains this text.</summary>
    public HotFixFileInfo? ConvertOldData(string oldResPath)
    {
        if (string.IsNullOrEmpty(oldResPath)) return null;
        var part = oldResPath.ToLowerInvariant();
        return assetRecords.Values.FirstOrDefault(record => record.assetName.Contains(part, StringComparison.Ordinal));
    }

    static string[]? ReadLines()
    {
        var patched = $"{VersionConst.PatchResourceRoot}/{VersionConst.RawFileRecordName}";
        if (File.Exists(patched)) return File.ReadAllLines(patched);
        if (BuiltIn.Load<TextAsset>(Path.GetFileNameWithoutExtension(VersionConst.RawFileRecordName)) is not { } asset)
        {
            DebugUtil.LogW("No Default HotFixFile Records");
            return null;
        }
        // a carriage return would become part of the bundle's name
        var lines = Array.ConvertAll(asset.Text.Split('\n'), static line => line.TrimEnd('\r'));
        EngineObject.DestroyNow(asset);
        return lines;
    }
}
