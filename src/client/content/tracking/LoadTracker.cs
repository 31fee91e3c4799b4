using Trelm.Foundation;

namespace Trelm.Content;

/// <summary>Collects the load times of assets and bundles, and writes them to JSON files in the player's data folder.</summary>
public static class LoadTracker
{
    /// <summary>The content of a file with load times.</summary>
    public sealed class RecordCollection<T>
    {
        public List<T> recordList = [];
        public float totalCost;
    }

    /// <summary>Seconds that <see cref="DumpProcess"/> waits before it writes the file.</summary>
    const float DumpDelay = 10f;

    public static RecordCollection<AssetLoadTrackerRecord> assetRecords => field ??= new();
    public static RecordCollection<BundleLoadTrackerRecord> bundleRecords => field ??= new();

    static string BundleLogPath => App.PersistentDataPath + "/bundle_record.txt";

    public static string GetLogPath() => App.PersistentDataPath + "/asset_record.txt";

    public static void Init() { }

    /// <summary>Starts to measure how long an asset takes to load. The caller ends this with Complete.</summary>
    public static AssetLoadTrackerRecord TrackAssetLoad(string relativePathFromAssets)
    {
        var record = new AssetLoadTrackerRecord { asset = relativePathFromAssets, startTime = Clock.RealTime };
        assetRecords.recordList.Add(record);
        return record;
    }

    /// <summary>Starts to measure how long a bundle takes to open. The caller ends this by setting the completeTime.</summary>
    public static BundleLoadTrackerRecord TrackBundleLoad(string bundleName)
    {
        var record = new BundleLoadTrackerRecord { bundleName = bundleName, startTime = Clock.RealTime };
        bundleRecords.recordList.Add(record);
        return record;
    }

    public static void Dump()
    {
        if (DebugUtil.enableLog) DumpAssetLoadLog();
    }

    public static IEnumerator<Wait> DumpProcess()
    {
        yield return Wait.Seconds(DumpDelay);
        Dump();
    }

    /// <summary>Writes the load times of all assets to a file, beginning with the slowest.</summary>
    public static void DumpAssetLoadLog()
    {
        assetRecords.recordList.Sort((a, b) => b.duration.CompareTo(a.duration));
        assetRecords.totalCost = assetRecords.recordList.Sum(record => record.duration);
        // The text means: "The log of loaded assets was written to this file."
        Log.Info($"<color=green>资源加载日志已输出，位置: <b>{GetLogPath()}</b></color>");
        FileUtils.WriteFile(GetLogPath(), Json.Write(assetRecords));
    }

    /// <summary>
    /// Writes the load times of all bundles to the log and to a file. Logs an error for each bundle that was loaded more than once.
    /// </summary>
    public static void DumpBundleLoadLog()
    {
        var seen = new HashSet<string>();
        foreach (var record in bundleRecords.recordList)
        {
            record.duration = record.completeTime - record.startTime;
            if (!seen.Add(record.bundleName)) Log.Error("Bundle repeat load: " + record.bundleName);
        }
        // The text means: "The log of loaded assets was written to this file."
        Log.Info($"<color=green>资源加载日志已输出，位置: {BundleLogPath}</color=green>");
        Log.Info("[Bundle Load Track Log] " + string.Join('\n', bundleRecords.recordList.Select(record => Json.Write(record))));
        FileUtils.WriteFile(BundleLogPath, Json.Write(bundleRecords));
    }

    /// <summary>Deletes the file with the load times of assets.</summary>
    public static void Reset()
    {
        var exists = File.Exists(GetLogPath());
        if (exists) FileUtils.DeleteFile(GetLogPath());
        // The texts mean: "The record of loaded assets was deleted." and "There is no record."
        Log.Info(exists ? "<color=green>抹除资源加载记录</color>" : "<color=green>无记录文件</color>");
    }
}
