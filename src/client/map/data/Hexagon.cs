namespace Trelm.Map;

/// <summary>Arithmetic of the grid of pointy-topped hexagons that every map is.</summary>
public static class Hexagon
{
    /// <summary>The corners of a hexagon of outer radius 1, clockwise from the upper right.</summary>
    public static readonly Vector2[] CornerOffset =
        [new(0.8660254f, 0.5f), new(0.8660254f, -0.5f), new(0f, -1f), new(-0.8660254f, -0.5f), new(-0.8660254f, 0.5f), new(0f, 1f)];

    /// <summary>Writes the six corners from an index on, as far as the array goes.</summary>
    public static void GetHexCorners(Vector3 center, float outterRadius, Vector3[] corners, int offset)
    {
        for (var i = 0; i < CornerOffset.Length && offset + i < corners.Length; i++)
            corners[offset + i] = center + new Vector3(CornerOffset[i].X, 0f, CornerOffset[i].Y) * outterRadius;
    }

    /// <summary>Steps from one node to another; nodes stand in rows, of which the odd ones are half a node further right.</summary>
    public static int DistanceROffset(Int2 a, Int2 b)
    {
        // along a slanted column the half steps of the rows cancel out
        var (rows, columns) = (b.Y - a.Y, b.X - (b.Y - (b.Y & 1)) / 2 - (a.X - (a.Y - (a.Y & 1)) / 2));
        return (Math.Abs(columns) + Math.Abs(rows) + Math.Abs(columns + rows)) / 2;
    }
}
