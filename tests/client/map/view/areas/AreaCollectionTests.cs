using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests;

public class AreaCollectionTests
{
    /// <summary>The newest version of the manifest.</summary>
    const int Newest = 16;

    /// <summary>Number of bytes for the type of the component, which is saved before the villages.</summary>
    const int TypeSize = sizeof(ushort);

    /// <summary>Flags of the road in <see cref="WriteOldFormat"/>: the index of its main section is 1, and it is a railway.</summary>
    const int RoadFlags = 1 | 1 << 3;

    static byte[] WriteBytes(Action<BinaryWriter> write)
    {
        using var memory = new MemoryStream();
        using var writer = new BinaryWriter(memory);
        write(writer);
        return memory.ToArray();
    }

    /// <summary>Loads villages, and checks that all bytes were read.</summary>
    static AreaCollection Load(byte[] bytes, int version)
    {
        var villages = new AreaCollection();
        using var reader = new BinaryReader(new MemoryStream(bytes));
        villages.Load(reader, version);
        Assert.Equal(bytes.Length, reader.BaseStream.Position);
        return villages;
    }

    /// <summary>Returns the bytes of two villages on 3 x 2 nodes, in an older format.</summary>
    /// <remarks>
    /// The villages cover the columns 0 to 2 and the rows 2 and 3 of the map. Node 3 is the centre of the first village, and node 5 that of
    /// the second one. A road leads from node 5 over node 4 to node 3.
    /// <code>
    /// row 3:   node 3: village 0   node 4: village 1   node 5: village 1
    /// row 2:   node 0: village 0   node 1: village 0   node 2: village 1
    /// </code>
    /// </remarks>
    /// <param name="version">Version of the manifest.</param>
    /// <param name="neighbour">Index of the first village's neighbour. Any value but 1 is an error.</param>
    /// <param name="roadCount">Number of equal roads. More than one is an error.</param>
    static byte[] WriteOldFormat(int version, int neighbour = 1, int roadCount = 1)
    {
        var content = WriteBytes(writer => WriteOldContent(writer, version, neighbour, roadCount));
        return WriteBytes(writer =>
        {
            byte[]? compressed = null;
            var length = MiscUtil.Compress(content, 0, content.Length, ref compressed, hasHeader: true);

            // Up to version 4, there is a flag, which is 1 if the map has villages. From version 13 on, the length of the unpacked content
            // comes first.
            if (version <= 4) writer.Write(1);
            if (version >= 13) writer.Write(content.Length);
            writer.Write(length);
            writer.Write(compressed!, 0, length);
        });
    }

    static void WriteOldContent(BinaryWriter writer, int version, int neighbour, int roadCount)
    {
        // Column and row of the first node, size, and number of villages.
        foreach (var number in new[] { 0, 2, 3, 2, 2 }) writer.Write(number);
        foreach (var (centerX, neighbourIdx) in new[] { ((short)0, neighbour), ((short)2, 0) })
        {
            // Column and row of the centre, number of nodes that units can stand on and of all nodes, and the list of neighbours.
            writer.Write(centerX);
            writer.Write((short)1);
            writer.Write((ushort)3);
            writer.Write((ushort)3);
            writer.Write((byte)1);
            writer.Write((ushort)neighbourIdx);
        }

        // The village of each node, counted from 1.
        foreach (var id in new ushort[] { 1, 1, 2, 1, 2, 2 }) writer.Write(id);

        // A road is a list of runs: each run is a number of steps in one direction. From version 7 on, the runs are grouped into sections.
        const ushort SectionCount = 1, RunCount = 2;
        writer.Write(roadCount);
        for (var road = 0; road < roadCount; road++)
        {
            // Both villages, the first node, and the number of sections or runs.
            writer.Write((ushort)1);
            writer.Write((ushort)0);
            writer.Write(5);
            writer.Write(version >= 7 ? SectionCount : RunCount);
            if (version <= 0)
            {
                // In version 0, each run has four bytes, whose contents are ignored.
                writer.Write(new byte[RunCount * 4]);
                continue;
            }

            // A section begins with the number of its runs.
            if (version >= 7) writer.Write(RunCount);

            // Each run is a single step to the west. It has one byte: the direction, and the number of steps in the lower four bits.
            const byte StepToWest = (int)AreaPath.PathDir.POS_90 << 4 | 1;
            writer.Write(StepToWest);
            writer.Write(StepToWest);

            // Some versions have four bytes for the flags, of which only the lowest one is used. Also set a bit of the second byte, which
            // has to be ignored.
            const int IgnoredFlag = 1 << 8;
            if (version is >= 7 and <= 10) writer.Write(IgnoredFlag | RoadFlags);
            else if (version >= 11) writer.Write((byte)RoadFlags);
        }

        // Empty lists that were added in later versions.
        if (version >= 6) writer.Write((byte)0);
        if (version >= 9) writer.Write((ushort)0);
        if (version >= 10) writer.Write((ushort)0);
        if (version >= 12) writer.Write((ushort)0);
    }

    [Theory]
    [InlineData(0, 0, 0)]       // This version stores roads in another form. Only the first node is kept.
    [InlineData(3, 1, 0)]
    [InlineData(5, 1, 0)]
    [InlineData(8, 1, RoadFlags)]       // From version 7 on, roads have flags.
    [InlineData(11, 1, RoadFlags)]
    [InlineData(13, 1, RoadFlags)]
    public void Villages_of_older_formats_can_be_loaded(int version, int sectionCount, int roadFlags)
    {
        // WriteOldFormat() gives three nodes to each village. Village 0 has (0, 2), (1, 2) and (0, 3), as column and row on the map.
        // Village 1 has (2, 2), (1, 3) and (2, 3). Node (3, 2) belongs to none.
        var villages = Load(WriteOldFormat(version), version);
        Assert.Equal(0, villages.GetAreaID(0, 2));
        Assert.Equal(1, villages.GetAreaID(2, 2));
        Assert.Equal(1, villages.GetAreaID(1, 3));
        Assert.Equal(-1, villages.GetAreaID(3, 2));

        // The villages of a road can be given in either order. This road begins in village 1: it leads from node 5, which is (2, 3), over
        // node 4 to node 3 in village 0.
        var road = villages.GetAreaPath(0, 1)!;
        Assert.Equal(sectionCount, road.GetSectionCount());
        Assert.Equal(roadFlags, road.dataPacked);
        Assert.Equal(sectionCount == 0 ? [5] : [5, 4, 3], road.GetNodePath(villages));

        // In a list of neighbours, those with a road come last, and neighboursForPathOffset is the index of the first of them. Here each
        // village has only one neighbour, which has a road, so the index is 0.
        Assert.Equal([0, 0], villages.areas.Select(area => (int)area.neighboursForPathOffset));

        // Version 6 has added a list of points, which is empty here.
        Assert.Equal(version >= 6, villages.areaPoints is not null);
        Assert.Null(villages.fogBoxes);
        Assert.Null(villages.areaTags);
    }

    [Fact]
    public void Saved_villages_are_the_same_after_loading()
    {
        // The collection is divided into two cells, because a cell has 100 columns.
        const int VillageCount = 12;
        var villages = RandomVillages.Make(new(1), width: 150, height: 30, VillageCount);
        villages.areaPoints = [new() { id = 3, centerX = 4, centerY = -5, areaType = 6 }];
        villages.fogBoxes = [new() { id = 1, x = 2, y = 3, data = -4 }];
        villages.areaTags = [new(VillageCount) { [3] = true }];

        // Add a highway with three points. The path index -1 stands for the last path.
        villages.specialAreaPaths.AddNewPath(new(0f, 0f), SpecialPathType.Highway, areaPointIdx: 4);
        villages.specialAreaPaths.AddPath(new(10f, 0f), areaPointIdx: 5, pathIdx: -1);
        villages.specialAreaPaths.AddPath(new(10f, 10f), areaPointIdx: 6, pathIdx: -1);

        // The first bytes are the type of the component, which is 3 for villages.
        var bytes = WriteBytes(writer => villages.Save(writer, Newest));
        Assert.Equal(3, BitConverter.ToUInt16(bytes));
        var loadedVillages = Load(bytes[TypeSize..], Newest);
        Assert.Equal(bytes, WriteBytes(writer => loadedVillages.Save(writer, Newest)));
        Assert.Equal(villages.areaPaths.Keys, loadedVillages.areaPaths.Keys);

        // The highway runs to the right and then up. At a corner, its direction is the one from the previous to the next point.
        Assert.Equal(
            [new(1f, 0f), new Vector2(10f, 10f).Normalised(), new(0f, 1f)], loadedVillages.specialAreaPaths.paths[0].dir);
        Assert.True(loadedVillages.areaTags![0][3]);

        // A query finds all villages of the cells that are in view. The second cell begins at column 100.
        Assert.Equal(loadedVillages.areas.FindAll(static area => area.centerX >= 100), FindInView(120, 140));
        Assert.Equal(VillageCount, FindInView(60, 140).Count());

        // The number of points is saved as a single byte.
        villages.areaPoints.AddRange(Enumerable.Repeat(new AreaPoint(), byte.MaxValue));
        Assert.Throws<InvalidDataException>(() => WriteBytes(writer => villages.Save(writer, Newest)));

        IEnumerable<Area> FindInView(int firstColumn, int lastColumn)
        {
            var areasInView = new List<AreaInstance>();
            new AreaCollectionInstance(null!, loadedVillages).Update(areasInView, new(firstColumn, 0), new(lastColumn, 20));
            return areasInView.Select(static village => village.area);
        }
    }

    [Fact]
    public void Road_is_not_found_from_a_village_that_does_not_list_the_neighbour()
    {
        // The start of a road loses all its neighbours, and the end of the road no longer lists the start.
        var villages = RandomVillages.Make(new(1), width: 40, height: 30, villages: 12);
        var road = villages.areaPaths.GetAt(0).Value;
        villages.areas[road.startAreaId].neighbours!.Clear();
        villages.areas[road.endAreaId].neighbours!.Remove(road.startAreaId);

        // Save the villages and load them again. Load() expects the bytes without the type of the component, which comes first.
        var bytes = WriteBytes(writer => villages.Save(writer, Newest));
        var loadedVillages = Load(bytes[TypeSize..], Newest);

        // In the list of a village's neighbours, those without a road come first. Their number is neighboursForPathOffset, and a search for
        // roads only looks at the neighbours after them. The start of the road has no neighbours left, so its number is 0.
        Assert.Equal(0, loadedVillages.areas[road.startAreaId].neighboursForPathOffset);

        // The other village has lost a neighbour with a road, so its number of neighbours without a road is the same as before.
        Assert.Equal(
            villages.areas[road.endAreaId].neighboursForPathOffset, loadedVillages.areas[road.endAreaId].neighboursForPathOffset);
    }

    [Fact]
    public void Loading_damaged_villages_fails()
    {
        // WriteOldFormat() returns the bytes of two villages with a road between them. Here the first village has a neighbour with the
        // index 7, which does not exist. Then the bytes contain two roads between the same villages, although only one is allowed.
        Assert.Throws<InvalidDataException>(() => Load(WriteOldFormat(version: 13, neighbour: 7), version: 13));
        Assert.ThrowsAny<Exception>(() => Load(WriteOldFormat(version: 13, roadCount: 2), version: 13));

        // Change some bits of one of the compressed bytes.
        var damagedBytes = WriteOldFormat(version: 13);
        damagedBytes[20] ^= 0x55;
        Assert.ThrowsAny<Exception>(() => Load(damagedBytes, version: 13));

        // A map without villages is no error. In version 4, it only has a flag with the value 0.
        Assert.Empty(Load(WriteBytes(writer => writer.Write(0)), version: 4).areas);
    }

    [Fact]
    public void Border_surrounds_a_village_once_even_if_there_is_a_hole_in_it()
    {
        const int VillageCount = 9;
        var villages = RandomVillages.Make(new(7), width: 30, height: 30, VillageCount);
        var border = new List<int>();
        for (var village = 0; village < VillageCount; village++)
        {
            // If the village surrounds the node next to its centre, turn this node into a hole, which belongs to no village.
            var centre = villages.GetLocalIndex(villages.areas[village].centerX, villages.areas[village].centerY);
            var nextToCentre = villages.NeighbourOf(centre, 0);
            var isSurrounded = Enumerable.Range(0, 6)
                .All(dir => villages.GetAreaFromNode(villages.NeighbourOf(nextToCentre, dir))?.idx == village);
            if (isSurrounded) villages.areaIds![nextToCentre] = 0;

            // The border is a list of sides. A side is a single number that contains a node and the direction of the side. No side occurs
            // twice in the border.
            villages.GetAreaBorder(village, border);
            Assert.Equal(border.Count, border.Distinct().Count());

            // The first node of the village, counted row by row, always lies on the outer border.
            var firstNode = Array.IndexOf(villages.areaIds!, (ushort)(village + 1));
            Assert.Contains(firstNode, border.Select(NodeOf));

            // Each side belongs to a node of the village, and there is another village or none behind the side.
            foreach (var side in border)
            {
                AreaHelper.UnpackData(side, out var node, out var dir);
                Assert.Equal(village + 1, villages.areaIds![node]);
                Assert.True(villages.IsBorder(node, villages.NeighbourOf(node, dir)));
            }

            // The nodes of the village are listed once, from the centre outwards.
            var nodes = villages.GetAreaNodes(village);
            Assert.Equal(centre, nodes[0]);
            Assert.Equal(nodes.Count, nodes.Distinct().Count());
        }

        // The nodes around a village do not belong to it, and there are more of them up to a greater distance.
        Assert.Empty(villages.GetAreaExtendBorderNodes(areaIdx: 0, extend: 0));
        Assert.All(villages.GetAreaExtendBorderNodes(areaIdx: 0, extend: 2), node => Assert.NotEqual(1, villages.areaIds![node]));
        Assert.True(villages.GetAreaExtendBorderNodes(0, extend: 2).Count > villages.GetAreaExtendBorderNodes(0, extend: 1).Count);

        static int NodeOf(int side)
        {
            AreaHelper.UnpackData(side, out var node, out _);
            return node;
        }
    }

    [Fact]
    public void Way_between_villages_follows_roads_and_leads_only_through_allowed_villages()
    {
        // No road leads directly from the start to the destination.
        const int VillageCount = 12, Start = 0;
        var villages = RandomVillages.Make(new(3), width: 30, height: 30, VillageCount);
        var allVillages = Enumerable.Range(0, VillageCount).ToHashSet();
        var destination = allVillages.First(other => other != Start && villages.GetAreaPath(Start, other) is null);

        // The way begins and ends with these villages, and there is a road for each of its steps.
        var way = villages.FindWay(allVillages, Start, destination)!;
        Assert.Equal((Start, destination), (way[0], way[^1]));
        Assert.All(way.Zip(way.Skip(1)), step => Assert.NotNull(villages.GetAreaPath(step.First, step.Second)));

        // FindWay returns null when only the first village is allowed, or when this village is also the destination.
        Assert.Null(villages.FindWay([Start], Start, destination));
        Assert.Null(villages.FindWay([Start], Start, Start));
    }

    [Fact]
    public void Step_of_a_road_leads_in_its_direction()
    {
        // NEG_30 is the first of the twelve directions, and ZERO the last one.
        var villages = RandomVillages.Make(new(1), width: 40, height: 30, villages: 2);
        for (var dir = AreaPath.PathDir.NEG_30; dir <= AreaPath.PathDir.ZERO; dir++)
        {
            var road = new AreaPath { startNodeIdx = villages.GetLocalIndex(20, 15) };
            road.AddPathPoint(dir);
            var nodes = road.GetNodePath(villages);
            var offset = villages.manager!.GetNodePosition(nodes[1]) - villages.manager.GetNodePosition(nodes[0]);
            Assert.Equal(0f, Vector2.Distance(AreaPath.GetPathDir(dir), Vector2.Normalize(offset)), 0.001f);
        }
    }

    [Fact]
    public void Smoothed_road_leads_from_centre_to_centre_of_its_villages()
    {
        // The centres of both villages lie in the same row, and are six nodes apart. The road leads to the east, from village 1 to village
        // 0. It begins at the node next to the first centre, and ends four steps later next to the other centre.
        const float NodeWidth = 5f;
        var villages = RandomVillages.Make(new(1), width: 40, height: 30, villages: 2);
        villages.areas[1].centerX = 10;
        villages.areas[1].centerY = 10;
        villages.areas[0].centerX = 16;
        villages.areas[0].centerY = 10;
        var road = new AreaPath { collection = villages, startAreaId = 1, endAreaId = 0, startNodeIdx = villages.GetLocalIndex(11, 10) };

        // NEG_90 is the east, because angles are counted counter-clockwise from the north.
        for (var i = 0; i < 4; i++) road.AddPathPoint(AreaPath.PathDir.NEG_90);
        Assert.Equal(4, road.GetNodeSectionLength(idx: 0, nodeIdx: 0));
        Assert.Equal(6 * NodeWidth, road.GetTotalDistance(), 0.01f);

        // The way back leads from village 0 in column 16 to the west. After a third of its six nodes, it has reached column 14.
        Assert.True(road.GetPoint(1f / 3f, pathDirForward: false, out var position, out var direction));
        Assert.Equal(villages.manager!.GetNodePosition(14, 10).X, position.X, 0.01f);
        Assert.Equal(new(-1f, 0f, 0f), direction);

        // At its start, too, the road has the direction in which it is followed: forwards to the east, and backwards to the west.
        foreach (var isForward in (bool[])[true, false])
        {
            Assert.True(road.GetPoint(0f, isForward, out _, out direction));
            Assert.Equal(new(isForward ? 1f : -1f, 0f, 0f), direction.Normalised());
        }

        // A road can have several sections, but the game draws only its main section, which is the first one here. So the line does not
        // reach the other village.
        var longRoad = new AreaPath { collection = villages, startAreaId = 1, endAreaId = 0, startNodeIdx = road.startNodeIdx };
        longRoad.AddSection([]);
        longRoad.AddPathNode(length: 4, AreaPath.PathDir.NEG_90);
        longRoad.AddSection([]);
        longRoad.AddPathNode(length: 9, AreaPath.PathDir.NEG_150);

        // GetTotalDistance() returns the length of this line, which is about 1 + 4 + 0.5 nodes. It is one node from the centre of village 1
        // to the start of the road, four nodes to the end of the first section, and half a node around the corner to the second one.
        Assert.InRange(longRoad.GetTotalDistance(), 5f * NodeWidth, 5.6f * NodeWidth);

        // A road from the centre of a village to the same centre has no length, so there is no position between its ends.
        var centre = villages.GetLocalIndex(10, 10);
        var emptyRoad = new AreaPath { collection = villages, startAreaId = 1, endAreaId = 1, startNodeIdx = centre };
        Assert.False(emptyRoad.GetPoint(0.5f, pathDirForward: true, out _, out _));
    }
}
