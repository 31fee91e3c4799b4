namespace Trelm.Engine;

/// <summary>The space that a camera can see, as six planes. Their normals point inwards.</summary>
public readonly struct Frustum
{
    readonly Vector4 left, right, bottom, top, near, far;

    /// <param name="viewProjection">The camera's projection matrix multiplied by its world-to-camera matrix.</param>
    public Frustum(in Matrix viewProjection)
    {
        Vector4 x = viewProjection.GetRow(0), y = viewProjection.GetRow(1), z = viewProjection.GetRow(2), w = viewProjection.GetRow(3);
        (left, right, bottom, top, near, far) = (w + x, w - x, w + y, w - y, w + z, w - z);
    }

    /// <summary>Returns false when the box is certainly not visible. Boxes just outside of a corner may count as visible.</summary>
    public bool Sees(in Bounds box) =>
        IsInside(left, box) && IsInside(right, box) && IsInside(bottom, box) && IsInside(top, box) && IsInside(near, box) && IsInside(far, box);

    static bool IsInside(Vector4 plane, in Bounds box)
    {
        var normal = new Vector3(plane.X, plane.Y, plane.Z);
        return Vector3.Dot(normal, box.Center) + plane.W + Vector3.Dot(Vector3.Abs(normal), box.Extents) >= 0f;
    }
}
