using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

public class AreaCollectionTests
{
    static byte[] Bytes(Action<BinaryWriter> write)
    {
        using var memory = new MemoryStream();
        using var writer = new BinaryWriter(memory);
        write(writer);
        return memory.ToArray();
    }

    static AreaCollection Load(byte[] record, int version)
    {
        var land = new AreaCollection();
        using var reader = new BinaryReader(new MemoryStream(record));
        land.Load(reader, version);
        Assert.Equal(record.Length, reader.BaseStream.Position);
        return land;
    }

    /// <summary>Two villages on 3 x 2 nodes and the road from the second to the first, as the manifests of that version had them.</summary>
    static byte[] Old(int version, int neighbour = 1, int roads = 1) => Bytes(block =>
    {
        var payload = Bytes(bw =>
        {
            foreach (var number in new[] { 0, 2, 3, 2, 2 }) bw.Write(number);
            foreach (var (x, other) in new[] { ((short)0, neighbour), ((short)2, 0) })
            {
                bw.Write(x);
                bw.Write((short)1);
                bw.Write((ushort)3);
                bw.Write((ushort)3);
                bw.Write((byte)1);
                bw.Write((ushort)other);
            }
            foreach (var id in new ushort[] { 1, 1, 2, 1, 2, 2 }) bw.Write(id);
            bw.Write(roads);
            for (var road = 0; road < roads; road++)
            {
                bw.Write((ushort)1);
                bw.Write((ushort)0);
                bw.Write(5);
                bw.Write((ushort)(version >= 7 ? 1 : 2));
                if (version <= 0) bw.Write(new byte[8]);
                else
                {
                    if (version >= 7) bw.Write((ushort)2);
                    bw.Write((byte)0x81);
                    bw.Write((byte)0x81);
                    if (version is >= 7 and <= 10) bw.Write(0x0109);
                    else if (version >= 11) bw.Write((byte)9);
                }
            }
            if (version >= 6) bw.Write((byte)0);
            if (version >= 9) bw.Write((ushort)0);
            if (version >= 10) bw.Write((ushort)0);
            if (version >= 12) bw.Write((ushort)0);
        });
        byte[]? packed = null;
        var length = MiscUtil.Compress(payload, 0, payload.Length, ref packed, hasHeader: true);
        if (version <= 4) block.Write(1);
        if (version >= 13) block.Write(payload.Length);
        block.Write(length);
        block.Write(packed!, 0, length);
    });

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(3, 1, 0)]
    [InlineData(5, 1, 0)]
    [InlineData(8, 1, 9)]
    [InlineData(11, 1, 9)]
    [InlineData(13, 1, 9)]
    public void Villages_of_every_age_are_read(int version, int sections, int flags)
    {
        var land = Load(Old(version), version);
        Assert.Equal((0, 1, 1, -1), (land.GetAreaID(0, 2), land.GetAreaID(2, 2), land.GetAreaID(1, 3), land.GetAreaID(3, 2)));
        var road = land.GetAreaPath(0, 1)!;
        Assert.Equal((sections, flags), (road.GetSectionCount(), road.dataPacked));
        Assert.Equal(sections == 0 ? [5] : [5, 4, 3], road.GetNodePath(land));
        Assert.Equal([0, 0], land.areas.Select(area => (int)area.neighboursForPathOffset));
        Assert.Equal((version >= 6, null, null), (land.areaPoints is not null, land.fogBoxes, land.areaTags));
    }

    [Fact]
    public void What_is_saved_comes_back()
    {
        // wider than one cell of villages
        var land = MadeUpLand.Make(new(1), 150, 30, 12);
        land.areaPoints = [new() { id = 3, centerX = 4, centerY = -5, areaType = 6 }];
        land.fogBoxes = [new() { id = 1, x = 2, y = 3, data = -4 }];
        land.areaTags = [new(12) { [3] = true }];
        land.specialAreaPaths.AddNewPath(new(0f, 0f), SpecialPathType.Highway, 4);
        land.specialAreaPaths.AddPath(new(10f, 0f), 5, -1);
        land.specialAreaPaths.AddPath(new(10f, 10f), 6, -1);
        var record = Bytes(bw => land.Save(bw, 16));
        Assert.Equal(3, BitConverter.ToUInt16(record));
        var read = Load(record[2..], 16);
        Assert.Equal(record, Bytes(bw => read.Save(bw, 16)));
        Assert.Equal(land.areaPaths.Keys, read.areaPaths.Keys);
        Assert.Equal([new(1f, 0f), new Vector2(10f, 10f).Normalised(), new(0f, 1f)], read.specialAreaPaths.paths[0].dir);
        Assert.True(read.areaTags![0][3]);
        Assert.Equal(read.areas.FindAll(static area => area.centerX >= 100), Seen(120, 140));
        Assert.Equal(12, Seen(60, 140).Count());

        land.areaPoints.AddRange(Enumerable.Repeat(new AreaPoint(), 255));
        Assert.Throws<InvalidDataException>(() => Bytes(bw => land.Save(bw, 16)));

        // the villages in view between two columns
        IEnumerable<Area> Seen(int from, int to)
        {
            List<AreaInstance> seen = [];
            new AreaCollectionInstance(null!, read).Update(seen, new(from, 0), new(to, 20));
            return seen.Select(static village => village.area);
        }
    }

    [Fact]
    public void A_road_is_not_found_from_a_village_that_lists_no_such_neighbour()
    {
        var land = MadeUpLand.Make(new(1), 40, 30, 12);
        var road = land.areaPaths.GetAt(0).Value;
        land.areas[road.startAreaId].neighbours!.Clear();
        land.areas[road.endAreaId].neighbours!.Remove(road.startAreaId);
        var read = Load(Bytes(bw => land.Save(bw, 16))[2..], 16);
        Assert.Equal(0, read.areas[road.startAreaId].neighboursForPathOffset);
        // its other roads are where they were
        Assert.Equal(land.areas[road.endAreaId].neighboursForPathOffset, read.areas[road.endAreaId].neighboursForPathOffset);
    }

    [Fact]
    public void Damaged_villages_are_refused_whole()
    {
        Assert.Throws<InvalidDataException>(() => Load(Old(13, neighbour: 7), 13));
        Assert.ThrowsAny<Exception>(() => Load(Old(13, roads: 2), 13));
        var cut = Old(13);
        cut[20] ^= 0x55;
        Assert.ThrowsAny<Exception>(() => Load(cut, 13));
        Assert.Empty(Load(Bytes(bw => bw.Write(0)), 4).areas);
    }

    [Fact]
    public void A_border_runs_once_around_the_village()
    {
        var land = MadeUpLand.Make(new(7), 30, 30, 9);
        var border = new List<int>();
        for (var village = 0; village < 9; village++)
        {
            var lake = land.NeighbourOf(land.GetLocalIndex(land.areas[village].centerX, land.areas[village].centerY), 0);
            if (Enumerable.Range(0, 6).All(dir => land.GetAreaFromNode(land.NeighbourOf(lake, dir))?.idx == village)) land.areaIds![lake] = 0;
            land.GetAreaBorder(village, border);
            Assert.Equal(border.Count, border.Distinct().Count());
            Assert.Contains(Array.IndexOf(land.areaIds!, (ushort)(village + 1)), border.Select(static side => side >> 4));
            foreach (var side in border)
            {
                AreaHelper.UnpackData(side, out var node, out var dir);
                Assert.Equal(village + 1, land.areaIds![node]);
                Assert.True(land.IsBorder(node, land.NeighbourOf(node, dir)));
            }
            var nodes = land.GetAreaNodes(village);
            Assert.Equal(land.GetLocalIndex(land.areas[village].centerX, land.areas[village].centerY), nodes[0]);
            Assert.Equal(nodes.Count, nodes.Distinct().Count());
        }
        Assert.Empty(land.GetAreaExtendBorderNodes(0, 0));
        Assert.All(land.GetAreaExtendBorderNodes(0, 2), node => Assert.NotEqual(1, land.areaIds![node]));
        Assert.True(land.GetAreaExtendBorderNodes(0, 2).Count > land.GetAreaExtendBorderNodes(0, 1).Count);
    }

    [Fact]
    public void A_way_follows_roads_through_the_villages_that_it_may_use()
    {
        var land = MadeUpLand.Make(new(3), 30, 30, 12);
        var (from, to) = (0, Enumerable.Range(1, 11).First(other => land.GetAreaPath(0, other) is null));
        var way = land.FindWay([.. Enumerable.Range(0, 12)], from, to)!;
        Assert.Equal((from, to), (way[0], way[^1]));
        Assert.All(way.Zip(way.Skip(1)), step => Assert.NotNull(land.GetAreaPath(step.First, step.Second)));
        Assert.Null(land.FindWay([from], from, to));
        Assert.Null(land.FindWay([from], from, from));
    }

    [Fact]
    public void A_step_leads_where_it_points()
    {
        var land = MadeUpLand.Make(new(1), 40, 30, 2);
        for (var dir = AreaPath.PathDir.NEG_30; dir <= AreaPath.PathDir.ZERO; dir++)
        {
            AreaPath road = new() { startNodeIdx = land.GetLocalIndex(20, 15) };
            road.AddPathPoint(dir);
            var nodes = road.GetNodePath(land);
            var way = land.manager!.GetNodePosition(nodes[1]) - land.manager.GetNodePosition(nodes[0]);
            Assert.Equal(0f, Vector2.Distance(AreaPath.GetPathDir(dir), Vector2.Normalize(way)), 0.001f);
        }
    }

    [Fact]
    public void Figures_march_from_middle_to_middle_over_the_road()
    {
        var land = MadeUpLand.Make(new(1), 40, 30, 2);
        (land.areas[1].centerX, land.areas[1].centerY, land.areas[0].centerX, land.areas[0].centerY) = (10, 10, 16, 10);
        var road = new AreaPath { collection = land, startAreaId = 1, endAreaId = 0, startNodeIdx = land.GetLocalIndex(11, 10) };
        for (var i = 0; i < 4; i++) road.AddPathPoint(AreaPath.PathDir.NEG_90);
        Assert.Equal(4, road.GetNodeSectionLength(0, 0));
        Assert.Equal(6 * 5f, road.GetTotalDistance(), 0.01f);
        Assert.True(road.GetPoint(1f / 3f, false, out var place, out var ahead));
        var expected = land.manager!.GetNodePosition(14, 10);
        Assert.Equal(expected.X, place.X, 0.01f);
        Assert.Equal(new(-1f, 0f, 0f), ahead);
        // who is about to leave looks along the road already
        foreach (var forward in (bool[])[true, false])
        {
            Assert.True(road.GetPoint(0f, forward, out _, out ahead));
            Assert.Equal(new(forward ? 1f : -1f, 0f, 0f), ahead.Normalised());
        }

        // of one that goes on in another section, what comes after the corner is drawn by nobody
        AreaPath longer = new() { collection = land, startAreaId = 1, endAreaId = 0, startNodeIdx = road.startNodeIdx };
        longer.AddSection([0x24]);
        longer.AddSection([0x49]);
        Assert.InRange(longer.GetTotalDistance(), 25f, 28f);
        var nowhere = new AreaPath { collection = land, startAreaId = 1, endAreaId = 1, startNodeIdx = land.GetLocalIndex(10, 10) };
        Assert.False(nowhere.GetPoint(0.5f, true, out _, out _));
    }
}
