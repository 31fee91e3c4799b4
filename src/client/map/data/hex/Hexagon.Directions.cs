namespace Trelm.Map;

// Distances and directions between nodes.
public static partial class Hexagon
{
    /// <summary>Returns the distance between two nodes, in steps from neighbour to neighbour.</summary>
    public static int DistanceAxial(Int2 a, Int2 b) => Length(a - b);

    /// <inheritdoc cref="DistanceAxial"/>
    public static int DistanceROffset(Int2 a, Int2 b) => Length(ToAxial(a) - ToAxial(b));

    /// <summary>Returns the opposite of one of the six directions.</summary>
    public static int GetOppDirection(int dir) => dir < 3 ? dir + 3 : dir - 3;

    /// <summary>
    /// Returns the direction from b to a in axial coordinates, or -1 if a does not lie exactly in one of the six directions.
    /// </summary>
    public static int GetDirectionAxial(Int2 a, Int2 b)
    {
        var (x, y) = a - b;
        var isSameNode = x == 0 && y == 0;
        // In each of the six directions, one of the three axial coordinates x, y and -(x + y) stays the same.
        var isOnStraightLine = x == 0 || y == 0 || x + y == 0;
        if (isSameNode || !isOnStraightLine) return -1;
        // The x axis points to the east, and the y axis to the north-east.
        if (x > 0) return (int)(y < 0 ? Direction.SouthEast : Direction.East);
        if (x < 0) return (int)(y > 0 ? Direction.NorthWest : Direction.West);
        return (int)(y > 0 ? Direction.NorthEast : Direction.SouthWest);
    }

    /// <inheritdoc cref="GetDirectionAxial"/>
    public static int GetDirectionROffset(Int2 a, Int2 b) => GetDirectionAxial(ToAxial(a), ToAxial(b));

    /// <summary>
    /// Returns the corner of node <paramref name="a"/> that points towards node <paramref name="b"/>: its index, clockwise from the upper
    /// right. The corner points exactly to b only if b lies behind a corner. A direct neighbour lies behind a side, between two corners.
    /// </summary>
    public static int GetDirectionROffsetPointy(Int2 a, Int2 b)
    {
        var (x, y) = ToAxial(b) - ToAxial(a);
        return GetDirectionPointy(x, y);
    }

    /// <summary>
    /// Returns the index of the corner, clockwise from the upper right, to which a vector in axial coordinates points.
    /// </summary>
    public static int GetDirectionPointy(float x, float y)
    {
        const int UpperRight = 0, LowerRight = 1, Bottom = 2, LowerLeft = 3, UpperLeft = 4, Top = 5;
        // The x axis points to the east, and the y axis to the north-east. There is one corner between them, and one on the opposite side.
        if (x >= 0f && y >= 0f) return UpperRight;
        if (x < 0f && y < 0f) return LowerLeft;
        // Between a positive and a negative axis, there are two corners. The one nearer to the axis with the larger component is chosen.
        var isPositiveLarger = x + y >= 0f;
        if (x > 0f) return isPositiveLarger ? LowerRight : Bottom;

        // Vectors with x = 0 and a negative y also get here. They run to the south-west, because the y axis points to the north-east. For
        // them, the result UpperLeft is not the nearest corner, but scripts may rely on it.
        return isPositiveLarger ? Top : UpperLeft;
    }

    /// <summary>Returns the direction from a to its neighbour b, or -1 if they are not neighbours.</summary>
    public static int ConnectedDir(Int2 a, Int2 b) => Array.IndexOf(DirectionsROffset[a.Y & 1], b - a);

    /// <summary>
    /// Returns the number of steps that an offset in axial coordinates consists of. Each step changes x, y and x + y by 1 at most, so the
    /// largest of these three numbers is the number of steps.
    /// </summary>
    static int Length(Int2 offset) => Math.Max(Math.Max(Math.Abs(offset.X), Math.Abs(offset.Y)), Math.Abs(offset.X + offset.Y));
}
