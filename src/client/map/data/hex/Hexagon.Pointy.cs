namespace Trelm.Map;

// The lattice of all centres and corners: a point is a centre where x - y is a multiple of 3, else a corner.
public static partial class Hexagon
{
    /// <summary>The lattice point of a node's centre.</summary>
    public static Int2 ROffsetToPointy(int ix, int iy) => new(2 * ix + (iy & 1), iy + (iy & MagicMask) / 2 - ix);

    /// <summary>The node of a centre.</summary>
    public static Int2 ROffsetFromPointy(int ix, int iy)
    {
        var x = (ix & MagicMask) / 2;
        var t = iy + x;
        var odd = t % 3 != 0 ? 1 : 0;
        return new(x, odd + 2 * (t - odd) / 3);
    }

    [NotExposed] public static void ROffsetToPointy(int ix, int iy, out int ox, out int oy) => (ox, oy) = ROffsetToPointy(ix, iy);
    [NotExposed] public static void ROffsetFromPointy(int ix, int iy, out int ox, out int oy) => (ox, oy) = ROffsetFromPointy(ix, iy);

    /// <summary>The lattice point nearest to a place given on the slanted axes.</summary>
    public static void HexRoundPointy(float qf, float rf, out int q, out int r)
    {
        var at = AxialPointy[0].Transform(qf, rf);
        HexRoundAxial(at.X, at.Y, out q, out r);
    }

    /// <summary>The centre or corner nearest to a point of the ground.</summary>
    public static Int2 PointyFromWorld(float x, float y, in Layout ly)
    {
        var at = ly.TransformFrom(x, y);
        HexRoundPointy(at.X, at.Y, out var q, out var r);
        return new(q, r);
    }

    public static Vector2 PointyToWorld(int ix, int iy, in Layout ly)
    {
        var at = AxialPointy[1].Transform(ix, iy);
        return ly.TransformTo(at.X, at.Y);
    }
}
