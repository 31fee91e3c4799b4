using Trelm.Map;

namespace Trelm.Tests;

public sealed class AreaUnionTests : MapFixture
{
    /// <summary>Each loop once, whatever side it begins with, and whether its land is joined to a base.</summary>
    static string[] Loops(IEnumerable<(List<int> Sides, bool Reachable)> loops) =>
    [
        .. loops.Select(loop =>
        {
            var first = loop.Sides.IndexOf(loop.Sides.Min());
            return $"{loop.Reachable}:{string.Join(',', loop.Sides.Skip(first).Concat(loop.Sides.Take(first)))}";
        }).Order(StringComparer.Ordinal),
    ];

    /// <summary>Walks around everything from nothing.</summary>
    static IEnumerable<(List<int>, bool)> Walk(AreaCollectionInstance land, AreaUnion union)
    {
        var seen = new HashSet<int>();
        for (var start = 0; start < land.collection.areaIds!.Length; start++)
            for (var dir = 0; dir < 6; dir++)
            {
                if (land.GetAreaFromNode(start)?.union != union || !IsEdge(start, dir) || seen.Contains(start << 4 | dir)) continue;
                var loop = new List<int>();
                var (node, side) = (start, dir);
                do
                {
                    loop.Add(node << 4 | side);
                    while (!IsEdge(node, side = (side + 1) % 6)) (node, side) = (land.collection.NeighbourOf(node, side), (side + 3) % 6);
                }
                while ((node, side) != (start, dir));
                seen.UnionWith(loop);
                yield return (loop, land.GetAreaFromNode(start)!.isBaseReachable);
            }

        bool IsEdge(int node, int dir) => land.GetAreaFromNode(land.collection.NeighbourOf(node, dir)) is not { } other || other.union != union || other.isBaseReachable != land.GetAreaFromNode(node)!.isBaseReachable;
    }

    static HashSet<int> Reached(AreaCollectionInstance land, AreaUnion union)
    {
        var reached = union.areas.Where(area => area.isBase).Select(area => (int)area.area.idx).ToHashSet();
        var way = new Stack<int>(reached);
        while (way.TryPop(out var at))
            foreach (var other in union.areas)
                if (land.collection.GetAreaPath(at, other.area.idx) is not null && reached.Add(other.area.idx)) way.Push(other.area.idx);
        return reached;
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.06)]
    public void Borders_are_right_after_every_change(double holes)
    {
        var random = new Random(11);
        // changes that show themselves need a place in the world
        var ground = Publish(Create("ground", 16, 16, 16));
        ground.Init(2.5f, editorMode: false, null);
        SectorManagerInstance place = new(new(), ground, 0);
        for (var map = 0; map < 400; map++)
        {
            var land = new AreaCollectionInstance(place, MadeUpLand.Make(random, 4 + random.Next(8), 4 + random.Next(8), 2 + random.Next(7), holes));
            land.Update([], Int2.One, Int2.Zero);
            for (var change = 0; change < 25; change++)
            {
                var (player, village) = (1 + random.Next(2), random.Next(land.areaInsts.Count));
                if (land.areaInsts[village].union is { } owner) land.CollapseUnion(owner.id, village, animating: true);
                else land.ExpandUnion(player, village, isBase: random.Next(3) == 0, animating: true);
                foreach (var union in land.areaUnions.Values)
                {
                    Assert.Equal(Reached(land, union).Order(), union.areas.Where(area => area.isBaseReachable).Select(area => (int)area.area.idx).Order());
                    Assert.Equal(Loops(Walk(land, union)), Loops(union.borderProxies.Select(loop => (loop.border!, loop.isBaseReachable))));
                }
            }
            land.ClearUnions();
        }
    }

    [Fact]
    public void A_territory_is_made_of_the_villages_that_it_is_given()
    {
        var land = new AreaCollectionInstance(null!, MadeUpLand.Make(new(2), 60, 40, 20));
        List<int> bases = [3], all = [0, 1, 2, 4, 5, 9];
        land.InitUnion(7, bases, all);
        var union = land.GetUnion(7, false)!;
        Assert.Equal([0, 1, 2, 3, 4, 5, 9], union.areas.Select(area => (int)area.area.idx).Order());
        Assert.Equal(Loops(Walk(land, union)), Loops(union.borderProxies.Select(loop => (loop.border!, loop.isBaseReachable))));

        Assert.Throws<ArgumentOutOfRangeException>(() => land.InitUnion(7, [1], [2, 99]));
        Assert.Equal(7, union.areas.Count);
        Assert.False(land.ExpandUnion(7, 3, false, false));
        Assert.False(land.CollapseUnion(7, 15, false));
        // only who has land there may go on from it
        land.GetUnion(8, createIfNotExist: true);
        var next = land.areaInsts.Find(area => area.union is null && land.IsConnectedToUnion(7, area.area.idx))!;
        Assert.False(land.IsConnectedToUnion(8, next.area.idx));
        land.ExpandUnion(8, 3, isBase: true, animating: false);
        Assert.DoesNotContain(land.areaInsts[3], union.areas);
        land.InitUnion(7, [], []);
        Assert.Empty(union.borderProxies);
    }

    [Fact]
    public void A_lake_belongs_to_who_encloses_it()
    {
        var map = MadeUpLand.Make(new(4), 30, 30, 12);
        // one that touches no rim of the map: its neighbours close around it
        var lake = map.areas.Find(area => !map.GetAreaSides(area.idx).ToArray().Any(side => map.NeighbourOf(side >> 4, side & 15) < 0))!;
        lake.validCount = 0;
        var land = new AreaCollectionInstance(null!, map);
        foreach (var shore in lake.neighbours!)
        {
            // it stays in the fog as long as some of its shore does
            Assert.Empty(land.GetObstructedAreasFogUnlocked(shore));
            land.areaInsts[shore].isFogUnlock = true;
        }
        Assert.Equal([lake.idx], land.GetObstructedAreasFogUnlocked(lake.neighbours[0]));
        foreach (var shore in lake.neighbours)
        {
            Assert.Null(land.areaInsts[lake.idx].union);
            land.ExpandUnion(1, shore, isBase: true, animating: false);
        }
        Assert.Equal(1, land.areaInsts[lake.idx].union?.id);
        foreach (var shore in lake.neighbours) land.CollapseUnion(1, shore, animating: false);
        Assert.Null(land.areaInsts[lake.idx].union);
        Assert.Empty(land.GetUnion(1, false)!.borderProxies);
    }
}
