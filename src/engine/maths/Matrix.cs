using System.Diagnostics.CodeAnalysis;

namespace Trelm.Engine;

/// <summary>A 4x4 matrix that is multiplied with column vectors. It is stored by columns, as the graphics card reads it.</summary>
public struct Matrix : IEquatable<Matrix>
{
    public Vector4 Column0, Column1, Column2, Column3;

    public Matrix(Vector4 column0, Vector4 column1, Vector4 column2, Vector4 column3) =>
        (Column0, Column1, Column2, Column3) = (column0, column1, column2, column3);

    public static Matrix Identity => new(Vector4.UnitX, Vector4.UnitY, Vector4.UnitZ, Vector4.UnitW);

    public float this[int row, int column]
    {
        readonly get => GetColumn(column)[row];
        [UnscopedRef]
        set => RefColumn(column)[row] = value;
    }

    public readonly Vector4 GetColumn(int column) => column switch
    {
        0 => Column0, 1 => Column1, 2 => Column2, 3 => Column3,
        _ => throw new ArgumentOutOfRangeException(nameof(column)),
    };

    public readonly Vector4 GetRow(int row) => new(Column0[row], Column1[row], Column2[row], Column3[row]);

    /// <summary>The position to which the matrix moves the origin.</summary>
    public readonly Vector3 Translation => new(Column3.X, Column3.Y, Column3.Z);

    /// <summary>The factors by which the matrix scales each axis, always positive.</summary>
    public readonly Vector3 Scale => new(Xyz(Column0).Length(), Xyz(Column1).Length(), Xyz(Column2).Length());

    /// <summary>The rotation that the matrix contains.</summary>
    public readonly Quaternion Rotation => Engine.Rotation.Look(Xyz(Column2), Xyz(Column1));

    /// <summary>
    /// True when the matrix mirrors objects, as a negative scale on one axis does. The corners of their triangles then run in the opposite
    /// order.
    /// </summary>
    public readonly bool IsMirrored => Vector3.Dot(Vector3.Cross(Xyz(Column0), Xyz(Column1)), Xyz(Column2)) < 0f;

    /// <summary>
    /// Returns the matrix that converts from the space of an object to world space: it scales, then rotates, then translates.
    /// </summary>
    public static Matrix Place(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        // The usual conversion of a unit quaternion to a matrix, whose columns are then scaled.
        float x2 = rotation.X * 2f, y2 = rotation.Y * 2f, z2 = rotation.Z * 2f;
        float xx = rotation.X * x2, yy = rotation.Y * y2, zz = rotation.Z * z2;
        float xy = rotation.X * y2, xz = rotation.X * z2, yz = rotation.Y * z2;
        float wx = rotation.W * x2, wy = rotation.W * y2, wz = rotation.W * z2;
        return new(
            new Vector4(1f - (yy + zz), xy + wz, xz - wy, 0f) * scale.X,
            new Vector4(xy - wz, 1f - (xx + zz), yz + wx, 0f) * scale.Y,
            new Vector4(xz + wy, yz - wx, 1f - (xx + yy), 0f) * scale.Z,
            new Vector4(position, 1f));
    }

    public static Matrix Translate(Vector3 offset) =>
        new(Vector4.UnitX, Vector4.UnitY, Vector4.UnitZ, new Vector4(offset, 1f));

    public static Matrix Scaling(Vector3 scale) =>
        new(new(scale.X, 0f, 0f, 0f), new(0f, scale.Y, 0f, 0f), new(0f, 0f, scale.Z, 0f), Vector4.UnitW);

    /// <summary>
    /// Returns a perspective projection for a view that looks along -z. Its clip space goes from -w to w on all axes. The field of view is
    /// vertical, in degrees.
    /// </summary>
    public static Matrix Perspective(float fieldOfView, float aspect, float near, float far)
    {
        // The matrix sets w to the distance in front of the camera (-z). Dividing by w then makes distant objects smaller.
        var height = 1f / MathF.Tan(fieldOfView * 0.5f * Maths.DegToRad);
        return new(
            new(height / aspect, 0f, 0f, 0f),
            new(0f, height, 0f, 0f),
            new(0f, 0f, -(far + near) / (far - near), -1f),
            new(0f, 0f, -2f * far * near / (far - near), 0f));
    }

    /// <summary>
    /// Returns a parallel projection for a view that looks along -z. The box between the given limits fills the clip space.
    /// </summary>
    public static Matrix Orthographic(float left, float right, float bottom, float top, float near, float far) => new(
        new(2f / (right - left), 0f, 0f, 0f),
        new(0f, 2f / (top - bottom), 0f, 0f),
        new(0f, 0f, -2f / (far - near), 0f),
        new(-(right + left) / (right - left), -(top + bottom) / (top - bottom), -(far + near) / (far - near), 1f));

    /// <summary>Returns the matrix from world space to the space of a camera, which looks along -z.</summary>
    public static Matrix View(Vector3 position, Quaternion rotation)
    {
        var view = Place(Vector3.Zero, Quaternion.Conjugate(rotation), Vector3.One) * Translate(-position);
        // Objects look along +z, but the space of a camera has the opposite z axis.
        return Scaling(new(1f, 1f, -1f)) * view;
    }

    public static Matrix operator *(in Matrix a, in Matrix b) => new(a * b.Column0, a * b.Column1, a * b.Column2, a * b.Column3);

    public static Vector4 operator *(in Matrix m, Vector4 v) =>
        m.Column0 * v.X + m.Column1 * v.Y + m.Column2 * v.Z + m.Column3 * v.W;

    /// <summary>Transforms a point by a matrix without projection, whose fourth row is (0, 0, 0, 1).</summary>
    public readonly Vector3 Point(Vector3 p) => Xyz(Column0 * p.X + Column1 * p.Y + Column2 * p.Z + Column3);

    /// <summary>Transforms a direction, which leaves out the translation.</summary>
    public readonly Vector3 Direction(Vector3 d) => Xyz(Column0 * d.X + Column1 * d.Y + Column2 * d.Z);

    /// <summary>Transforms a point by a matrix with projection, and divides the result by w.</summary>
    public readonly Vector3 Project(Vector3 p)
    {
        var v = this * new Vector4(p, 1f);
        return v.W == 0f ? Vector3.Zero : Xyz(v) / v.W;
    }

    /// <summary>Returns the inverse matrix, or a matrix of zeros when there is none.</summary>
    public readonly Matrix Inverse() =>
        Matrix4x4.Invert(ToRowVectorForm(), out var inverse) ? FromRowVectorForm(inverse) : default;

    /// <summary>
    /// Returns the .NET matrix that has the same effect. It is multiplied with row vectors, so its rows are the columns of this matrix.
    /// </summary>
    public readonly Matrix4x4 ToRowVectorForm() => new(
        Column0.X, Column0.Y, Column0.Z, Column0.W, Column1.X, Column1.Y, Column1.Z, Column1.W,
        Column2.X, Column2.Y, Column2.Z, Column2.W, Column3.X, Column3.Y, Column3.Z, Column3.W);

    /// <summary>Returns the matrix that has the same effect as a .NET matrix.</summary>
    public static Matrix FromRowVectorForm(in Matrix4x4 m) => new(
        new(m.M11, m.M12, m.M13, m.M14), new(m.M21, m.M22, m.M23, m.M24),
        new(m.M31, m.M32, m.M33, m.M34), new(m.M41, m.M42, m.M43, m.M44));

    public readonly bool Equals(Matrix other) =>
        Column0 == other.Column0 && Column1 == other.Column1 && Column2 == other.Column2 && Column3 == other.Column3;

    public override readonly bool Equals(object? obj) => obj is Matrix other && Equals(other);
    public override readonly int GetHashCode() => HashCode.Combine(Column0, Column1, Column2, Column3);

    public override readonly string ToString() => $"[{GetRow(0)} {GetRow(1)} {GetRow(2)} {GetRow(3)}]";

    static Vector3 Xyz(Vector4 v) => new(v.X, v.Y, v.Z);

    /// <summary>Returns a reference to a column, for changing it.</summary>
    [UnscopedRef]
    ref Vector4 RefColumn(int column)
    {
        switch (column)
        {
            case 0: return ref Column0;
            case 1: return ref Column1;
            case 2: return ref Column2;
            case 3: return ref Column3;
            default: throw new ArgumentOutOfRangeException(nameof(column));
        }
    }
}
