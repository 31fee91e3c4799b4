namespace Trelm.Map;

// The node's records: the tools' own in all its versions, and what is written for the game and for the server.
public partial struct MapNodeEditor
{
    /// <summary>Reads into a node that has been reset.</summary>
    public void Load(BinaryReader br, int version, SectorManager? manager)
    {
        if (version >= 3) basicDataPacked = br.ReadInt16();
        else
        {
            var node = new MapNode();
            node.Load(br, version, manager);
            basicDataPacked = node.basicDataPacked;
        }
        dataPacked = br.ReadInt32();
        if (version < 5) TakeOldBits(basicDataPacked);
        if (version == 0) return;
        var count = version == 1 ? br.ReadInt32() : br.ReadByte();
        if (count > 0) (m_components = new(count)).Load(br, version, count, MapNodeComponent.LoadAndCreateComponent);
    }

    /// <summary>Writes the node in the form that the store is set to.</summary>
    public readonly void Save(BinaryWriter bw, int version, SectorManager manager)
    {
        switch (manager.setting.currentType)
        {
            case ExportSetting.ExportType.Editor:
                bw.Write(basicDataPacked);
                bw.Write(dataPacked);
                bw.WriteCount8(m_components?.validCount ?? 0, "components on a node");
                m_components?.Save(bw, version);
                break;
            case ExportSetting.ExportType.Runtime:
                ForGame(manager.mapInfo!).Save(bw, version, manager);
                break;
            case ExportSetting.ExportType.Server:
                bw.Write(ForServer(manager.mapInfo!).dataPacked);
                break;
        }
    }

    /// <summary>The word was laid out otherwise once; all its bits move at the same time.</summary>
    void TakeOldBits(int old)
    {
        terrainType = (TerrainType)(old >> 4 & 15);
        isOcean = (old & 7) == 1;
        isNearOcean = (old >> 12 & 1) != 0;
        isObstructed = (old >> 13 & 1) != 0;
        isCoastline = (old >> 14 & 1) != 0;
        isMainland = (old >> 15 & 1) != 0;
    }

    /// <summary>The game keeps the first decorations, and knows them by other ids.</summary>
    readonly MapNode ForGame(MapInfo map)
    {
        var node = new MapNode { basicDataPacked = basicDataPacked };
        if (GetForegrounds() is not { Count: > 0 } decorations) return node;
        node.foregroundCount = Math.Min(decorations.Count, ForegroundData.Capacity);
        for (var i = 0; i < node.foregroundCount; i++)
        {
            var (id, angle) = decorations[i];
            if (!map.foregroundIDToRuntimeID.TryGetValue(id, out var known)) throw new KeyNotFoundException($"The map's catalogue lacks the decoration {id}, which stands on a node.");
            node.SetForegroundIdAngle(i, known, angle);
        }
        return node;
    }

    readonly MapNodeServer ForServer(MapInfo map) => new()
    {
        prosperity = prosperity,
        isObstructed = isObstructed,
        terrainType = terrainType,
        biomeType = isOcean ? BiomeType.Ocean : map.biomeType,
    };
}
