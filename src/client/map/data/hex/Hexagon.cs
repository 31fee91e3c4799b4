namespace Trelm.Map;

/// <summary>
/// Calculations on the hexagon grid of which every map consists. The hexagons are called nodes and have a corner at the top.
/// </summary>
/// <remarks>
/// Method names tell which of three coordinate systems they use. "ROffset" is the column and row in which a node is stored; odd rows are
/// shifted to the right by half a node. "Axial" has slanted axes, so that the offsets to the neighbours are the same for every node.
/// "Pointy" is a finer grid that contains the centres and the corners of the nodes.
/// </remarks>
[Exposed, ScriptName("Hexagons.Hexagon")]
public static partial class Hexagon
{
    /// <summary>The square root of 3.</summary>
    public const float Sqrt3 = 1.7320508f;

    /// <summary>
    /// Half the square root of 3. This is also the inner radius of a hexagon (centre to side) divided by its outer radius (centre to
    /// corner).
    /// </summary>
    public const float Sqrt3h = 0.8660254f;

    /// <summary>One third.</summary>
    public const float Inv3 = 0.33333334f;

    /// <summary>Bit mask that rounds a row down to an even number, also for negative rows.</summary>
    [NotExposed] public const int MagicMask = -2;

    /// <summary>Corners of a hexagon with an outer radius of 1, clockwise from the upper right.</summary>
    public static Vector2[] CornerOffset =
        [new(Sqrt3h, 0.5f), new(Sqrt3h, -0.5f), new(0f, -1f), new(-Sqrt3h, -0.5f), new(-Sqrt3h, 0.5f), new(0f, 1f)];

    /// <summary>Offsets to the neighbours in axial coordinates, in the order of <see cref="Direction"/>.</summary>
    public static Int2[] DirectionsAxial = [new(0, 1), new(1, 0), new(1, -1), new(0, -1), new(-1, 0), new(-1, 1)];

    /// <summary>
    /// Offsets in axial coordinates to the six nodes to which the corners of a node point, in the order of <see cref="CornerOffset"/>.
    /// </summary>
    public static Int2[] DirectionsAxialAniso = [new(1, 1), new(2, -1), new(1, -2), new(-1, -1), new(-2, 1), new(-1, 2)];

    /// <summary>Offsets to the neighbours by column and row: first for nodes in even rows, then for nodes in odd rows.</summary>
    public static Int2[][] DirectionsROffset =
    [
        [new(0, 1), new(1, 0), new(0, -1), new(-1, -1), new(-1, 0), new(-1, 1)],
        [new(1, 1), new(1, 0), new(1, -1), new(0, -1), new(-1, 0), new(0, 1)],
    ];

    /// <summary>
    /// Offsets by column and row to the six nodes to which the corners of a node point. These nodes are two steps away. The first list is
    /// for nodes in even rows, the second for nodes in odd rows.
    /// </summary>
    public static Int2[][] DirectionsROffsetAniso =
    [
        [new(1, 1), new(1, -1), new(0, -2), new(-2, -1), new(-2, 1), new(0, 2)],
        [new(2, 1), new(2, -1), new(0, -2), new(-1, -1), new(-1, 1), new(0, 2)],
    ];

    /// <summary>Matrix from axial coordinates to positions on the ground for an outer radius of 1, and its inverse.</summary>
    public static Matrix2x2[] AxialWorld =
        [new(Sqrt3, Sqrt3h, 0f, 1.5f, scale: 1f), new(0.57735026f, -Inv3, 0f, 0.6666667f, scale: 1f)];

    /// <summary>
    /// Matrix from "Pointy" coordinates (the grid of all node centres and corners) to positions on the ground for an outer radius of 1, and
    /// its inverse.
    /// </summary>
    public static Matrix2x2[] PointyWorld =
        [new(Sqrt3h, 0f, 0.5f, 1f, scale: 1f), new(1.1547005f, 0f, -0.57735026f, 1f, scale: 1f)];

    /// <summary>
    /// Matrix from axial coordinates to "Pointy" coordinates (the grid of all node centres and corners), and its inverse.
    /// </summary>
    public static Matrix2x2[] AxialPointy = [new(2f, 1f, -1f, 1f, scale: 1f), new(Inv3, -Inv3, Inv3, 0.6666667f, scale: 1f)];

    public static Int2 ROffsetToAxial(int ix, int iy) => new(ix - (iy & MagicMask) / 2, iy);
    public static Int2 ROffsetFromAxial(int ix, int iy) => new(ix + (iy & MagicMask) / 2, iy);

    [NotExposed] public static void ROffsetToAxial(int ix, int iy, out int ox, out int oy) => (ox, oy) = ROffsetToAxial(ix, iy);
    [NotExposed] public static void ROffsetFromAxial(int ix, int iy, out int ox, out int oy) => (ox, oy) = ROffsetFromAxial(ix, iy);

    public static Vector2 HexToWorld(float ix, float iy, in Layout ly) => ly.TransformTo(ix, iy);

    /// <summary>
    /// Converts a position on the ground to axial coordinates with fractions. <see cref="HexRoundAxial"/> finds the nearest node.
    /// </summary>
    public static Vector2 HexFromWorld(float x, float y, in Layout ly) => ly.TransformFrom(x, y);

    public static Vector2 ROffsetToWorld(int ix, int iy, in Layout ly) => ly.TransformTo(ix - (iy & MagicMask) / 2, iy);

    /// <summary>Returns the node at a position on the ground.</summary>
    public static Int2 ROffsetFromWorld(float x, float y, in Layout ly)
    {
        var axial = ly.TransformFrom(x, y);
        HexRoundAxial(axial.X, axial.Y, out var q, out var r);
        return ROffsetFromAxial(q, r);
    }

    /// <summary>
    /// Gets the node that is nearest to axial coordinates with fractions. Coordinates that end in .5 are rounded to the even number.
    /// </summary>
    public static void HexRoundAxial(float qf, float rf, out int q, out int r)
    {
        // With a third axis s, the coordinates of each node add up to 0: q + r + s = 0.
        var sf = -qf - rf;
        var roundedQ = MathF.Round(qf);
        var roundedR = MathF.Round(rf);
        var roundedS = MathF.Round(sf);
        q = (int)roundedQ;
        r = (int)roundedR;

        // Rounding can change this sum. To make it 0 again, compute the coordinate with the largest rounding error from the other two. If
        // this is s, q and r are already correct.
        var errorQ = MathF.Abs(roundedQ - qf);
        var errorR = MathF.Abs(roundedR - rf);
        var errorS = MathF.Abs(roundedS - sf);
        if (errorQ > errorR && errorQ > errorS) q = -r - (int)roundedS;
        else if (errorR > errorS) r = -q - (int)roundedS;
    }

    static Int2 ToAxial(Int2 offset) => ROffsetToAxial(offset.X, offset.Y);
    static Int2 ToROffset(Int2 axial) => ROffsetFromAxial(axial.X, axial.Y);
}
