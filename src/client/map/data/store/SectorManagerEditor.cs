using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>The store of the map tools. It keeps what is changed, and writes it for the game and for the server.</summary>
public sealed class SectorManagerEditor : SectorManagerT<MapNodeEditor>
{
    public SectorManagerEditor(MapInfo? info) : base(info) => loader = new SectorLoaderFile();

    public override bool isEditable => true;

    /// <summary>Writes everything that the running game reads, and tells the map how large its tiles are.</summary>
    public void ExportRuntime(SectorLoader rtLoader)
    {
        setting.SwitchType(ExportSetting.ExportType.Runtime);
        try
        {
            rtLoader.CreateFolders();
            for (var i = 0; i < config.sectorsPerMap; i++)
            {
                GetSector(i)!.Reload(forcePrepareAllTiles: true);
                ExportSectorRuntime(i, rtLoader);
            }
            SaveManifest(rtLoader);
        }
        finally { setting.RestoreType(); }
        mapInfo?.cacheBufferSize = CacheBufferSize;
    }

    /// <summary>Writes a sector for the running game, while the store is set to that form.</summary>
    public void ExportSectorRuntime(int sectorIdx, SectorLoader rtLoader)
    {
        if (GetSector(sectorIdx)?.Serialize() is { Length: > 0 } data) rtLoader.SaveSector(sectorIdx, data, data.Length, checkMd5: false);
    }

    /// <summary>Writes a sector for the server, while the store is set to that form.</summary>
    /// <param name="sectorPre">What the file's name begins with.</param>
    public void ExportSectorServer(int sectorIdx, string sectorPre, string ext, bool asMapInstance)
    {
        setting.asMapInstance = asMapInstance;
        if (GetSector(sectorIdx)?.Serialize() is { Length: > 0 } data) WholeFile.Replace(sectorPre + sectorIdx + ext, file => file.Write(data));
    }

    /// <summary>Writes the same as a text to look at, one line for each row of nodes.</summary>
    public void ExportServerDataFormat(int sectorIdx, string sectorPre, string ext)
    {
        if (GetSector(sectorIdx) is not { } sector) return;
        WholeFile.Replace($"{sectorPre}{sectorIdx}_log.txt", file =>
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
        m_nodesPool = new(cachedNodesCount, 4);
        m_cacheBuffer = new byte[MathUtils.CeilOf(cachedNodesCount * MapNodeEditor.SerializeSizeBytes, 4096)];
    }
}
