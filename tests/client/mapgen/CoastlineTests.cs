using Trelm.Engine.Tests;
using Trelm.Map;
using Trelm.MapGen;

namespace Trelm.Tests;

/// <summary>Tests how the coast of a map is marked.</summary>
public sealed class CoastlineTests : DrawingTest
{
    /// <summary>Width and height of the map in nodes.</summary>
    const int Size = 40;

    /// <summary>Inner radius of a node whose outer radius is 1.</summary>
    const float InnerRadius = Hexagon.Sqrt3h;

    /// <summary>
    /// Creates a map of four sectors. The land is a quarter of a circle with a radius of 30 nodes around the lower left corner, and the sea
    /// covers the rest.
    /// </summary>
    static SectorManagerEditor MakeMap(string? path = null)
    {
        var map = new MapInfo { mapAssetPath = path };
        map.Create(Size, Size, nodesPerTileX: Size / 2, nodesPerTileY: Size / 2, tilesPerSectorX: 1, tilesPerSectorY: 1);
        map.LoadAll(editor: true);
        var nodes = map.mapDataEditor!;
        for (var y = 0; y < Size; y++)
            for (var x = 0; x < Size; x++) nodes.SetNode(x, y, new() { isOcean = x * x + y * y > 30 * 30 }, markDirty: true);
        return nodes;
    }

    /// <summary>Returns the indices of all coast nodes.</summary>
    static int[] Coast(SectorManagerEditor map) => [.. Enumerable.Range(0, map.Count).Where(i => map.GetNode(i).isCoastline)];

    [Fact]
    public void Sea_next_to_land_is_coast_and_land_next_to_the_sea_is_near_the_ocean()
    {
        // The level is the number of steps by which the coast grows into the sea.
        var map = MakeMap();
        using CoastlineGenerator generator = new();
        generator.GenerateCoastline(map, level: 0);
        var coast = Coast(map);
        Assert.NotEmpty(coast);
        Assert.All(coast, node =>
        {
            Assert.True(map.GetNode(node).isOcean);
            var neighbours = NeighboursOf(node).Select(neighbour => map.GetNode(neighbour));
            Assert.Contains(neighbours, static neighbour => neighbour is { isOcean: false, isNearOcean: true });
        });

        // Let the coast grow by three steps. Each of them adds a random part of the neighbouring nodes, so only rough limits are known:
        // some nodes are added, but at most three full rows.
        generator.GenerateCoastline(map, level: 3);
        var grown = Coast(map);
        Assert.InRange(grown.Length, coast.Length + 5, coast.Length * 4);

        // Because there are several steps, some of the new coast nodes have no neighbour in the original coast.
        Assert.Contains(grown, node => !coast.Contains(node) && !NeighboursOf(node).Any(coast.Contains));

        // The temporary flag of all nodes is reset.
        Assert.All(Enumerable.Range(0, map.Count), node => Assert.False(map.GetNode(node).isProcessed));

        IEnumerable<int> NeighboursOf(int node) => map.GetNodeNeighbourIdxIter(node, startDir: 0);
    }

    [Theory]
    [InlineData(true)]      // All sectors are in memory.
    [InlineData(false)]     // Each sector is loaded, saved and unloaded again.
    public void Generated_coast_is_saved_with_the_map(bool isInMemory)
    {
        var path = $"{Folder}/isle.asset";
        var map = MakeMap(path);
        map.Save();
        if (!isInMemory) map = Open(isWhole: false);
        // The generator saves the map itself. With level 0, the coast does not grow into the sea.
        using CoastlineGenerator generator = new();
        generator.GenerateCoastline(map, level: 0);
        Assert.NotEmpty(Coast(Open(isWhole: true)));

        SectorManagerEditor Open(bool isWhole)
        {
            // Open the saved map, either with all its sectors or without loading any of them.
            MapInfo opened = new() { mapAssetPath = path };
            var isOpened = isWhole
                ? opened.InitAndLoadAll(InnerRadius, editor: true)
                : opened.Init(InnerRadius, editorMode: true, world: null);
            Assert.True(isOpened);
            return opened.mapDataEditor!;
        }
    }

    [Fact]
    public void Graphics_card_marks_all_nodes_that_the_processor_marks()
    {
        SectorManagerEditor onProcessor = MakeMap(), onCard = MakeMap();
        using CoastlineGenerator generator = new();
        generator.GenerateCoastline(onProcessor, level: 0);
        generator.GenerateCoastlineCS(onCard);
        var marked = Coast(onCard);

        // On the graphics card, the coast also grows by one step into the sea, so it contains more nodes. The land next to the sea stays
        // the same. This land is marked with isNearOcean.
        Assert.Subset(marked.ToHashSet(), Coast(onProcessor).ToHashSet());
        var nodes = Enumerable.Range(0, onCard.Count);
        Assert.Equal(nodes.Select(i => onProcessor.GetNode(i).isNearOcean), nodes.Select(i => onCard.GetNode(i).isNearOcean));
    }
}
