using Trelm.Content;
using Trelm.Map;

namespace Trelm.Benchmarks.Map;

/// <summary>
/// Makes a test map: an island of 600 x 400 nodes in tiles of 100 x 100, one third forest, with ocean around it. The map tools write its
/// files, and the game's own loader reads them.
/// </summary>
static class MadeUpMap
{
    const int Width = 600, Height = 400;

    /// <summary>Number of different decorations on the map, such as trees.</summary>
    const int DecorationCount = 40;

    /// <summary>Distance from the centre of a node to each of its sides.</summary>
    const float InnerRadius = 2.5f;

    /// <summary>Width of the ocean around the island, in nodes.</summary>
    const int OceanWidth = 20;

    /// <summary>Makes the nodes of the map, writes them to files, and loads these files as the game does.</summary>
    public static MapInfo Open(World2D world)
    {
        MainThread.Claim();
        Log.Output = null;
        var folder = Directory.CreateTempSubdirectory("trelm-").FullName;
        (App.DataPath, App.PersistentDataPath) = ($"{folder}/app", $"{folder}/player");
        var made = new MapInfo { mapAssetPath = $"{folder}/island.asset" };
        made.Create(Width, Height, MapInfo.DefaultNodesPerTileX, MapInfo.DefaultNodesPerTileY, tilesPerSectorX: 1, tilesPerSectorY: 1);
        made.LoadAll(editor: true);
        // Decorations have one id in the map editor and another one in the game. Use the same numbers for both.
        for (var id = 0; id < DecorationCount; id++) made.foregroundIDToRuntimeID[id] = id;
        var random = new Random(1);
        for (var y = 0; y < Height; y++)
            for (var x = 0; x < Width; x++)
            {
                var node = new MapNodeEditor { isOcean = Math.Min(Math.Min(x, Width - x), Math.Min(y, Height - y)) < OceanWidth };
                // Forests are patches of 7 x 5 nodes, and cover one third of the land.
                if (!node.isOcean && (x / 7 + y / 5) % 3 == 0)
                {
                    node.terrainType = TerrainType.Forest;
                    node.AddForeground(random.Next(DecorationCount), random.Next(6), allowDuplicated: false);
                }
                made.mapDataEditor!.SetNode(x, y, node, markDirty: true);
            }
        var files = new SectorLoader();
        files.Load(made.mapAssetPath, MapInfo.GetFolderPath(made.mapAssetPath));
        made.mapDataEditor!.ExportRuntime(files);
        foreach (var file in Directory.GetFiles(files.sectorFilePath).Append(files.manifestFileName))
            ResourcesMgr.Instance.AddAsset(file.ToLowerInvariant(), new TextAsset(File.ReadAllBytes(file)));
        Directory.Delete(folder, recursive: true);

        var map = new MapInfo { mapAssetPath = made.mapAssetPath, cacheBufferSize = made.cacheBufferSize };
        map.Init(InnerRadius, editorMode: false, world);
        return map;
    }
}
