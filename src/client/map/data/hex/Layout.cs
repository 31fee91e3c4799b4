namespace Trelm.Map;

/// <summary>Converts between the nodes of a hexagon grid and positions on the ground.</summary>
/// <param name="tileSize">Distance from the centre of a hexagon to its corners.</param>
/// <param name="coordinateScale">Additional factor for this distance. All maps use 1.</param>
/// <param name="to">Matrix from axial coordinates (see <see cref="Hexagon"/>) to positions on the ground for an outer radius of 1.</param>
/// <param name="from">Inverse of this matrix.</param>
public struct Layout(Vector2 origin, float tileSize, float coordinateScale, Matrix2x2 to, Matrix2x2 from)
{
    /// <summary>Position of the centre of node (0, 0).</summary>
    public Vector2 origin = origin;

    /// <summary>Matrix from axial coordinates of nodes to positions on the ground, relative to <see cref="origin"/>.</summary>
    public Matrix2x2 m0 = Scaled(to, tileSize * coordinateScale);

    /// <summary>Matrix from positions on the ground, relative to <see cref="origin"/>, to axial coordinates of nodes.</summary>
    public Matrix2x2 m1 = Scaled(from, 1f / (tileSize * coordinateScale));

    public readonly Vector2 TransformTo(float x, float y) => m0.Transform(x, y) + origin;

    /// <summary>Converts a position on the ground to axial coordinates with fractions.</summary>
    public readonly Vector2 TransformFrom(float x, float y) => m1.Transform(x - origin.X, y - origin.Y);

    static Matrix2x2 Scaled(Matrix2x2 m, float scale) => new(m.m00, m.m01, m.m10, m.m11, scale);
}
