using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>Finds, reads and writes the files of a map: a manifest, and one file for each sector. The running game reads them as assets.</summary>
/// <remarks>Assets once read are never given back: who returns to a place finds it in memory.</remarks>
public class SectorLoader : IDisposable
{
    public const string MANIFEST_NAME = "manifest", RAW_DATA_EXT = ".bytes", SECTOR_PATH_REL = "Sectors", SECTOR_NAME_PREFIX = "Sector_";

    /// <summary>Empty until the map has a path.</summary>
    public string manifestFileName { get; private set; } = "";

    /// <summary>The folder of the sectors.</summary>
    public string sectorFilePath { get; private set; } = "";

    public static void GetSectorPaths(string dataFolder, out string manifest, out string sectorPath)
    {
        manifest = Path.Combine(dataFolder, MANIFEST_NAME + RAW_DATA_EXT).Replace('\\', '/');
        sectorPath = Path.Combine(dataFolder, SECTOR_PATH_REL).Replace('\\', '/');
    }

    public string GetSectorPath(int sectorIdx) => $"{sectorFilePath}/{SECTOR_NAME_PREFIX}{sectorIdx}{RAW_DATA_EXT}";

    /// <param name="assetPath">A map without one has no files.</param>
    public virtual void Load(string? assetPath, string dataFolder)
    {
        if (string.IsNullOrEmpty(assetPath)) return;
        GetSectorPaths(dataFolder, out var manifest, out var sectorPath);
        (manifestFileName, sectorFilePath) = (manifest, sectorPath);
    }

    /// <summary>Makes an empty folder for the sectors. What was in it goes.</summary>
    public virtual void CreateFolders()
    {
        if (sectorFilePath.Length == 0) return;
        if (Directory.Exists(sectorFilePath))
        {
            FileUtil.CheckOutFolder(sectorFilePath, recursive: true);
            try { Directory.Delete(sectorFilePath, recursive: true); }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { DebugUtil.LogE(exception.Message); }
        }
        Directory.CreateDirectory(sectorFilePath);
    }

    public virtual byte[]? LoadManifest()
    {
        if (LoadAsset(manifestFileName) is { } bytes) return bytes;
        DebugUtil.LogE($"Load Manifest Error: {manifestFileName}.");
        return null;
    }

    /// <summary>Null for a sector without a file, which is no mistake.</summary>
    public virtual byte[]? LoadSector(int idx) => LoadAsset(GetSectorPath(idx));

    /// <summary>Lets the file come into memory.</summary>
    public virtual void PreLoadSectorAsync(int idx)
    {
        var path = GetSectorPath(idx).ToLowerInvariant();
        if (IsKnown(path)) ResourcesMgr.Instance.LoadAsync<TextAsset>(path, null);
    }

    /// <summary>Writes a sector's file. True where it differs from before, as far as that is checked.</summary>
    public virtual bool SaveSector(int idx, byte[] data, int size, bool checkMd5) => Save(GetSectorPath(idx), data, size, checkMd5);

    /// <inheritdoc cref="SaveSector"/>
    public virtual bool SaveManifest(byte[]? data, int size, bool checkMd5) => data is not null && Save(manifestFileName, data, size, checkMd5);

    public virtual void Dispose() { }

    static byte[]? LoadAsset(string path)
    {
        path = path.ToLowerInvariant();
        return IsKnown(path) ? ResourcesMgr.Instance.Load<TextAsset>(path, autoRef: true)?.Bytes : null;
    }

    /// <summary>The assets' manager would complain of a missing file.</summary>
    static bool IsKnown(string path) => ResourcesMgr.Instance.GetAssetProxy(path) is not null || HotFixFileMgr.Instance.GetAssetInfo(path) is not null;

    bool Save(string path, byte[] data, int size, bool checkMd5)
    {
        if (manifestFileName.Length == 0) return false;
        FileUtil.CheckOutFile(path);
        var isChanged = checkMd5 && !(File.Exists(path) && File.ReadAllBytes(path).AsSpan().SequenceEqual(data.AsSpan(0, size)));
        WholeFile.Replace(path, file => file.Write(data, 0, size));
        return isChanged;
    }
}
