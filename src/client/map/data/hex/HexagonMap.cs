namespace Trelm.Map;

/// <summary>A rectangle of nodes around the middle of the world.</summary>
public struct HexagonMap
{
    /// <summary>The corner with the least x and z, and the ground from there.</summary>
    public Vector2 mapOrigin, mapSize;

    /// <summary>From a node's centre to its edges (x) and to its corners (y).</summary>
    public Vector2 radius;

    /// <summary>Columns and rows.</summary>
    public Int2 mapRange;

    public Layout transform;

    public void Init(Int2 range, float innerR)
    {
        mapRange = range;
        radius = new(innerR, innerR / Hexagon.Sqrt3h);
        mapSize = Hexagon.CalculateSize(range.X, range.Y, radius.X, radius.Y);
        mapOrigin = mapSize * -0.5f;
        transform = new(mapOrigin + radius, radius.Y, 1f, Hexagon.AxialWorld[0], Hexagon.AxialWorld[1]);
    }
}
