using Trelm.Map;

namespace Trelm.Tests;

public sealed class TerrainConfigTests
{
    readonly SectorManager map = new();

    public TerrainConfigTests()
    {
        map.config.InitConfig(250, 130, 100, 100, 2, 1);
        map.InitHexagonMap(Hexagon.Sqrt3h);
    }

    [Fact]
    public void Sectors_cover_the_map_and_reach_past_it()
    {
        var config = map.config;
        Assert.Equal((200, 100, 4, 8, 32500), (config.nodesPerSectorX, config.nodesPerSectorY, config.sectorsPerMap, config.tilesPerMap, config.nodesPerMap));
        Assert.Equal(new(-1, -1), config.GetNodeMapCoord(32500));
        Assert.Equal((-1, -1, 7), (config.GetNodeMapIndex(250, 0), config.GetTileMapIndex(0, -1), config.GetTileMapIndex(3, 1)));
        map.MapToSectorCoord(-1, 5, out var sector, out int node);
        Assert.Equal((Int2.Zero, -1), (sector, node));
        for (var i = 0; i < config.nodesPerMap; i += 777)
        {
            var (x, y) = config.GetNodeMapCoord(i);
            config.CoordToSectorCoord(x, y, out sector, out var place);
            Assert.Equal(new(x, y), config.CoordFromSectorCoord(sector.X, sector.Y, place.X, place.Y));
            Assert.Equal(i, map.GetNodeIndex(map.GetNodePosition(i).X, map.GetNodePosition(i).Y));
        }
    }

    [Fact]
    public void Neighbours_in_the_map_come_clockwise_from_a_direction_on()
    {
        Assert.Equal([new(0, 1), new(1, 0)], map.GetNodeNeighbourCoordIter(new(0, 0), 0));
        Assert.Equal([1, 250], map.GetNodeNeighbourIdxIter(0, 1));
        Assert.Equal((1, 4), (map.ConnectedDir(0, 1), map.ConnectedDir(1, 0)));
        Assert.Equal(6, map.GetNodeNeighbourIdxIter(251, 4).Count());
        Assert.Equal(map.GetNodeNeighbourIdx(251, 4), map.GetNodeNeighbourIdxIter(251, 4).First());
    }
}
