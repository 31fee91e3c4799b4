namespace Trelm.Map;

/// <summary>
/// A matrix that rotates and scales vectors on the ground. Vectors are multiplied as columns, on the right side of the matrix.
/// </summary>
public struct Matrix2x2(float a0, float a1, float b0, float b1, float scale)
{
    public float m00 = a0 * scale, m01 = a1 * scale;
    public float m10 = b0 * scale, m11 = b1 * scale;

    public readonly Vector2 Transform(float x, float y) => new(m00 * x + m01 * y, m10 * x + m11 * y);
    public readonly Vector2 Transform(Vector2 v) => Transform(v.X, v.Y);
    public readonly void Transform(float x, float y, out float ox, out float oy)
    {
        ox = m00 * x + m01 * y;
        oy = m10 * x + m11 * y;
    }

    public void Scale(float factor) => this = new(m00, m01, m10, m11, factor);

    /// <summary>Returns the elements row by row, as shaders and scripts expect them.</summary>
    public readonly Vector4 ToVector() => new(m00, m01, m10, m11);
}
