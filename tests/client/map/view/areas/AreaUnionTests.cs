using Trelm.Map;

namespace Trelm.Tests;

/// <summary>
/// Tests the territories that players form from villages. The borders are compared with those that a simple search of the whole map finds.
/// </summary>
public sealed class AreaUnionTests : MapFixture
{
    /// <summary>
    /// Converts borders to sorted texts that can be compared. Each border is a loop of sides, and its text begins with the lowest side. The
    /// text also says whether the land inside is connected to a base.
    /// </summary>
    static string[] ToTexts(IEnumerable<(List<int> Sides, bool IsBaseReachable)> loops) =>
    [
        .. loops.Select(loop =>
        {
            var first = loop.Sides.IndexOf(loop.Sides.Min());
            return $"{loop.IsBaseReachable}:{string.Join(',', loop.Sides.Skip(first).Concat(loop.Sides.Take(first)))}";
        }).Order(StringComparer.Ordinal),
    ];

    static string[] BordersOf(AreaUnion union) =>
        ToTexts(union.borderProxies.Select(loop => (loop.border!, loop.isBaseReachable)));

    static string[] ExpectedBordersOf(AreaCollectionInstance land, AreaUnion union) => ToTexts(TraceAllBorders(land, union));

    /// <summary>
    /// Returns all borders of a territory. Each one is a loop of sides. Also returns for each border whether the land inside is connected
    /// to a base.
    /// </summary>
    static IEnumerable<(List<int> Sides, bool IsBaseReachable)> TraceAllBorders(AreaCollectionInstance land, AreaUnion union)
    {
        // Follow a border from each side of the land that does not belong to a known border yet.
        var tracedSides = new HashSet<int>();
        for (var firstNode = 0; firstNode < land.collection.areaIds!.Length; firstNode++)
            for (var firstDir = 0; firstDir < 6; firstDir++)
            {
                if (land.GetAreaFromNode(firstNode)?.union != union || !IsBorder(firstNode, firstDir)) continue;
                if (tracedSides.Contains(AreaHelper.PackData(firstNode, firstDir))) continue;
                var loop = new List<int>();
                var node = firstNode;
                var dir = firstDir;
                do
                {
                    loop.Add(AreaHelper.PackData(node, dir));

                    // Go on to the next side of the node. As long as there is no border, go on to the node behind the side. There, the same
                    // side has the opposite direction, dir + 3, so the next one is dir + 4.
                    dir = (dir + 1) % 6;
                    while (!IsBorder(node, dir))
                    {
                        node = land.collection.NeighbourOf(node, dir);
                        dir = (dir + 4) % 6;
                    }
                }
                while (node != firstNode || dir != firstDir);
                tracedSides.UnionWith(loop);
                yield return (loop, land.GetAreaFromNode(firstNode)!.isBaseReachable);
            }

        bool IsBorder(int node, int dir)
        {
            if (land.GetAreaFromNode(land.collection.NeighbourOf(node, dir)) is not { } neighbour) return true;
            return neighbour.union != union || neighbour.isBaseReachable != land.GetAreaFromNode(node)!.isBaseReachable;
        }
    }

    /// <summary>Returns the indices of the villages that roads connect to a base of the territory.</summary>
    static HashSet<int> FindVillagesConnectedToBase(AreaCollectionInstance land, AreaUnion union)
    {
        // Start at the bases, and follow the roads to the other villages of the territory.
        var connected = union.areas.Where(area => area.isBase).Select(area => (int)area.area.idx).ToHashSet();
        var remaining = new Stack<int>(connected);
        while (remaining.TryPop(out var village))
            foreach (var other in union.areas)
            {
                var hasRoad = land.collection.GetAreaPath(village, other.area.idx) is not null;
                if (hasRoad && connected.Add(other.area.idx)) remaining.Push(other.area.idx);
            }
        return connected;
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.06)]      // Six of a hundred nodes belong to no village.
    public void Borders_are_correct_after_every_change_of_a_territory(double holes)
    {
        var random = new Random(11);

        // Animations need the positions of the nodes, which Init() calculates.
        var mapInfo = Publish(Create("ground", width: 16, height: 16, tile: 16));
        mapInfo.Init(innerRadius: 2.5f, editorMode: false, world: null);
        var map = new SectorManagerInstance(new(), mapInfo, cid: 0);
        for (var round = 0; round < 400; round++)
        {
            // The map has 4 to 11 columns and rows, and 2 to 8 villages.
            var villages = RandomVillages.Make(random, 4 + random.Next(8), 4 + random.Next(8), 2 + random.Next(7), holes);
            var land = new AreaCollectionInstance(map, villages);

            // Changes are only animated while the map is shown. An update shows the map, here without a village in view: the last node of
            // the view comes before the first one.
            land.Update([], viewMin: Int2.One, viewMax: Int2.Zero);

            // A random village joins the territory of one of two players, or leaves its territory.
            for (var change = 0; change < 25; change++)
            {
                var player = 1 + random.Next(2);
                var village = random.Next(land.areaInsts.Count);
                if (land.areaInsts[village].union is { } owner) land.CollapseUnion(owner.id, village, animating: true);
                else land.ExpandUnion(player, village, isBase: random.Next(3) == 0, animating: true);

                // Compare the state of both territories with the results of the simple searches in this class.
                foreach (var union in land.areaUnions.Values)
                {
                    var connected = union.areas.Where(area => area.isBaseReachable).Select(area => (int)area.area.idx);
                    Assert.Equal(FindVillagesConnectedToBase(land, union).Order(), connected.Order());
                    Assert.Equal(ExpectedBordersOf(land, union), BordersOf(union));
                }
            }
            land.ClearUnions();
        }
    }

    [Fact]
    public void Territory_consists_of_the_villages_that_it_was_given()
    {
        const int Player = 7, OtherPlayer = 8;
        var land = new AreaCollectionInstance(null!, RandomVillages.Make(new(2), width: 60, height: 40, villages: 20));
        land.InitUnion(Player, baseIdxs: [3], otherIdxs: [0, 1, 2, 4, 5, 9]);
        var union = land.GetUnion(Player, createIfNotExist: false)!;
        Assert.Equal([0, 1, 2, 3, 4, 5, 9], union.areas.Select(area => (int)area.area.idx).Order());
        Assert.Equal(ExpectedBordersOf(land, union), BordersOf(union));

        // An unknown village, a village of the same territory and a village without territory change nothing.
        Assert.Throws<ArgumentOutOfRangeException>(() => land.InitUnion(Player, baseIdxs: [1], otherIdxs: [2, 99]));
        Assert.Equal(7, union.areas.Count);
        Assert.False(land.ExpandUnion(Player, areaIdx: 3, isBase: false, animating: false));
        Assert.False(land.CollapseUnion(Player, areaIdx: 15, animating: false));

        // A free village next to the territory is connected to it, but not to the territory of another player.
        land.GetUnion(OtherPlayer, createIfNotExist: true);
        var freeVillage = land.areaInsts.Find(area => area.union is null && land.IsConnectedToUnion(Player, area.area.idx))!;
        Assert.False(land.IsConnectedToUnion(OtherPlayer, freeVillage.area.idx));

        // A village that joins another territory leaves the old one.
        land.ExpandUnion(OtherPlayer, areaIdx: 3, isBase: true, animating: false);
        Assert.DoesNotContain(land.areaInsts[3], union.areas);

        // A village that has left its territory is not connected to it any more. This was the only village of the other player.
        Assert.True(land.IsConnectedToUnion(OtherPlayer, areaIdx: 3));
        land.CollapseUnion(OtherPlayer, areaIdx: 3, animating: false);
        Assert.False(land.IsConnectedToUnion(OtherPlayer, areaIdx: 3));

        // A territory without villages has no borders.
        land.InitUnion(Player, baseIdxs: [], otherIdxs: []);
        Assert.Empty(union.borderProxies);
    }

    [Fact]
    public void Lake_belongs_to_the_territory_that_encloses_it()
    {
        // Turn a village into a lake, which has no node that units can stand on. It must not touch the edge of the map, so that other
        // villages enclose it completely.
        var villages = RandomVillages.Make(new(4), width: 30, height: 30, villages: 12);
        var lake = villages.areas.Find(area => !TouchesEdge(area))!;
        lake.validCount = 0;
        var land = new AreaCollectionInstance(null!, villages);

        // The lake stays in the fog until the fog is lifted from all villages around it. For a village that has left the fog, the method
        // returns the lakes that leave the fog together with it.
        foreach (var neighbour in lake.neighbours!)
        {
            Assert.Empty(land.GetObstructedAreasFogUnlocked(neighbour));
            land.areaInsts[neighbour].isFogUnlock = true;
        }
        Assert.Equal([lake.idx], land.GetObstructedAreasFogUnlocked(lake.neighbours[0]));

        // The lake joins the territory together with the last village around it.
        const int Player = 1;
        foreach (var neighbour in lake.neighbours)
        {
            Assert.Null(land.areaInsts[lake.idx].union);
            land.ExpandUnion(Player, neighbour, isBase: true, animating: false);
        }
        Assert.Equal(Player, land.areaInsts[lake.idx].union?.id);

        // The lake leaves the territory when no village next to it belongs to the territory any more.
        foreach (var neighbour in lake.neighbours) land.CollapseUnion(Player, neighbour, animating: false);
        Assert.Null(land.areaInsts[lake.idx].union);
        Assert.Empty(land.GetUnion(Player, createIfNotExist: false)!.borderProxies);

        bool TouchesEdge(Area area)
        {
            // A side is the border between a node of the village and its neighbour in a direction. At the edge of the map, there is no
            // neighbour, and its index is -1.
            foreach (var side in villages.GetAreaSides(area.idx))
            {
                AreaHelper.UnpackData(side, out var node, out var dir);
                if (villages.NeighbourOf(node, dir) < 0) return true;
            }
            return false;
        }
    }
}
