using Trelm.Engine.Tests;
using Trelm.Map;
using Trelm.MapGen;

namespace Trelm.Tests;

/// <summary>Tests how the coast of a map is marked.</summary>
public sealed class CoastlineTests : DrawingTest
{
    /// <summary>Width and height of the map in nodes.</summary>
    const int Size = 40;

    /// <summary>Creates a map of four sectors with land in the lower left corner and sea around it.</summary>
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

    /// <summary>Returns the indices of all coast nodes.</summary>
    static int[] Coast(SectorManagerEditor map) => [.. Enumerable.Range(0, map.Count).Where(i => map.GetNode(i).isCoastline)];

    [Fact]
    public void Sea_next_to_land_is_coast_and_land_next_to_the_sea_is_near_the_ocean()
    {
        var map = MakeMap();
        using CoastlineGenerator generator = new();
        generator.GenerateCoastline(map, level: 0);
        var coast = Coast(map);
        Assert.NotEmpty(coast);
        Assert.All(coast, node =>
        {
            Assert.True(map.GetNode(node).isOcean);
            var neighbours = map.GetNodeNeighbourIdxIter(node, 0).Select(neighbour => map.GetNode(neighbour));
            Assert.Contains(neighbours, static neighbour => neighbour is { isOcean: false, isNearOcean: true });
        });

        generator.GenerateCoastline(map, level: 3);
        var grown = Coast(map);
        Assert.InRange(grown.Length, coast.Length + 5, coast.Length * 4);
        // The coast grows several steps, so some of the new coast nodes have no neighbour in the original coast.
        Assert.Contains(grown, node => !coast.Contains(node) && !map.GetNodeNeighbourIdxIter(node, 0).Any(coast.Contains));
        Assert.All(Enumerable.Range(0, map.Count), node => Assert.False(map.GetNode(node).isProcessed));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]     // Then each sector is loaded, saved and unloaded again.
    public void Generated_coast_is_saved_with_the_map(bool isInMemory)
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
            var isOpened = isWhole
                ? opened.InitAndLoadAll(Hexagon.Sqrt3h, editor: true)
                : opened.Init(Hexagon.Sqrt3h, editorMode: true, null);
            Assert.True(isOpened);
            return opened.mapDataEditor!;
        }
    }

    [Fact]
    public void Graphics_card_marks_the_same_nodes_as_the_processor()
    {
        SectorManagerEditor onProcessor = MakeMap(), onCard = MakeMap();
        using CoastlineGenerator generator = new();
        generator.GenerateCoastline(onProcessor, level: 0);
        generator.GenerateCoastlineCS(onCard);
        var marked = Coast(onCard);
        // On the graphics card, the coast also grows by one step, so it contains more nodes.
        Assert.Subset(marked.ToHashSet(), Coast(onProcessor).ToHashSet());
        var nodes = Enumerable.Range(0, onCard.Count);
        Assert.Equal(nodes.Select(i => onProcessor.GetNode(i).isNearOcean), nodes.Select(i => onCard.GetNode(i).isNearOcean));
    }
}
