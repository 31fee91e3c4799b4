namespace Trelm.Map;

/// <summary>A rectangular grid of nodes whose centre is the origin of the world.</summary>
public struct HexagonMap
{
    /// <summary>Corner of the grid with the lowest x and z on the ground.</summary>
    public Vector2 mapOrigin;

    /// <summary>Size of the grid on the ground.</summary>
    public Vector2 mapSize;

    /// <summary>Distance from the centre of a node to its edges (x) and to its corners (y).</summary>
    public Vector2 radius;

    /// <summary>Number of columns and rows.</summary>
    public Int2 mapRange;

    /// <summary>Converts between nodes and positions on the ground.</summary>
    public Layout transform;

    /// <summary>
    /// Sets the number of columns and rows, and the distance from the centre of a node to its edges. All other values are calculated from
    /// these, including the <see cref="transform"/> between nodes and positions on the ground.
    /// </summary>
    public void Init(Int2 range, float innerR)
    {
        mapRange = range;
        // In a hexagon, the distance to the edges is half the square root of 3 (Sqrt3h) times the distance to the corners.
        radius = new(innerR, innerR / Hexagon.Sqrt3h);
        mapSize = Hexagon.CalculateSize(range.X, range.Y, radius.X, radius.Y);
        mapOrigin = mapSize * -0.5f;
        var firstNodeCentre = mapOrigin + radius;
        var nodesToGround = Hexagon.AxialWorld[0];
        var groundToNodes = Hexagon.AxialWorld[1];
        transform = new(firstNodeCentre, tileSize: radius.Y, coordinateScale: 1f, to: nodesToGround, from: groundToNodes);
    }
}
