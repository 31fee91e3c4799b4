namespace Trelm.Map;

/// <summary>A rectangular grid of nodes whose centre is the origin of the world.</summary>
public struct HexagonMap
{
    /// <summary>Corner with the lowest x and z, and size of the grid on the ground.</summary>
    public Vector2 mapOrigin, mapSize;

    /// <summary>Distance from the centre of a node to its edges (x) and to its corners (y).</summary>
    public Vector2 radius;

    /// <summary>Number of columns and rows.</summary>
    public Int2 mapRange;

    /// <summary>Converts between nodes and positions on the ground.</summary>
    public Layout transform;

    /// <summary>Sets the number of columns and rows, and the distance from the centre of a node to its edges.</summary>
    public void Init(Int2 range, float innerR)
    {
        mapRange = range;
        radius = new(innerR, innerR / Hexagon.Sqrt3h);
        mapSize = Hexagon.CalculateSize(range.X, range.Y, radius.X, radius.Y);
        mapOrigin = mapSize * -0.5f;
        var firstNodeCentre = mapOrigin + radius;
        transform = new(firstNodeCentre, radius.Y, 1f, Hexagon.AxialWorld[0], Hexagon.AxialWorld[1]);
    }
}
