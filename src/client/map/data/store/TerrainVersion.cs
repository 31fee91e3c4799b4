namespace Trelm.Map;

/// <summary>The versions in which a map's files are written. Reading follows what the manifest says; writing always uses the newest.</summary>
public sealed class TerrainVersion(ExportSetting.ExportType type)
{
    const int MANIFEST_VERSION = 16, SECTOR_VERSION = 2, TILE_VERSION = 0, NODE_VERSION = 6;

    /// <summary>For whom the files are written.</summary>
    public ExportSetting.ExportType versionType = type;

    public int manifestVersion = MANIFEST_VERSION, sectorVersion = SECTOR_VERSION, tileVersion = TILE_VERSION, nodeVersion = NODE_VERSION;

    public bool isManifestUpgrade => manifestVersion != MANIFEST_VERSION;
    public bool isSectorUpgrade => sectorVersion != SECTOR_VERSION;
    public bool isTileUpgrade => tileVersion != TILE_VERSION;
    public bool isNodeUpgrade => nodeVersion != NODE_VERSION;

    /// <summary>Whether the sectors must be written anew.</summary>
    public bool isTerrainUpgrade => isNodeUpgrade || isTileUpgrade || isSectorUpgrade;

    public static int GetManifestVersion(ExportSetting.ExportType type) => MANIFEST_VERSION;
    public static int GetSectorVersion(ExportSetting.ExportType type) => SECTOR_VERSION;
    public static int GetTileVersion(ExportSetting.ExportType type) => TILE_VERSION;
    public static int GetNodeVersion(ExportSetting.ExportType type) => NODE_VERSION;

    public void Load(BinaryReader reader, ExportSetting.ExportType type)
    {
        versionType = type;
        (manifestVersion, sectorVersion, tileVersion, nodeVersion) = (reader.ReadInt32(), reader.ReadInt32(), reader.ReadInt32(), reader.ReadInt32());
    }

    public void Save(BinaryWriter writer)
    {
        writer.Write(manifestVersion);
        writer.Write(sectorVersion);
        writer.Write(tileVersion);
        writer.Write(nodeVersion);
    }
}
