namespace Trelm.Map;

/// <summary>
/// Format versions of a map's files. Files are read in the version that the manifest gives, and always written in the newest one.
/// </summary>
public sealed class TerrainVersion(ExportSetting.ExportType type)
{
    /// <summary>The newest versions.</summary>
    const int MANIFEST_VERSION = 16, SECTOR_VERSION = 2, TILE_VERSION = 0, NODE_VERSION = 6;

    /// <summary>Program for which the files are written: the map editor, the game or the server.</summary>
    public ExportSetting.ExportType versionType = type;

    public int manifestVersion = MANIFEST_VERSION, sectorVersion = SECTOR_VERSION, tileVersion = TILE_VERSION, nodeVersion = NODE_VERSION;

    /// <summary>True when the map's manifest was read in an older format.</summary>
    public bool isManifestUpgrade => manifestVersion != MANIFEST_VERSION;

    /// <summary>True when the map's sector files have an older format.</summary>
    public bool isSectorUpgrade => sectorVersion != SECTOR_VERSION;

    /// <summary>True when the tiles in the map's sector files have an older format.</summary>
    public bool isTileUpgrade => tileVersion != TILE_VERSION;

    /// <summary>True when the nodes in the map's sector files have an older format.</summary>
    public bool isNodeUpgrade => nodeVersion != NODE_VERSION;

    /// <summary>True when the sector files have an older format and need to be written again.</summary>
    public bool isTerrainUpgrade => isNodeUpgrade || isTileUpgrade || isSectorUpgrade;

    public static int GetManifestVersion(ExportSetting.ExportType type) => MANIFEST_VERSION;
    public static int GetSectorVersion(ExportSetting.ExportType type) => SECTOR_VERSION;
    public static int GetTileVersion(ExportSetting.ExportType type) => TILE_VERSION;
    public static int GetNodeVersion(ExportSetting.ExportType type) => NODE_VERSION;

    public void Load(BinaryReader reader, ExportSetting.ExportType type)
    {
        versionType = type;
        manifestVersion = reader.ReadInt32();
        sectorVersion = reader.ReadInt32();
        tileVersion = reader.ReadInt32();
        nodeVersion = reader.ReadInt32();
    }

    public void Save(BinaryWriter writer)
    {
        writer.Write(manifestVersion);
        writer.Write(sectorVersion);
        writer.Write(tileVersion);
        writer.Write(nodeVersion);
    }
}
