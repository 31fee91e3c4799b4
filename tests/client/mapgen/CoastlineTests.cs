using Trelm.Engine.Tests;
using Trelm.Map;
using Trelm.MapGen;

namespace Trelm.Tests;

public sealed class CoastlineTests : DrawingTest
{
    const int Size = 40;

    /// <summary>Land in the lower left, in four sectors.</summary>
    static SectorManagerEditor MakeMap(string? path = null)
    {
        var map = new MapInfo { mapAssetPath = path };
        map.Create(Size, Size, Size / 2, Size / 2, 1, 1);
        map.LoadAll(editor: true);
        var nodes = map.mapDataEditor!;
        for (var y = 0; y < Size; y++)
            for (var x = 0; x < Size; x++) nodes.SetNode(x, y, new() { isOcean = x * x + y * y > 900 }, markDirty: true);
        return nodes;
    }

    static int[] Coast(SectorManagerEditor map) => [.. Enumerable.Range(0, map.Count).Where(i => map.GetNode(i).isCoastline)];

    [Fact]
    public void Sea_beside_land_is_coast_and_land_beside_sea_is_near_the_ocean()
    {
        var map = MakeMap();
        using CoastlineGenerator generator = new();
        generator.GenerateCoastline(map, level: 0);
        var coast = Coast(map);
        Assert.NotEmpty(coast);
        Assert.All(coast, node => Assert.True(map.GetNode(node).isOcean && map.GetNodeNeighbourIdxIter(node, 0).Any(other => map.GetNode(other) is { isOcean: false, isNearOcean: true })));

        generator.GenerateCoastline(map, level: 3);
        var grown = Coast(map);
        Assert.InRange(grown.Length, coast.Length + 5, coast.Length * 4);
        // also from what has grown
        Assert.Contains(grown, node => !coast.Contains(node) && !map.GetNodeNeighbourIdxIter(node, 0).Any(coast.Contains));
        Assert.All(Enumerable.Range(0, map.Count), node => Assert.False(map.GetNode(node).isProcessed));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]     // then it comes into memory sector by sector, and goes again
    public void The_coast_is_saved_with_its_map(bool isInMemory)
    {
        var path = $"{Folder}/isle.asset";
        var map = MakeMap(path);
        map.Save();
        if (!isInMemory) map = Open(isWhole: false);
        using CoastlineGenerator generator = new();
        generator.GenerateCoastline(map, level: 0);
        Assert.NotEmpty(Coast(Open(isWhole: true)));

        SectorManagerEditor Open(bool isWhole)
        {
            MapInfo opened = new() { mapAssetPath = path };
            Assert.True(isWhole ? opened.InitAndLoadAll(Hexagon.Sqrt3h, editor: true) : opened.Init(Hexagon.Sqrt3h, editorMode: true, null));
            return opened.mapDataEditor!;
        }
    }

    [Fact]
    public void The_graphics_card_marks_the_same_nodes()
    {
        SectorManagerEditor onProcessor = MakeMap(), onCard = MakeMap();
        using CoastlineGenerator generator = new();
        generator.GenerateCoastline(onProcessor, level: 0);
        generator.GenerateCoastlineCS(onCard);
        var marked = Coast(onCard);
        // it has grown by a step already
        Assert.Subset(marked.ToHashSet(), Coast(onProcessor).ToHashSet());
        Assert.Equal(Enumerable.Range(0, onCard.Count).Select(i => onProcessor.GetNode(i).isNearOcean), Enumerable.Range(0, onCard.Count).Select(i => onCard.GetNode(i).isNearOcean));
    }
}
