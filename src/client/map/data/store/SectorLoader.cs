using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// Reads and writes the files of a map: a manifest, and one file for each sector. This base class is used by the running game and reads the
/// files as assets.
/// </summary>
/// <remarks>Loaded assets are never released, so that a player who returns to a place does not have to wait for them.</remarks>
public class SectorLoader : IDisposable
{
    public const string MANIFEST_NAME = "manifest", RAW_DATA_EXT = ".bytes", SECTOR_PATH_REL = "Sectors", SECTOR_NAME_PREFIX = "Sector_";

    /// <summary>Path of the manifest. Empty while the map has no path.</summary>
    public string manifestFileName { get; private set; } = "";

    /// <summary>Path of the folder with the sector files.</summary>
    public string sectorFilePath { get; private set; } = "";

    /// <summary>Returns the paths of the manifest and of the folder with the sector files.</summary>
    public static void GetSectorPaths(string dataFolder, out string manifest, out string sectorPath)
    {
        manifest = Path.Combine(dataFolder, MANIFEST_NAME + RAW_DATA_EXT).Replace('\\', '/');
        sectorPath = Path.Combine(dataFolder, SECTOR_PATH_REL).Replace('\\', '/');
    }

    public string GetSectorPath(int sectorIdx) => $"{sectorFilePath}/{SECTOR_NAME_PREFIX}{sectorIdx}{RAW_DATA_EXT}";

    /// <summary>Sets the paths of the map's files.</summary>
    /// <param name="assetPath">Path of the map's asset. If it is empty, the map has no files yet.</param>
    /// <param name="dataFolder">Path of the folder that contains the manifest and the sectors.</param>
    public virtual void Load(string? assetPath, string dataFolder)
    {
        if (string.IsNullOrEmpty(assetPath)) return;
        GetSectorPaths(dataFolder, out var manifest, out var sectorPath);
        manifestFileName = manifest;
        sectorFilePath = sectorPath;
    }

    /// <summary>Creates an empty folder for the sector files. Existing files in it are deleted.</summary>
    public virtual void CreateFolders()
    {
        if (sectorFilePath.Length == 0) return;
        if (Directory.Exists(sectorFilePath))
        {
            // Files under version control have to be checked out before they are deleted. This client uses no version control, so the call
            // does nothing.
            FileUtil.CheckOutFolder(sectorFilePath, recursive: true);
            try { Directory.Delete(sectorFilePath, recursive: true); }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                DebugUtil.LogE(exception.Message);
            }
        }
        Directory.CreateDirectory(sectorFilePath);
    }

    /// <summary>Returns the contents of the manifest. Logs an error and returns null if there is no manifest.</summary>
    public virtual byte[]? LoadManifest()
    {
        if (LoadAsset(manifestFileName) is { } bytes) return bytes;
        DebugUtil.LogE($"Load Manifest Error: {manifestFileName}.");
        return null;
    }

    /// <summary>Returns the contents of a sector's file, or null when the sector has no file, which is not an error.</summary>
    public virtual byte[]? LoadSector(int idx) => LoadAsset(GetSectorPath(idx));

    /// <summary>Starts to load a sector's file in the background.</summary>
    public virtual void PreLoadSectorAsync(int idx)
    {
        var path = GetSectorPath(idx).ToLowerInvariant();
        if (DoesAssetExist(path)) ResourcesMgr.Instance.LoadAsync<TextAsset>(path, onLoaded: null);
    }

    /// <summary>Writes a sector's file, even if its contents stay the same.</summary>
    /// <param name="checkMd5">True if the caller needs to know whether the contents have changed.</param>
    /// <returns>True if the contents were compared and have changed.</returns>
    public virtual bool SaveSector(int idx, byte[] data, int size, bool checkMd5) => Save(GetSectorPath(idx), data, size, checkMd5);

    /// <summary>Writes the manifest, even if its contents stay the same.</summary>
    /// <param name="checkMd5">True if the caller needs to know whether the contents have changed.</param>
    /// <returns>True if the contents were compared and have changed.</returns>
    public virtual bool SaveManifest(byte[]? data, int size, bool checkMd5) =>
        data is not null && Save(manifestFileName, data, size, checkMd5);

    public virtual void Dispose() { }

    /// <summary>Returns the contents of a file that is loaded as an asset, or null if it does not exist.</summary>
    static byte[]? LoadAsset(string path)
    {
        path = path.ToLowerInvariant();
        return DoesAssetExist(path) ? ResourcesMgr.Instance.Load<TextAsset>(path, autoRef: true)?.Bytes : null;
    }

    /// <summary>
    /// Returns true when an asset exists. This is checked before loading, because <see cref="ResourcesMgr"/> logs an error for each missing
    /// asset.
    /// </summary>
    static bool DoesAssetExist(string path) =>
        ResourcesMgr.Instance.GetAssetProxy(path) is not null || HotFixFileMgr.Instance.GetAssetInfo(path) is not null;

    /// <summary>Returns true when a file exists and has exactly these contents.</summary>
    static bool HasContents(string path, ReadOnlySpan<byte> contents) =>
        File.Exists(path) && File.ReadAllBytes(path).AsSpan().SequenceEqual(contents);

    /// <summary>Writes a file of the map, even if its contents stay the same. Does nothing if the map has no files.</summary>
    /// <param name="checkMd5">True if the caller needs to know whether the contents have changed.</param>
    /// <returns>True if the contents were compared and have changed.</returns>
    bool Save(string path, byte[] data, int size, bool checkMd5)
    {
        // Load() sets the paths of all files. A map for which this has not happened exists only in memory.
        var hasFiles = manifestFileName.Length > 0;
        if (!hasFiles) return false;

        FileUtil.CheckOutFile(path);
        var isChanged = checkMd5 && !HasContents(path, data.AsSpan(0, size));
        AtomicFile.Replace(path, file => file.Write(data, 0, size));
        return isChanged;
    }
}
