using Trelm.Map;

namespace Trelm.Tests;

/// <summary>Tests the division of a map of 250 x 130 nodes. A tile has 100 x 100 nodes, and a sector 2 x 1 tiles.</summary>
public sealed class TerrainConfigTests
{
    readonly SectorManager map = new();

    public TerrainConfigTests()
    {
        map.config.InitConfig(250, 130, 100, 100, 2, 1);
        map.InitHexagonMap(Hexagon.Sqrt3h);
    }

    [Fact]
    public void Last_sectors_extend_beyond_the_map()
    {
        var config = map.config;
        Assert.Equal((200, 100), (config.nodesPerSectorX, config.nodesPerSectorY));
        Assert.Equal((4, 8, 32500), (config.sectorsPerMap, config.tilesPerMap, config.nodesPerMap));

        // Indices and coordinates outside of the map are -1.
        Assert.Equal(new(-1, -1), config.GetNodeMapCoord(32500));
        Assert.Equal(-1, config.GetNodeMapIndex(250, 0));
        Assert.Equal(-1, config.GetTileMapIndex(0, -1));
        Assert.Equal(7, config.GetTileMapIndex(3, 1));
        map.MapToSectorCoord(-1, 5, out var sector, out int nodeIndex);
        Assert.Equal((Int2.Zero, -1), (sector, nodeIndex));

        for (var i = 0; i < config.nodesPerMap; i += 777)
        {
            var (x, y) = config.GetNodeMapCoord(i);
            config.CoordToSectorCoord(x, y, out sector, out var nodeInSector);
            Assert.Equal(new(x, y), config.CoordFromSectorCoord(sector.X, sector.Y, nodeInSector.X, nodeInSector.Y));
            Assert.Equal(i, map.GetNodeIndex(map.GetNodePosition(i).X, map.GetNodePosition(i).Y));
        }
    }

    [Fact]
    public void Neighbours_are_listed_clockwise_from_a_direction_without_those_outside_the_map()
    {
        Assert.Equal([new(0, 1), new(1, 0)], map.GetNodeNeighbourCoordIter(new(0, 0), 0));
        Assert.Equal([1, 250], map.GetNodeNeighbourIdxIter(0, 1));
        Assert.Equal((1, 4), (map.ConnectedDir(0, 1), map.ConnectedDir(1, 0)));
        Assert.Equal(6, map.GetNodeNeighbourIdxIter(251, 4).Count());
        Assert.Equal(map.GetNodeNeighbourIdx(251, 4), map.GetNodeNeighbourIdxIter(251, 4).First());
    }
}
