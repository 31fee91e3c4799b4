namespace Trelm.Map;

/// <summary>Arithmetic of the grid of pointy-topped hexagons that every map is.</summary>
/// <remarks>
/// Nodes are stored by column and row, where odd rows stand half a node further right ("ROffset"). Steps are counted on slanted axes ("Axial"),
/// on which a column keeps its number as it climbs. Centres and corners together form a third lattice ("Pointy").
/// </remarks>
[Exposed, ScriptName("Hexagons.Hexagon")]
public static partial class Hexagon
{
    public const float Sqrt3 = 1.7320508f, Sqrt3h = 0.8660254f, Inv3 = 0.33333334f;

    /// <summary>Leaves the even row at or below a row, also for negative ones.</summary>
    [NotExposed] public const int MagicMask = -2;

    /// <summary>The corners of a hexagon of outer radius 1, clockwise from the upper right.</summary>
    public static Vector2[] CornerOffset = [new(Sqrt3h, 0.5f), new(Sqrt3h, -0.5f), new(0f, -1f), new(-Sqrt3h, -0.5f), new(-Sqrt3h, 0.5f), new(0f, 1f)];

    /// <summary>The step to each neighbour, by <see cref="Direction"/>.</summary>
    public static Int2[] DirectionsAxial = [new(0, 1), new(1, 0), new(1, -1), new(0, -1), new(-1, 0), new(-1, 1)];

    /// <summary>The step across each corner.</summary>
    public static Int2[] DirectionsAxialAniso = [new(1, 1), new(2, -1), new(1, -2), new(-1, -1), new(-2, 1), new(-1, 2)];

    /// <summary>The step to each neighbour, first from even rows, then from odd ones.</summary>
    public static Int2[][] DirectionsROffset =
    [
        [new(0, 1), new(1, 0), new(0, -1), new(-1, -1), new(-1, 0), new(-1, 1)],
        [new(1, 1), new(1, 0), new(1, -1), new(0, -1), new(-1, 0), new(0, 1)],
    ];

    /// <summary>The step across each corner, first from even rows, then from odd ones.</summary>
    public static Int2[][] DirectionsROffsetAniso =
    [
        [new(1, 1), new(1, -1), new(0, -2), new(-2, -1), new(-2, 1), new(0, 2)],
        [new(2, 1), new(2, -1), new(0, -2), new(-1, -1), new(-1, 1), new(0, 2)],
    ];

    /// <summary>From axial coordinates to a world of outer radius 1, and back.</summary>
    public static Matrix2x2[] AxialWorld = [new(Sqrt3, Sqrt3h, 0f, 1.5f, 1f), new(0.57735026f, -Inv3, 0f, 0.6666667f, 1f)];

    /// <summary>From the lattice of centres and corners to a world of outer radius 1, and back.</summary>
    public static Matrix2x2[] PointyWorld = [new(Sqrt3h, 0f, 0.5f, 1f, 1f), new(1.1547005f, 0f, -0.57735026f, 1f, 1f)];

    /// <summary>From axial coordinates to the lattice of centres and corners, and back.</summary>
    public static Matrix2x2[] AxialPointy = [new(2f, 1f, -1f, 1f, 1f), new(Inv3, -Inv3, Inv3, 0.6666667f, 1f)];

    public static Int2 ROffsetToAxial(int ix, int iy) => new(ix - (iy & MagicMask) / 2, iy);
    public static Int2 ROffsetFromAxial(int ix, int iy) => new(ix + (iy & MagicMask) / 2, iy);

    [NotExposed] public static void ROffsetToAxial(int ix, int iy, out int ox, out int oy) => (ox, oy) = ROffsetToAxial(ix, iy);
    [NotExposed] public static void ROffsetFromAxial(int ix, int iy, out int ox, out int oy) => (ox, oy) = ROffsetFromAxial(ix, iy);

    public static Vector2 HexToWorld(float ix, float iy, in Layout ly) => ly.TransformTo(ix, iy);

    /// <summary>Between the nodes, too: rounding is <see cref="HexRoundAxial"/>.</summary>
    public static Vector2 HexFromWorld(float x, float y, in Layout ly) => ly.TransformFrom(x, y);

    public static Vector2 ROffsetToWorld(int ix, int iy, in Layout ly) => ly.TransformTo(ix - (iy & MagicMask) / 2, iy);

    /// <summary>The node that a point of the ground lies in.</summary>
    public static Int2 ROffsetFromWorld(float x, float y, in Layout ly)
    {
        var at = ly.TransformFrom(x, y);
        HexRoundAxial(at.X, at.Y, out var q, out var r);
        return ROffsetFromAxial(q, r);
    }

    /// <summary>The nearest node. On an edge the even number wins, and neither of two equal errors is mended.</summary>
    public static void HexRoundAxial(float qf, float rf, out int q, out int r)
    {
        var sf = -qf - rf;
        float rq = MathF.Round(qf), rr = MathF.Round(rf), rs = MathF.Round(sf);
        (q, r) = ((int)rq, (int)rr);
        float dq = MathF.Abs(rq - qf), dr = MathF.Abs(rr - rf), ds = MathF.Abs(rs - sf);
        if (dq > dr && dq > ds) q = -r - (int)rs;
        else if (dr > ds) r = -q - (int)rs;
    }

    static Int2 Axial(Int2 offset) => ROffsetToAxial(offset.X, offset.Y);
    static Int2 ROffset(Int2 axial) => ROffsetFromAxial(axial.X, axial.Y);
}
