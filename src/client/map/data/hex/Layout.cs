namespace Trelm.Map;

/// <summary>Where the nodes of a grid lie on the ground.</summary>
/// <param name="to">From axial coordinates to a world of outer radius 1.</param>
/// <param name="from">The way back.</param>
public struct Layout(Vector2 origin, float tileSize, float coordinateScale, Matrix2x2 to, Matrix2x2 from)
{
    /// <summary>The centre of node (0, 0).</summary>
    public Vector2 origin = origin;

    /// <summary>From axial coordinates to the ground, and back.</summary>
    public Matrix2x2 m0 = Scaled(to, tileSize * coordinateScale), m1 = Scaled(from, 1f / (tileSize * coordinateScale));

    public readonly Vector2 TransformTo(float x, float y) => m0.Transform(x, y) + origin;

    /// <summary>Between the nodes, too.</summary>
    public readonly Vector2 TransformFrom(float x, float y) => m1.Transform(x - origin.X, y - origin.Y);

    static Matrix2x2 Scaled(Matrix2x2 m, float scale) => new(m.m00, m.m01, m.m10, m.m11, scale);
}
