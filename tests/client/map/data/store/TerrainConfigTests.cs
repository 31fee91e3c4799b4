using Trelm.Map;

namespace Trelm.Tests;

/// <summary>Tests the division of a map of 250 x 130 nodes. A tile has 100 x 100 nodes, and a sector 2 x 1 tiles.</summary>
public sealed class TerrainConfigTests
{
    const int Width = 250, Height = 130;
    readonly SectorManager map = new();

    public TerrainConfigTests()
    {
        map.config.InitConfig(
            w: Width, h: Height, _nodesPerTileX: 100, _nodesPerTileY: 100, _tilesPerSectorX: 2, _tilesPerSectorY: 1);
        map.InitHexagonMap(Hexagon.Sqrt3h);
    }

    [Fact]
    public void Last_sectors_extend_beyond_the_map()
    {
        // A sector has 2 x 1 tiles of 100 x 100 nodes.
        var config = map.config;
        Assert.Equal((200, 100), (config.nodesPerSectorX, config.nodesPerSectorY));

        // The map has 250 x 130 nodes, so it needs 2 x 2 sectors, which have 4 x 2 tiles together.
        Assert.Equal((2 * 2, 4 * 2, Width * Height), (config.sectorsPerMap, config.tilesPerMap, config.nodesPerMap));
        Assert.Equal(3 + 1 * 4, config.GetTileMapIndex(3, 1));

        // Outside of the map, indices and the coordinates of a node are -1.
        Assert.Equal(new(-1, -1), config.GetNodeMapCoord(Width * Height));
        Assert.Equal(-1, config.GetNodeMapIndex(Width, 0));
        Assert.Equal(-1, config.GetTileMapIndex(0, -1));
        // Here only the index of the node is -1, and the sector is still (0, 0).
        map.MapToSectorCoord(-1, 5, out var sector, out int nodeIndex);
        Assert.Equal((Int2.Zero, -1), (sector, nodeIndex));

        // Conversions to other coordinates and back return the same node. A sample of the nodes is enough, so check every 777th one.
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
        const int NorthEast = (int)Direction.NorthEast, East = (int)Direction.East, West = (int)Direction.West;

        // Node (0, 0) lies in the corner of the map, and has only two neighbours there: the north-eastern one has the index Width, and the
        // eastern one the index 1. ConnectedDir() returns the direction from one node to another.
        Assert.Equal([new(0, 1), new(1, 0)], map.GetNodeNeighbourCoordIter(new(0, 0), startDir: NorthEast));
        Assert.Equal([1, Width], map.GetNodeNeighbourIdxIter(0, startDir: East));
        Assert.Equal((East, West), (map.ConnectedDir(0, 1), map.ConnectedDir(1, 0)));

        // All neighbours of node (1, 1) are on the map.
        const int InnerNode = 1 + Width;
        Assert.Equal(6, map.GetNodeNeighbourIdxIter(InnerNode, startDir: West).Count());
        Assert.Equal(map.GetNodeNeighbourIdx(InnerNode, West), map.GetNodeNeighbourIdxIter(InnerNode, startDir: West).First());
    }
}
