using System.Buffers.Binary;
using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

public sealed class MapFilesTests : MapFixture
{
    [Theory]
    [InlineData(70, 45, 20, 2, 1)]      // neither tiles nor sectors end with the map
    [InlineData(100, 100, 100, 1, 1)]   // tiles of this size share a pool
    public void The_game_reads_each_node_as_the_tools_wrote_it(int width, int height, int tile, int tilesPerSectorX, int tilesPerSectorY)
    {
        var made = Create("land", width, height, tile, tilesPerSectorX, tilesPerSectorY);
        made.foregroundIDToRuntimeID[70000] = 8191;
        var random = new Random(5);
        var store = made.mapDataEditor!;
        for (var i = 0; i < store.Count; i++)
        {
            var node = store.GetNode(i);
            node.basicDataPacked = (short)(random.Next(1 << 16) & ~(7 << 4));
            for (var count = random.Next(-3, 6); count > 0; count--) node.AddForeground(70000, random.Next(6), allowDuplicated: true);
            store.SetNode(i, node, markDirty: true);
        }
        var map = Publish(made);
        Assert.True(map.Init(2.5f, editorMode: false, null), string.Join("\n", Errors));
        map.LoadAll(editor: false);
        var data = map.mapData!;
        Assert.Equal((width, height, store.randomSeed), (data.MapWidth, data.MapHeight, data.randomSeed));
        for (var i = 0; i < store.Count; i++)
        {
            MapNodeEditor written = store.GetNode(i);
            MapNode read = data.GetNode(i);
            var decorations = written.GetForegrounds() ?? [];
            if (read.foregroundCount != Math.Min(decorations.Count, 4) || (read.basicData & ~(7 << 4)) != written.basicData) Assert.Fail($"node {i} was {written.basicData}, is {read.basicData}");
            for (var d = 0; d < read.foregroundCount; d++)
            {
                read.GetForegroundIdAngle(d, out var id, out var angle);
                if (id != 8191 || angle != decorations[d].Y) Assert.Fail($"node {i} has another decoration");
            }
        }
        Assert.False(data.GetNode(-1, 0).isValid || data.GetNode(width, 0).isValid || data.GetNode(store.Count).isValid);
        // later somebody needs it again
        map.Dispose();
        Assert.True(map.InitAndLoadAll(2.5f, editor: false) && map.mapData!.GetNode(0).isValid);
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_tools_find_their_map_again_and_write_only_what_has_changed()
    {
        var map = Create("work", 60, 20, 10, 2, 2);
        var store = map.mapDataEditor!;
        Change(store, 3, 4, prosperity: 9);
        Assert.True(store.Save());

        var again = new MapInfo { mapAssetPath = map.mapAssetPath };
        Assert.True(again.InitAndLoadAll(Hexagon.Sqrt3h, editor: true));
        store = again.mapDataEditor!;
        Assert.Equal((9, 7), (store.GetNode(3, 4).prosperity, store.GetNode(3, 4).GetTags()![0].tagID));
        Assert.False(store.Save());
        Change(store, 50, 4, prosperity: 2);
        Assert.True(store.Save());
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_was_changed_stays_when_the_view_leaves_it()
    {
        var store = Create("wide", 400, 10, 10).mapDataEditor!;
        Change(store, 2, 2, prosperity: 5);
        store.Save();
        var place = store.GetNodePosition(2, 2);
        store.UpdateView(place, place, 0f, forceClearTile: false);
        Change(store, 2, 2, prosperity: 6);
        store.UpdateView(store.GetNodePosition(380, 5), store.GetNodePosition(390, 5), 0f, forceClearTile: true);
        Assert.False(store.GetNode(2, 2).isValid);
        store.Save();
        store.UpdateView(place, place, 0f, forceClearTile: false);
        Assert.Equal(6, store.GetNode(2, 2).prosperity);
    }

    [Fact]
    public void A_map_of_an_older_version_is_written_anew()
    {
        var path = CreateOld();
        for (var round = 0; round < 2; round++)
        {
            var read = new MapInfo { mapAssetPath = path };
            Assert.True(read.InitAndLoadAll(1f, editor: true));
            var store = read.mapDataEditor!;
            var ocean = store.GetNode(0, 0);
            Assert.Equal((0x0822, true, 4 + 2 * round), (ocean.basicData, ocean.isMainland, store.version.nodeVersion));
            Assert.Equal([new(7, 2)], store.GetNode(1, 0).GetForegrounds());
            read.foregroundIDToRuntimeID[7] = 1;
            Publish(read);
            Assert.Equal(round == 0, store.Save());
        }
    }

    [Theory]
    [InlineData("map")]
    [InlineData("sector")]
    public void Nothing_of_an_older_map_is_lost_where_only_a_part_was_loaded(string saved)
    {
        var path = CreateOld();
        var map = new MapInfo { mapAssetPath = path };
        Assert.True(map.Init(1f, editorMode: true, null));
        var store = map.mapDataEditor!;
        store.LoadSector(1);
        store.GetSector(1)!.PrepareAllTiles();
        Change(store, 15, 0, prosperity: 3);
        if (saved == "map") store.Save();
        else store.SaveSector(1);

        map = new() { mapAssetPath = path };
        Assert.True(map.InitAndLoadAll(1f, editor: true));
        store = map.mapDataEditor!;
        Assert.Equal((0x0822, 3, 6), (store.GetNode(0, 0).basicData, store.GetNode(15, 0).prosperity, store.version.nodeVersion));
        Assert.Equal([new(7, 2)], store.GetNode(1, 0).GetForegrounds());
        Assert.Empty(Errors);
    }

    [Fact]
    public void An_older_map_with_a_damaged_sector_stays_as_it_is()
    {
        var path = CreateOld();
        var map = new MapInfo { mapAssetPath = path };
        Assert.True(map.Init(1f, editorMode: true, null));
        var files = map.mapDataEditor!.loader!;
        File.WriteAllBytes(files.GetSectorPath(1), [1]);
        var before = File.ReadAllBytes(files.manifestFileName);
        Assert.Contains("Sector_1", Assert.Throws<InvalidDataException>(() => map.mapDataEditor.Save()).Message);
        Assert.Equal(before, File.ReadAllBytes(files.manifestFileName));
    }

    /// <summary>Two sectors of one tile each; in the first, one node with an ocean and one with a decoration, as they were laid out before.</summary>
    string CreateOld()
    {
        var map = Create("old", 20, 10, 10);
        var store = map.mapDataEditor!;
        store.Save();
        MemoryStream nodes = new();
        BinaryWriter writer = new(nodes);
        for (var i = 0; i < 100; i++)
        {
            writer.Write((short)(i == 0 ? 0x8021 : 0));
            writer.Write(0);
            writer.Write((byte)(i == 1 ? 1 : 0));
            if (i == 1) writer.Write([2, 1, 7, 0, 0, 2]);
        }
        var packed = Pack(nodes.ToArray());
        File.WriteAllBytes(store.loader!.GetSectorPath(0), [.. BitConverter.GetBytes(packed.Length), .. packed]);
        File.WriteAllBytes(store.loader.GetSectorPath(1), new byte[4]);
        File.WriteAllBytes(store.loader.manifestFileName, Pack([.. new[] { 15, 2, 0, 4, 20, 10, 10, 10, 1, 1, 77, 0 }.SelectMany(BitConverter.GetBytes)]));
        return map.mapAssetPath!;
    }

    [Theory]
    [InlineData("Sector_1.bytes", "half")]
    [InlineData("Sector_1.bytes", "tile size -1")]
    [InlineData("Sector_1.bytes", "not packed")]
    [InlineData("Sector_1.bytes", "too few nodes")]
    public void A_damaged_sector_costs_its_own_ground_and_is_reported_once(string file, string damage)
    {
        var map = Publish(Create("hurt", 90, 30, 30), (name, bytes) => name == file ? Damaged(bytes, damage) : bytes);
        Assert.True(map.Init(1f, false, null));
        var data = map.mapData!;
        for (var i = 0; i < 100; i++)
        {
            data.UpdateView(data.MapOrigin, -data.MapOrigin, 0f, forceClearTile: false);
            GameLoop.Step(1f);
        }
        Assert.True(data.GetNode(5, 5).isValid);
        Assert.False(data.GetNode(35, 5).isValid);
        Assert.True(data.GetNode(65, 5).isValid);
        map.LoadAll(editor: false);
        Assert.Contains("sector_1.bytes", Assert.Single(Errors), StringComparison.OrdinalIgnoreCase);
    }

    [Theory]
    [InlineData("tile width 0")]
    [InlineData("huge")]
    [InlineData("half")]
    [InlineData("not packed")]
    public void A_damaged_manifest_keeps_the_map_away(string damage)
    {
        var map = Publish(Create("hurt", 90, 30, 30), (name, bytes) => name == "manifest.bytes" ? Damaged(bytes, damage) : bytes);
        Assert.False(map.Init(1f, false, null));
        Assert.Null(map.mapData);
        Assert.Contains("manifest.bytes", Assert.Single(Errors));
    }

    [Fact]
    public void An_unknown_component_ends_the_list_and_the_map_is_there()
    {
        var made = Create("later", 30, 30, 30);
        made.mapDataEditor!.AddComponent(new AreaCollection { size = new(3, 3) });
        var map = Publish(made, static (name, bytes) => name == "manifest.bytes" ? Damaged(bytes, "one more component") : bytes);
        Assert.True(map.Init(1f, false, null));
        Assert.Equal(new(3, 3), map.mapData!.areaCollection!.size);
        Assert.Contains("manifest.bytes", Assert.Single(Errors));
    }

    [Fact]
    public void A_map_without_files_is_one_node_and_a_missing_sector_is_no_mistake()
    {
        var map = new MapInfo { mapAssetPath = "assets/maps/none.asset" };
        Assert.True(map.Init(1f, false, null));
        Assert.Equal(1, map.mapData!.Count);
        Assert.Equal("Load Manifest Error: assets/maps/none.tdata/manifest.bytes.", Assert.Single(Errors));
        map.mapData.LoadSector(0);
        Assert.False(map.mapData.GetNode(0).isValid);
        Assert.Single(Errors);
    }

    [Fact]
    public void A_map_without_a_path_writes_nothing()
    {
        var map = new MapInfo();
        map.Create(10, 10, 10, 10, 1, 1);
        Assert.Equal(new(10, 10), map.nodePerMap);
        map.LoadAll(editor: true);
        Change(map.mapDataEditor!, 1, 1, prosperity: 1);
        Assert.False(map.mapDataEditor!.Save());
    }

    [Fact]
    public void The_server_gets_its_own_form_with_a_text_to_look_at()
    {
        var map = Create("served", 2, 1, 2);
        (map.biomeType, map.dataVersion) = (BiomeType.Desert, 7);
        var store = map.mapDataEditor!;
        var node = store.GetNode(0);
        (node.terrainType, node.prosperity, node.isObstructed) = (TerrainType.Forest | TerrainType.Hill, 9, true);
        store.SetNode(0, node, true);
        store.SetNode(1, new() { isOcean = true }, true);
        var pre = map.mapAssetPath + "_";
        store.setting.SwitchType(ExportSetting.ExportType.Server);
        store.ExportSectorServer(0, pre, ".srv", asMapInstance: true);
        store.ExportServerDataFormat(0, pre, ".srv");
        store.SaveManifest(store.loader);
        store.setting.RestoreType();
        var records = File.ReadAllBytes(pre + "0.srv");
        Assert.Equal(16, records.Length);
        Assert.Equal(9 | 1 << 9 | 5 << 10 | 6 << 14, BinaryPrimitives.ReadInt32LittleEndian(records));
        Assert.Equal(1 << 10, BinaryPrimitives.ReadInt32LittleEndian(records.AsSpan(4)));
        Assert.Equal(map.dataVersion, store.Unpack(File.ReadAllBytes(store.loader!.manifestFileName)).ReadInt32());
        Assert.StartsWith($"(16390, True, 6, 9) (2048, False, None, 0) {Environment.NewLine}", File.ReadAllText(pre + "0_log.txt"));
    }

    [Fact]
    public void A_map_brings_the_catalogue_of_its_decorations()
    {
        BundleWriter writer = new("maps");
        writer.Add("assets/isle.asset", """{ "type": "MapInfo", "foregroundInfo": { "m_values": [{ "ID": 5, "assetPath": "assets/tree.prefab" }] } }"""u8.ToArray());
        writer.Write($"{Folder}/maps");
        var bundle = Bundle.Open($"{Folder}/maps")!;
        Assert.Equal("assets/tree.prefab", bundle.Load<MapInfo>("assets/isle.asset")!.foregroundInfo.GetForegroundObject(5)?.assetPath);
        bundle.Unload();
    }

    [Fact]
    public void A_map_says_what_is_wrong_with_it()
    {
        var made = Create("shop", 30, 30, 30);
        made.foregroundInfo.AddForegroundObject(new() { ID = 5, assetPath = "assets/tree.prefab" });
        made.foregroundInfo.AddForegroundObject(new() { ID = 7 });
        var map = Publish(made);
        Assert.True(map.Init(1f, false, null) && map.Init(1f, false, null));
        Assert.Equal([5], map.foregroundInfo.foregrounds.Keys);
        Assert.Equal("Missing Foreground. Map: shop.asset ID: 7 Path: .", Assert.Single(Errors));
        map.Dispose();

        map.landHeight = map.oceanHeight;
        Assert.False(map.Init(1f, false, null));
        Assert.Equal(2, Errors.Count);
    }

    static void Change(SectorManagerEditor store, int x, int y, int prosperity)
    {
        var node = store.GetNode(x, y);
        node.prosperity = prosperity;
        node.AddTag(7);
        store.SetNode(x, y, node, markDirty: true);
    }

    static byte[] Damaged(byte[] bytes, string damage)
    {
        switch (damage)
        {
            case "half": return bytes[..(bytes.Length / 2)];
            case "not packed": return [.. bytes[..4], .. new byte[bytes.Length - 4]];
            case "tile size -1": return [255, 255, 255, 255, .. bytes[4..]];
            case "too few nodes":
                var tile = Pack(new byte[100]);
                return [.. BitConverter.GetBytes(tile.Length), .. tile];
        }
        byte[]? manifest = null;
        var length = MiscUtil.Decompress(bytes, 0, bytes.Length, 100, ref manifest, hasHeader: true);
        manifest = manifest![..length];
        switch (damage)
        {
            case "tile width 0": BinaryPrimitives.WriteInt32LittleEndian(manifest.AsSpan(24), 0); break;
            case "huge": BinaryPrimitives.WriteInt32LittleEndian(manifest.AsSpan(16), int.MaxValue); break;
            case "one more component":
                manifest[44]++;
                manifest = [.. manifest, 9, 0];
                break;
        }
        return Pack(manifest);
    }

    static byte[] Pack(byte[] content)
    {
        byte[]? packed = null;
        var length = MiscUtil.Compress(content, 0, content.Length, ref packed, hasHeader: true);
        return packed![..length];
    }
}
