namespace Trelm.Map;

// "Pointy" coordinates, a finer grid of points that contains the centres and the corners of all nodes. Seen from a centre, the x axis runs
// through the upper right corner of the node, and the y axis through its top corner. A point is a centre if x - y is a multiple of 3,
// otherwise a corner.
public static partial class Hexagon
{
    /// <summary>Returns the point at the centre of a node.</summary>
    public static Int2 ROffsetToPointy(int ix, int iy) => new(2 * ix + (iy & 1), iy + (iy & MagicMask) / 2 - ix);

    /// <summary>Returns the column and row of the node that has its centre at a point in "Pointy" coordinates.</summary>
    public static Int2 ROffsetFromPointy(int ix, int iy)
    {
        // The centre of a node has x = 2 * column, plus 1 in odd rows. Its y is 3 * (row / 2) - column, plus 1 in odd rows. So the sum of y
        // and the column is a multiple of 3 in even rows only. Calculate the row from this sum. MagicMask clears the lowest bit of x.
        var column = (ix & MagicMask) / 2;
        var sum = iy + column;
        var oddRow = sum % 3 != 0 ? 1 : 0;
        return new(column, oddRow + 2 * (sum - oddRow) / 3);
    }

    [NotExposed] public static void ROffsetToPointy(int ix, int iy, out int ox, out int oy) => (ox, oy) = ROffsetToPointy(ix, iy);
    [NotExposed] public static void ROffsetFromPointy(int ix, int iy, out int ox, out int oy) => (ox, oy) = ROffsetFromPointy(ix, iy);

    /// <summary>Gets the point that is nearest to axial coordinates with fractions.</summary>
    public static void HexRoundPointy(float qf, float rf, out int q, out int r)
    {
        var pointy = AxialPointy[0].Transform(qf, rf);
        HexRoundAxial(pointy.X, pointy.Y, out q, out r);
    }

    /// <summary>Returns the point, a centre or a corner, that is nearest to a position on the ground.</summary>
    public static Int2 PointyFromWorld(float x, float y, in Layout ly)
    {
        var axial = ly.TransformFrom(x, y);
        HexRoundPointy(axial.X, axial.Y, out var q, out var r);
        return new(q, r);
    }

    /// <summary>Returns the position of a point on the ground.</summary>
    public static Vector2 PointyToWorld(int ix, int iy, in Layout ly)
    {
        var axial = AxialPointy[1].Transform(ix, iy);
        return ly.TransformTo(axial.X, axial.Y);
    }
}
