namespace Trelm.Map;

// Loading and saving of a node. The map editor's own format can be read in all its versions. The formats for the game and the server are
// only written.
public partial struct MapNodeEditor
{
    /// <summary>Loads the node. <see cref="Reset"/> has to be called before if the node was in use.</summary>
    public void Load(BinaryReader br, int version, SectorManager? manager)
    {
        // Before version 3, the file contains a whole MapNode here, of which only the basic data is needed.
        if (version >= 3)
        {
            basicDataPacked = br.ReadInt16();
        }
        else
        {
            var node = new MapNode();
            node.Load(br, version, manager);
            basicDataPacked = node.basicDataPacked;
        }
        dataPacked = br.ReadInt32();
        if (version < 5) ConvertOldTerrain(basicDataPacked);
        // Version 0 had no components.
        if (version == 0) return;

        // In version 1, their number took four bytes.
        var componentCount = version == 1 ? br.ReadInt32() : br.ReadByte();
        if (componentCount <= 0) return;
        m_components = new(componentCount);
        m_components.Load(br, version, componentCount, MapNodeComponent.LoadAndCreateComponent);
    }

    /// <summary>Writes the node in the sector manager's current export format.</summary>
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
                ToGameNode(manager.mapInfo!).Save(bw, version, manager);
                break;
            case ExportSetting.ExportType.Server:
                bw.Write(ToServerNode(manager.mapInfo!).dataPacked);
                break;
        }
    }

    /// <summary>
    /// Reads the terrain from the bits of an older format. The old bits are passed as a copy, because each assignment changes
    /// <see cref="basicDataPacked"/>.
    /// </summary>
    void ConvertOldTerrain(int oldBits)
    {
        terrainType = (TerrainType)(oldBits >> 4 & 15);
        // The lowest three bits were the kind of ground, where 1 stood for the ocean.
        isOcean = (oldBits & 7) == 1;
        isNearOcean = (oldBits >> 12 & 1) != 0;
        isObstructed = (oldBits >> 13 & 1) != 0;
        isCoastline = (oldBits >> 14 & 1) != 0;
        isMainland = (oldBits >> 15 & 1) != 0;
    }

    /// <summary>
    /// Converts the node for the running game, which has other ids for decorations. Of these, only the first four
    /// (<see cref="ForegroundData.Capacity"/>) are kept.
    /// </summary>
    readonly MapNode ToGameNode(MapInfo map)
    {
        var node = new MapNode { basicDataPacked = basicDataPacked };
        if (GetForegrounds() is not { Count: > 0 } decorations) return node;
        node.foregroundCount = Math.Min(decorations.Count, ForegroundData.Capacity);
        for (var i = 0; i < node.foregroundCount; i++)
        {
            var (id, angle) = decorations[i];
            if (!map.foregroundIDToRuntimeID.TryGetValue(id, out var gameId))
                throw new KeyNotFoundException($"A node has the decoration {id}, which is missing in the map's list of decorations.");
            node.SetForegroundIdAngle(i, gameId, angle);
        }
        return node;
    }

    /// <summary>Converts the node for the server.</summary>
    readonly MapNodeServer ToServerNode(MapInfo map) => new()
    {
        prosperity = prosperity,
        isObstructed = isObstructed,
        terrainType = terrainType,
        biomeType = isOcean ? BiomeType.Ocean : map.biomeType,
    };
}
