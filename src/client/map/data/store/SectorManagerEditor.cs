using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// Stores the nodes of a map in the map editor. Unlike in the game, changed nodes are kept, and the map can be exported for the game and
/// for the server.
/// </summary>
public sealed class SectorManagerEditor : SectorManagerT<MapNodeEditor>
{
    public SectorManagerEditor(MapInfo? info) : base(info) => loader = new SectorLoaderFile();

    public override bool isEditable => true;

    /// <summary>Writes all files that the running game reads, and sets the size of the buffer that the game needs to unpack them.</summary>
    public void ExportRuntime(SectorLoader rtLoader)
    {
        setting.SwitchType(ExportSetting.ExportType.Runtime);
        try
        {
            rtLoader.CreateFolders();
            for (var i = 0; i < config.sectorsPerMap; i++)
            {
                // The tiles are saved in the format of the map editor. Unpack them, so that they can be written in that of the game.
                GetSector(i)!.Reload(forcePrepareAllTiles: true);
                ExportSectorRuntime(i, rtLoader);
            }
            SaveManifest(rtLoader);
        }
        finally { setting.RestoreType(); }
        mapInfo?.cacheBufferSize = CacheBufferSize;
    }

    /// <summary>
    /// Writes the file of a sector for the running game. The export format has to be set to <see cref="ExportSetting.ExportType.Runtime"/>
    /// before.
    /// </summary>
    public void ExportSectorRuntime(int sectorIdx, SectorLoader rtLoader)
    {
        if (GetSector(sectorIdx)?.Serialize() is { Length: > 0 } data) rtLoader.SaveSector(sectorIdx, data, data.Length, checkMd5: false);
    }

    /// <summary>
    /// Writes the file of a sector for the server. The export format has to be set to <see cref="ExportSetting.ExportType.Server"/> before.
    /// </summary>
    /// <param name="sectorPre">Path of the file up to the sector's index, which is added to it.</param>
    /// <param name="asMapInstance">True for a single city, false for the whole world. So far the file is the same for both.</param>
    public void ExportSectorServer(int sectorIdx, string sectorPre, string ext, bool asMapInstance)
    {
        setting.asMapInstance = asMapInstance;
        if (GetSector(sectorIdx)?.Serialize() is not { Length: > 0 } data) return;
        AtomicFile.Replace(sectorPre + sectorIdx + ext, file => file.Write(data));
    }

    /// <summary>
    /// Writes the nodes of a sector to a readable text file, with one line for each row. People can check the server's data with this file.
    /// </summary>
    /// <param name="sectorPre">Path of the file up to the sector's index, which is added to it.</param>
    /// <param name="ext">Not used. The name always ends in "_log.txt".</param>
    public void ExportServerDataFormat(int sectorIdx, string sectorPre, string ext)
    {
        if (GetSector(sectorIdx) is not { } sector) return;
        AtomicFile.Replace($"{sectorPre}{sectorIdx}_log.txt", file =>
        {
            using var text = new StreamWriter(file);
            for (var y = 0; y < config.nodesPerSectorY; y++)
            {
                for (var x = 0; x < config.nodesPerSectorX; x++)
                {
                    var node = sector.GetNode(x, y);
                    text.Write($"({node.basicData}, {node.isObstructed}, {node.terrainType}, {node.prosperity}) ");
                }
                text.WriteLine();
            }
        });
    }

    public override void Dispose()
    {
        base.Dispose();
        m_nodesPool?.Dispose();
        m_nodesPool = null;
    }

    protected override void CreateCacheResource(int cachedNodesCount)
    {
        m_nodesPool = new(arraySize: cachedNodesCount, capacity: 4);
        m_cacheBuffer = new byte[MathUtils.CeilOf(cachedNodesCount * MapNodeEditor.SerializeSizeBytes, BufferStep)];
    }
}
