using System.Buffers.Binary;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>Tests saving and loading of maps in the map editor, and their export for the game and for the server.</summary>
public sealed class MapFilesTests : MapFixture
{
    /// <summary>Bits of a node's basic data that contain the number of decorations. The export sets them.</summary>
    const int DecorationCountBits = 7 << 4;

    /// <summary>The tag that <see cref="ChangeNode"/> adds to a node.</summary>
    const int ChangedTag = 7;

    /// <summary>Format versions of the nodes in <see cref="CreateMapWithOldFormat"/>, and in maps that are saved now.</summary>
    const int OldVersion = 4, NewestVersion = 6;

    /// <summary>
    /// Basic data of the first node of <see cref="CreateMapWithOldFormat"/> after its conversion. Bit 11 marks the ocean, and the lowest
    /// bits are the terrain, which is forest. Bit 5 is left over from the old format, and has no meaning.
    /// </summary>
    const int ConvertedOceanNode = 1 << 11 | 1 << 5 | (int)TerrainType.Forest;

    /// <summary>The only decoration in <see cref="CreateMapWithOldFormat"/>: its id, and its rotation in steps of 60 degrees.</summary>
    static readonly Int2 oldDecoration = new(7, 2);

    [Theory]
    [InlineData(70, 45, 20, 2, 1)]      // The last tiles and sectors extend beyond the map.
    [InlineData(100, 100, 100, 1, 1)]   // Tiles of this size share a pool.
    public void Game_reads_each_node_as_the_map_editor_exported_it(
        int width, int height, int tileSize, int tilesPerSectorX, int tilesPerSectorY)
    {
        // Fill the map with random nodes. The bits for the number of decorations stay 0, because the export sets them. The decorations have
        // the id 70000 in the map editor, and the highest possible id in the game.
        const int EditorId = 70000, GameId = ForegroundData.ID_MASK;
        var editorMap = Create("land", width, height, tileSize, tilesPerSectorX, tilesPerSectorY);
        editorMap.foregroundIDToRuntimeID[EditorId] = GameId;
        var random = new Random(5);
        var editorNodes = editorMap.mapDataEditor!;
        for (var i = 0; i < editorNodes.Count; i++)
        {
            var node = editorNodes.GetNode(i);
            node.basicDataPacked = (short)(random.Next(1 << 16) & ~DecorationCountBits);

            // Add up to five decorations. For the numbers from -3 to 0, the node gets none.
            for (var count = random.Next(-3, 6); count > 0; count--)
                node.AddForeground(EditorId, angle: random.Next(6), allowDuplicated: true);
            editorNodes.SetNode(i, node, markDirty: true);
        }

        // All nodes can be read, and nodes outside of the map are not valid.
        var map = Publish(editorMap);
        Assert.True(map.Init(innerRadius: 2.5f, editorMode: false, world: null), string.Join("\n", Errors));
        map.LoadAll(editor: false);
        var nodes = map.mapData!;
        Assert.Equal((width, height), (nodes.MapWidth, nodes.MapHeight));
        Assert.Equal(editorNodes.randomSeed, nodes.randomSeed);
        for (var i = 0; i < editorNodes.Count; i++) AssertSameNode(i, editorNodes.GetNode(i), nodes.GetNode(i));
        Assert.False(nodes.GetNode(-1, 0).isValid);
        Assert.False(nodes.GetNode(width, 0).isValid);
        Assert.False(nodes.GetNode(editorNodes.Count).isValid);

        // The map can be loaded again after it was released.
        map.Dispose();
        Assert.True(map.InitAndLoadAll(innerRadius: 2.5f, editor: false));
        Assert.True(map.mapData!.GetNode(0).isValid);
        Assert.Empty(Errors);

        static void AssertSameNode(int index, MapNodeEditor editorNode, MapNode node)
        {
            // Both nodes must have the same basic data, except for the number of decorations. They must also have the same decorations, but
            // the game keeps only the first ones.
            var decorations = editorNode.GetForegrounds() ?? [];
            var hasSameCount = node.foregroundCount == Math.Min(decorations.Count, ForegroundData.Capacity);
            var hasSameData = (node.basicData & ~DecorationCountBits) == editorNode.basicData;
            if (!hasSameCount || !hasSameData) Assert.Fail($"node {index} was {editorNode.basicData}, is {node.basicData}");
            for (var i = 0; i < node.foregroundCount; i++)
            {
                // The map editor has its own id for the decorations. In the game, all of them have the id GameId.
                node.GetForegroundIdAngle(i, out var id, out var angle);
                var (_, expectedAngle) = decorations[i];
                if (id != GameId || angle != expectedAngle) Assert.Fail($"node {index} has another decoration");
            }
        }
    }

    [Fact]
    public void Map_editor_loads_a_saved_map_and_reports_whether_saving_changed_a_file()
    {
        var map = Create("work", width: 60, height: 20, tile: 10, tilesPerSectorX: 2, tilesPerSectorY: 2);
        var nodes = map.mapDataEditor!;
        ChangeNode(nodes, 3, 4, prosperity: 9);
        Assert.True(nodes.Save());      // The result is true because a file has changed.

        // The change is still there when the map is opened again.
        var reloadedMap = new MapInfo { mapAssetPath = map.mapAssetPath };
        Assert.True(reloadedMap.InitAndLoadAll(innerRadius: Hexagon.Sqrt3h, editor: true));
        nodes = reloadedMap.mapDataEditor!;
        Assert.Equal(9, nodes.GetNode(3, 4).prosperity);
        Assert.Equal(ChangedTag, nodes.GetNode(3, 4).GetTags()![0].tagID);

        // Saving changes a file only if there are new changes.
        Assert.False(nodes.Save());
        ChangeNode(nodes, 50, 4, prosperity: 2);
        Assert.True(nodes.Save());
        Assert.Empty(Errors);
    }

    [Fact]
    public void Changed_nodes_are_kept_when_they_leave_the_view()
    {
        // The first change is in the file, and the second one only in memory.
        var nodes = Create("wide", width: 400, height: 10, tile: 10).mapDataEditor!;
        ChangeNode(nodes, 2, 2, prosperity: 5);
        nodes.Save();
        var position = nodes.GetNodePosition(2, 2);
        nodes.UpdateView(position, position, delatTime: 0f, forceClearTile: false);
        ChangeNode(nodes, 2, 2, prosperity: 6);

        // The node is released when the view moves away.
        nodes.UpdateView(nodes.GetNodePosition(380, 5), nodes.GetNodePosition(390, 5), delatTime: 0f, forceClearTile: true);
        Assert.False(nodes.GetNode(2, 2).isValid);

        // After saving, the node has the second change when it comes into view again.
        nodes.Save();
        nodes.UpdateView(position, position, delatTime: 0f, forceClearTile: false);
        Assert.Equal(6, nodes.GetNode(2, 2).prosperity);
    }

    [Fact]
    public void Map_with_an_old_format_is_saved_in_the_newest_format()
    {
        var path = CreateMapWithOldFormat();

        // The first round loads the old format, and the second one what the first has saved.
        for (var round = 0; round < 2; round++)
        {
            var map = new MapInfo { mapAssetPath = path };
            Assert.True(map.InitAndLoadAll(innerRadius: 1f, editor: true));
            var nodes = map.mapDataEditor!;

            // CreateMapWithOldFormat() has marked the first node as ocean and as mainland. The conversion keeps both marks.
            var firstNode = nodes.GetNode(0, 0);
            Assert.Equal(ConvertedOceanNode, firstNode.basicData);
            Assert.True(firstNode.isMainland);
            Assert.Equal(round == 0 ? OldVersion : NewestVersion, nodes.version.nodeVersion);
            Assert.Equal([oldDecoration], nodes.GetNode(1, 0).GetForegrounds());

            // The map can be exported in both formats. For the export, each decoration needs an id in the game.
            map.foregroundIDToRuntimeID[oldDecoration.X] = 1;
            Publish(map);

            // Only the first round changes a file.
            Assert.Equal(round == 0, nodes.Save());
        }
    }

    [Theory]
    [InlineData("map")]
    [InlineData("sector")]
    public void Saving_an_old_map_that_is_partly_loaded_keeps_the_other_sectors(string savedPart)
    {
        var path = CreateMapWithOldFormat();
        var map = new MapInfo { mapAssetPath = path };
        Assert.True(map.Init(innerRadius: 1f, editorMode: true, world: null));

        // Load and change only the second sector, which contains the columns from 10 on.
        var nodes = map.mapDataEditor!;
        nodes.LoadSector(1);
        nodes.GetSector(1)!.PrepareAllTiles();
        ChangeNode(nodes, 15, 0, prosperity: 3);
        if (savedPart == "map") nodes.Save();
        else nodes.SaveSector(1);

        // The map now has the newest format. It contains the change, and also the nodes of the first sector: the ocean at (0, 0), and the
        // decoration at (1, 0).
        map = new() { mapAssetPath = path };
        Assert.True(map.InitAndLoadAll(innerRadius: 1f, editor: true));
        nodes = map.mapDataEditor!;
        Assert.Equal(ConvertedOceanNode, nodes.GetNode(0, 0).basicData);
        Assert.Equal(3, nodes.GetNode(15, 0).prosperity);
        Assert.Equal(NewestVersion, nodes.version.nodeVersion);
        Assert.Equal([oldDecoration], nodes.GetNode(1, 0).GetForegrounds());
        Assert.Empty(Errors);
    }

    [Fact]
    public void Old_map_with_a_damaged_sector_is_not_overwritten()
    {
        var map = new MapInfo { mapAssetPath = CreateMapWithOldFormat() };
        Assert.True(map.Init(innerRadius: 1f, editorMode: true, world: null));

        // Saving needs all sectors, because it converts them to the newest format. Damage the second one: a file with a single byte is too
        // short.
        var files = map.mapDataEditor!.loader!;
        File.WriteAllBytes(files.GetSectorPath(1), [1]);
        var manifest = File.ReadAllBytes(files.manifestFileName);
        Assert.Contains("Sector_1", Assert.Throws<InvalidDataException>(() => map.mapDataEditor.Save()).Message);
        Assert.Equal(manifest, File.ReadAllBytes(files.manifestFileName));
    }

    /// <summary>
    /// Writes a map whose nodes have the format of <see cref="OldVersion"/>, and returns its path. The map has two sectors of one tile
    /// each. In the first sector, node 0 is ocean and node 1 has a decoration.
    /// </summary>
    string CreateMapWithOldFormat()
    {
        const int TileSize = 10, MapWidth = 2 * TileSize;
        var map = Create("old", MapWidth, height: TileSize, tile: TileSize);
        var files = map.mapDataEditor!;
        files.Save();

        // In the old format, the lowest bits are the kind of ground, where 1 is the ocean. The terrain begins at bit 4, and bit 15 marks
        // the mainland. This node has all three, because the tests check that each of them is converted.
        const int OceanNode = 1 | (int)TerrainType.Forest << 4 | 1 << 15;
        var nodes = new MemoryStream();
        var writer = new BinaryWriter(nodes);
        for (var i = 0; i < TileSize * TileSize; i++)
        {
            // Each node has its basic data, the data for the map editor, and the number of its components.
            writer.Write(unchecked((short)(i == 0 ? OceanNode : 0)));
            writer.Write(0);
            writer.Write((byte)(i == 1 ? 1 : 0));

            // A component of type 2 has decorations. Here it is one, in four bytes: the first is its id, and the last its angle.
            if (i == 1) writer.Write([2, 1, (byte)oldDecoration.X, 0, 0, (byte)oldDecoration.Y]);
        }
        var compressedNodes = Compress(nodes.ToArray());
        File.WriteAllBytes(files.loader!.GetSectorPath(0), [.. BitConverter.GetBytes(compressedNodes.Length), .. compressedNodes]);

        // A sector file has the length and the nodes of each tile. The only tile of the second sector is blank, so its length is 0.
        File.WriteAllBytes(files.loader.GetSectorPath(1), BitConverter.GetBytes(0));

        // The manifest has the versions of the manifest, the sectors, the tiles and the nodes, then the width and height of the map, of a
        // tile and of a sector, and at last the random seed and the number of components.
        int[] manifest = [15, 2, 0, OldVersion, MapWidth, TileSize, TileSize, TileSize, 1, 1, 77, 0];
        File.WriteAllBytes(files.loader.manifestFileName, Compress([.. manifest.SelectMany(BitConverter.GetBytes)]));
        return map.mapAssetPath!;
    }

    [Theory]
    [InlineData("Sector_1.bytes", "half")]
    [InlineData("Sector_1.bytes", "tile size -1")]
    [InlineData("Sector_1.bytes", "not compressed")]
    [InlineData("Sector_1.bytes", "too few nodes")]
    public void Damaged_sector_stays_empty_and_is_logged_only_once(string file, string damage)
    {
        // The map has three sectors of 30 x 30 nodes, and the second one is damaged.
        var editorMap = Create("hurt", width: 90, height: 30, tile: 30);
        var map = Publish(editorMap, (name, bytes) => name == file ? Damage(bytes, damage) : bytes);
        Assert.True(map.Init(innerRadius: 1f, editorMode: false, world: null));

        // Look at the whole map for 100 seconds. The game tries several times to read the damaged file. The map is centred on the origin,
        // so its corners are MapOrigin and -MapOrigin.
        var nodes = map.mapData!;
        for (var second = 0; second < 100; second++)
        {
            nodes.UpdateView(nodes.MapOrigin, -nodes.MapOrigin, delatTime: 0f, forceClearTile: false);
            GameLoop.Step(1f);
        }
        Assert.True(nodes.GetNode(5, 5).isValid);
        Assert.False(nodes.GetNode(35, 5).isValid);
        Assert.True(nodes.GetNode(65, 5).isValid);

        // Loading all sectors reads the damaged file once more, but does not log the same error again.
        map.LoadAll(editor: false);
        Assert.Contains("sector_1.bytes", Assert.Single(Errors), StringComparison.OrdinalIgnoreCase);
    }

    [Theory]
    [InlineData("tile width 0")]
    [InlineData("huge")]                // The map has the greatest possible width.
    [InlineData("half")]                // The second half of the file is missing.
    [InlineData("not compressed")]
    public void Map_with_a_damaged_manifest_is_not_loaded(string damage)
    {
        // The manifest is the file with the sizes of the map. Damage() returns its contents with an error in them.
        var editorMap = Create("hurt", width: 90, height: 30, tile: 30);
        var map = Publish(editorMap, (name, bytes) => name == "manifest.bytes" ? Damage(bytes, damage) : bytes);
        Assert.False(map.Init(innerRadius: 1f, editorMode: false, world: null));
        Assert.Null(map.mapData);
        Assert.Contains("manifest.bytes", Assert.Single(Errors));
    }

    [Fact]
    public void Unknown_component_in_the_manifest_is_logged_and_the_map_is_loaded()
    {
        // The known component, which has the villages, comes before the unknown one in the manifest.
        var editorMap = Create("later", width: 30, height: 30, tile: 30);
        editorMap.mapDataEditor!.AddComponent(new AreaCollection { size = new(3, 3) });
        var map = Publish(editorMap, static (name, bytes) => name == "manifest.bytes" ? Damage(bytes, "one more component") : bytes);
        Assert.True(map.Init(innerRadius: 1f, editorMode: false, world: null));
        Assert.Equal(new(3, 3), map.mapData!.areaCollection!.size);
        Assert.Contains("manifest.bytes", Assert.Single(Errors));
    }

    [Fact]
    public void Missing_manifest_is_an_error_but_a_missing_sector_is_not()
    {
        // Without a manifest, the map has a single node.
        var map = new MapInfo { mapAssetPath = "assets/maps/none.asset" };
        Assert.True(map.Init(innerRadius: 1f, editorMode: false, world: null));
        Assert.Equal(1, map.mapData!.Count);
        Assert.Equal("Load Manifest Error: assets/maps/none.tdata/manifest.bytes.", Assert.Single(Errors));

        // The sector of this node has no file. This logs no second error.
        map.mapData.LoadSector(0);
        Assert.False(map.mapData.GetNode(0).isValid);
        Assert.Single(Errors);
    }

    [Fact]
    public void Map_without_a_path_is_not_saved()
    {
        // This map exists only in memory, so Save() has no file to write, and returns false.
        var map = new MapInfo();
        map.Create(width: 10, height: 10, nodesPerTileX: 10, nodesPerTileY: 10, tilesPerSectorX: 1, tilesPerSectorY: 1);
        Assert.Equal(new(10, 10), map.nodePerMap);
        map.LoadAll(editor: true);
        ChangeNode(map.mapDataEditor!, 1, 1, prosperity: 1);
        Assert.False(map.mapDataEditor!.Save());
    }

    [Fact]
    public void Export_for_the_server_has_its_own_format_and_a_readable_text()
    {
        // The map has two nodes in a row, but its only tile has 2 x 2 nodes.
        var map = Create("served", width: 2, height: 1, tile: 2);
        map.biomeType = BiomeType.Desert;
        map.dataVersion = 7;
        var nodes = map.mapDataEditor!;
        var node = nodes.GetNode(0);
        node.terrainType = TerrainType.Forest | TerrainType.Hill;
        node.prosperity = 9;
        node.isObstructed = true;
        nodes.SetNode(0, node, markDirty: true);
        nodes.SetNode(1, new() { isOcean = true }, markDirty: true);

        var filePrefix = map.mapAssetPath + "_";
        nodes.setting.SwitchType(ExportSetting.ExportType.Server);
        nodes.ExportSectorServer(0, filePrefix, ".srv", asMapInstance: true);
        nodes.ExportServerDataFormat(0, filePrefix, ".srv");
        nodes.SaveManifest(nodes.loader);
        nodes.setting.RestoreType();

        // Each node is a number of 32 bits. The lowest bits are the prosperity. The obstruction is in bit 9, the kind of ground begins at
        // bit 10, and the terrain at bit 14.
        var serverNodes = File.ReadAllBytes(filePrefix + "0.srv");
        Assert.Equal(2 * 2 * sizeof(int), serverNodes.Length);
        Assert.Equal(
            node.prosperity | 1 << 9 | (int)BiomeType.Desert << 10 | (int)node.terrainType << 14,
            BinaryPrimitives.ReadInt32LittleEndian(serverNodes));
        Assert.Equal((int)BiomeType.Ocean << 10, BinaryPrimitives.ReadInt32LittleEndian(serverNodes.AsSpan(sizeof(int))));

        // The manifest begins with the version of the map's data.
        Assert.Equal(map.dataVersion, nodes.Unpack(File.ReadAllBytes(nodes.loader!.manifestFileName)).ReadInt32());

        // The log lists four values for each node: its flags, whether it is obstructed, its terrain, and its prosperity. The flags contain
        // the terrain, too. Several terrains are listed as a number. The second node is ocean, which is a flag, but no terrain.
        const int ForestAndHill = (int)(TerrainType.Forest | TerrainType.Hill), Ocean = 2048, Obstructed = 16384;
        Assert.StartsWith(
            $"({Obstructed + ForestAndHill}, True, {ForestAndHill}, 9) ({Ocean}, False, None, 0) {Environment.NewLine}",
            File.ReadAllText(filePrefix + "0_log.txt"));
    }

    [Fact]
    public void Map_asset_contains_the_list_of_its_decorations()
    {
        const string Asset =
            """{ "type": "MapInfo", "foregroundInfo": { "m_values": [{ "ID": 5, "assetPath": "assets/tree.prefab" }] } }""";

        // Write a bundle with the asset of a map, and load the asset from there.
        var writer = new BundleWriter("maps");
        writer.Add("assets/isle.asset", System.Text.Encoding.UTF8.GetBytes(Asset));
        writer.Write($"{Folder}/maps");
        var bundle = Bundle.Open($"{Folder}/maps")!;
        var map = bundle.Load<MapInfo>("assets/isle.asset")!;
        Assert.Equal("assets/tree.prefab", map.foregroundInfo.GetForegroundObject(5)?.assetPath);
        bundle.Unload();
    }

    [Fact]
    public void Missing_template_and_equal_heights_of_land_and_ocean_are_logged()
    {
        // The second decoration has no template. The game logs this, and leaves the decoration out.
        var editorMap = Create("shop", width: 30, height: 30, tile: 30);
        editorMap.foregroundInfo.AddForegroundObject(new() { ID = 5, assetPath = "assets/tree.prefab" });
        editorMap.foregroundInfo.AddForegroundObject(new() { ID = 7 });
        var map = Publish(editorMap);
        Assert.True(map.Init(innerRadius: 1f, editorMode: false, world: null));
        Assert.True(map.Init(innerRadius: 1f, editorMode: false, world: null));     // A second call has no effect.
        Assert.Equal([5], map.foregroundInfo.foregrounds.Keys);
        Assert.Equal("Missing Foreground. Map: shop.asset ID: 7 Path: .", Assert.Single(Errors));
        map.Dispose();

        // A map whose land is as high as its ocean cannot be used.
        map.landHeight = map.oceanHeight;
        Assert.False(map.Init(innerRadius: 1f, editorMode: false, world: null));
        Assert.Equal(2, Errors.Count);
    }

    /// <summary>Sets the prosperity of a node, and adds <see cref="ChangedTag"/> to the node.</summary>
    static void ChangeNode(SectorManagerEditor nodes, int x, int y, int prosperity)
    {
        var node = nodes.GetNode(x, y);
        node.prosperity = prosperity;
        node.AddTag(ChangedTag);
        nodes.SetNode(x, y, node, markDirty: true);
    }

    /// <summary>Returns the contents of a sector file or a manifest with an error in them.</summary>
    /// <param name="damage">The kind of error, which is one of the texts in this method. For example, "half" cuts the file off.</param>
    static byte[] Damage(byte[] bytes, string damage)
    {
        // A sector file begins with the size of its first tile, in four bytes.
        switch (damage)
        {
            case "half": return bytes[..(bytes.Length / 2)];
            case "not compressed": return [.. bytes[..4], .. new byte[bytes.Length - 4]];
            case "tile size -1": return [255, 255, 255, 255, .. bytes[4..]];       // Four bytes of 255 are the number -1.
            case "too few nodes":
                // The tile has 30 x 30 nodes, for which 100 bytes are too few.
                var tile = Compress(new byte[100]);
                return [.. BitConverter.GetBytes(tile.Length), .. tile];
        }

        // The other errors are inside of the compressed manifest. These are the positions of some of its values in bytes.
        const int MapWidth = 16, TileWidth = 24, ComponentCount = 44;
        byte[]? manifest = null;
        var length = MiscUtil.Decompress(bytes, inOffset: 0, bytes.Length, estimatedSize: 100, ref manifest, hasHeader: true);
        manifest = manifest![..length];
        switch (damage)
        {
            case "tile width 0": BinaryPrimitives.WriteInt32LittleEndian(manifest.AsSpan(TileWidth), 0); break;
            case "huge": BinaryPrimitives.WriteInt32LittleEndian(manifest.AsSpan(MapWidth), int.MaxValue); break;
            case "one more component":
                // Add the type of a component, in two bytes. The type 9 does not exist.
                manifest[ComponentCount]++;
                manifest = [.. manifest, 9, 0];
                break;
        }
        return Compress(manifest);
    }

    static byte[] Compress(byte[] content)
    {
        byte[]? compressed = null;
        var length = MiscUtil.Compress(content, 0, content.Length, ref compressed, hasHeader: true);
        return compressed![..length];
    }
}
