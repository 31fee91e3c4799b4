namespace Trelm.Map;

// "Pointy" coordinates, a finer grid of points that contains the centres and the corners of all nodes. Seen from a centre, the x axis runs
// through the upper right corner of the node, and the y axis through its top corner. A point is a centre if x - y is a multiple of 3,
// otherwise a corner.
public static partial class Hexagon
{
    /// <summary>Returns the "Pointy" coordinates of a node's centre: its place in the grid of all node centres and corners.</summary>
    /// <remarks>A step along x leads from a centre to the upper right corner of the node, and a step along y to its top corner.</remarks>
    public static Int2 ROffsetToPointy(int ix, int iy) => new(2 * ix + (iy & 1), iy + (iy & MagicMask) / 2 - ix);

    /// <summary>
    /// Returns the column and row of a node whose centre is given in "Pointy" coordinates, the finer grid of all node centres and corners.
    /// </summary>
    public static Int2 ROffsetFromPointy(int ix, int iy)
    {
        // The centre of a node has these coordinates, where row / 2 is rounded down:
        //     x = 2 * column               y = 3 * (row / 2) - column           in even rows
        //     x = 2 * column + 1           y = 3 * (row / 2) - column + 1       in odd rows
        // For example, the node in column 2 and row 3 has its centre at (5, 2).
        //
        // First calculate the column from x. MagicMask clears the lowest bit, which is only set in odd rows.
        var column = (ix & MagicMask) / 2;
        // Then calculate the row from the sum of y and the column. It is a multiple of 3 in even rows, and greater by 1 in odd rows.
        var sum = iy + column;
        var oddRow = sum % 3 != 0 ? 1 : 0;
        return new(column, oddRow + 2 * (sum - oddRow) / 3);
    }

    [NotExposed] public static void ROffsetToPointy(int ix, int iy, out int ox, out int oy) => (ox, oy) = ROffsetToPointy(ix, iy);
    [NotExposed] public static void ROffsetFromPointy(int ix, int iy, out int ox, out int oy) => (ox, oy) = ROffsetFromPointy(ix, iy);

    /// <summary>
    /// Finds the centre or corner of a node that is nearest to a point. The point is given in axial coordinates with fractions, and the
    /// result in the grid of all centres and corners (see <see cref="ROffsetToPointy(int, int)"/>).
    /// </summary>
    public static void HexRoundPointy(float qf, float rf, out int q, out int r)
    {
        var pointy = AxialPointy[0].Transform(qf, rf);
        // All centres and corners together form the same pattern as the centres alone, only finer. So the same rounding finds the nearest
        // one.
        HexRoundAxial(pointy.X, pointy.Y, out q, out r);
    }

    /// <summary>
    /// Returns the centre or corner of a node that is nearest to a position on the ground. The result is given in the grid of all centres
    /// and corners (see <see cref="ROffsetToPointy(int, int)"/>).
    /// </summary>
    public static Int2 PointyFromWorld(float x, float y, in Layout ly)
    {
        var axial = ly.TransformFrom(x, y);
        HexRoundPointy(axial.X, axial.Y, out var q, out var r);
        return new(q, r);
    }

    /// <summary>
    /// Returns the position on the ground of the centre or corner of a node. It is given in the grid of all centres and corners (see
    /// <see cref="ROffsetToPointy(int, int)"/>).
    /// </summary>
    public static Vector2 PointyToWorld(int ix, int iy, in Layout ly)
    {
        var axial = AxialPointy[1].Transform(ix, iy);
        return ly.TransformTo(axial.X, axial.Y);
    }
}
