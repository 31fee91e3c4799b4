namespace Trelm.Engine;

/// <summary>The six planes around what a camera sees; their normals point inwards.</summary>
public readonly struct Frustum
{
    readonly Vector4 left, right, bottom, top, near, far;

    /// <param name="viewProjection">Projection times world to camera.</param>
    public Frustum(in Matrix viewProjection)
    {
        Vector4 x = viewProjection.GetRow(0), y = viewProjection.GetRow(1), z = viewProjection.GetRow(2), w = viewProjection.GetRow(3);
        (left, right, bottom, top, near, far) = (w + x, w - x, w + y, w - y, w + z, w - z);
    }

    /// <summary>False only where the box is surely out of sight.</summary>
    public bool Sees(in Bounds box) =>
        IsInside(left, box) && IsInside(right, box) && IsInside(bottom, box) && IsInside(top, box) && IsInside(near, box) && IsInside(far, box);

    static bool IsInside(Vector4 plane, in Bounds box)
    {
        var normal = new Vector3(plane.X, plane.Y, plane.Z);
        return Vector3.Dot(normal, box.Center) + plane.W + Vector3.Dot(Vector3.Abs(normal), box.Extents) >= 0f;
    }
}
