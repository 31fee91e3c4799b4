namespace Trelm.Map;

// Conversions between indices, coordinates and positions of nodes, and access to neighbours. For nodes outside the map, indices are -1, and
// an invalid index has the coordinates (-1, -1).
public partial class SectorManager
{
    public Int2 GetNodeCoord(int idx) => config.GetNodeMapCoord(idx);
    public int GetNodeIndex(int x, int y) => config.GetNodeMapIndex(x, y);
    public int GetSectorIndex(int x, int y) => config.GetSectorIndex(x, y);
    public Int2 GetSectorCoord(int idx) => config.GetSectorCoord(idx);

    /// <summary>Returns the index that a node has within its sector.</summary>
    public int GetNodeSectorIndex(int xInSector, int yInSector) => config.GetNodeSectorIndex(xInSector, yInSector);

    /// <summary>Returns the column and row that a node has within its sector.</summary>
    public Int2 GetNodeSectorCoord(int idxInSector) => config.GetNodeSectorCoord(idxInSector);

    /// <summary>Gets the sector of a node, and the column and row of the node in this sector.</summary>
    public void MapToSectorCoord(int x, int y, out Int2 sector, out Int2 coord) => config.CoordToSectorCoord(x, y, out sector, out coord);

    /// <summary>Gets the sector of a node, and the index of the node in this sector.</summary>
    public void MapToSectorCoord(int x, int y, out Int2 sector, out int coord)
    {
        config.CoordToSectorCoord(x, y, out sector, out Int2 nodeInSector);
        coord = config.GetNodeSectorIndex(nodeInSector.X, nodeInSector.Y);
    }

    /// <summary>Returns the map coordinates of a node that is given by its sector and its column and row there.</summary>
    public Int2 MapFromSectorCoord(int sectorX, int sectorY, int xx, int yy) => config.CoordFromSectorCoord(sectorX, sectorY, xx, yy);

    public bool IsCoordInMap(int x, int y) => config.GetNodeMapIndex(x, y) >= 0;

    /// <summary>Returns true when a node of the map lies in a sector.</summary>
    public bool IsCoordInSector(int wx, int wy, int sx, int sy)
    {
        config.CoordToSectorCoord(wx, wy, out var sector, out _);
        return IsCoordInMap(wx, wy) && sector == new Int2(sx, sy);
    }

    /// <summary>Returns the position of a node's centre. The node may lie outside the map.</summary>
    public Vector2 GetNodePosition(int x, int y) => Hexagon.ROffsetToWorld(x, y, layoutOffsetWorld);

    public Vector2 GetNodePosition(int index)
    {
        var (x, y) = GetNodeCoord(index);
        return GetNodePosition(x, y);
    }

    /// <summary>Returns the node at a position. It may lie outside the map.</summary>
    public Int2 GetNodeCoord(float x, float y) => Hexagon.ROffsetFromWorld(x, y, layoutOffsetWorld);

    public int GetNodeIndex(float x, float y)
    {
        var (column, row) = GetNodeCoord(x, y);
        return GetNodeIndex(column, row);
    }

    /// <summary>
    /// Returns the node centre or corner that is nearest to a position, in the "Pointy" coordinates of <see cref="Hexagon"/>.
    /// </summary>
    public Int2 GetPointCoord(float x, float y) => Hexagon.PointyFromWorld(x, y, layoutOffsetWorld);

    /// <summary>Returns the corner of a tile with the lowest x and z.</summary>
    public Vector2 GetTilePivot(int x, int y) => new(x * TileSize.X + MapOrigin.X, y * TileSize.Y + MapOrigin.Y);

    /// <summary>Returns the distance between two nodes, in steps from neighbour to neighbour.</summary>
    public int GetNodeDistance(int nodeIdx0, int nodeIdx1) => Hexagon.DistanceROffset(GetNodeCoord(nodeIdx0), GetNodeCoord(nodeIdx1));

    /// <summary>Returns the direction from node a to its neighbour b, or -1 when they are not neighbours.</summary>
    public int ConnectedDir(int a, int b) => Hexagon.ConnectedDir(GetNodeCoord(a), GetNodeCoord(b));

    public int GetNodeNeighbourIdx(int ix, int iy, int dir)
    {
        var (x, y) = Hexagon.GetNeighbourROffset(ix, iy, dir);
        return GetNodeIndex(x, y);
    }

    public int GetNodeNeighbourIdx(int idx, int dir)
    {
        var (x, y) = GetNodeCoord(idx);
        return GetNodeNeighbourIdx(x, y, dir);
    }

    /// <summary>Returns the neighbour of a node, which may lie outside the map.</summary>
    public Int2 GetNodeNeighbourCoord(Int2 coord, int dir) => Hexagon.GetNeighbourROffset(coord.X, coord.Y, dir);

    /// <summary>Enumerates the neighbours of a node that lie in the map, clockwise from the given direction.</summary>
    public IEnumerable<int> GetNodeNeighbourIdxIter(int idx, int startDir)
    {
        for (var i = 0; i < Hexagon.DirectionCount; i++)
        {
            var neighbour = GetNodeNeighbourIdx(idx, (startDir + i) % Hexagon.DirectionCount);
            if (neighbour >= 0) yield return neighbour;
        }
    }

    /// <inheritdoc cref="GetNodeNeighbourIdxIter"/>
    public IEnumerable<Int2> GetNodeNeighbourCoordIter(Int2 coord, int startDir)
    {
        for (var i = 0; i < Hexagon.DirectionCount; i++)
        {
            var neighbour = GetNodeNeighbourCoord(coord, (startDir + i) % Hexagon.DirectionCount);
            if (IsCoordInMap(neighbour.X, neighbour.Y)) yield return neighbour;
        }
    }
}
