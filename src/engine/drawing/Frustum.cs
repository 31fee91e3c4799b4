namespace Trelm.Engine;

/// <summary>The space that a camera can see, as six planes. Their normals point inwards.</summary>
public readonly struct Frustum
{
    /// <summary>
    /// The normal (x, y, z) and constant (w) of each plane. For a point, dot(normal, point) + w is 0 on the plane and positive inside.
    /// </summary>
    readonly Vector4 left, right, bottom, top, near, far;

    /// <summary>Computes the planes of the space that a camera can see.</summary>
    /// <param name="viewProjection">The camera's projection matrix multiplied by its world-to-camera matrix.</param>
    public Frustum(in Matrix viewProjection)
    {
        var x = viewProjection.GetRow(0);
        var y = viewProjection.GetRow(1);
        var z = viewProjection.GetRow(2);
        var w = viewProjection.GetRow(3);
        // In clip space, visible points have x, y and z between -w and w. So a point is inside of the left plane when w + x is not
        // negative, and inside of the right plane when w - x is not negative.
        (left, right) = (w + x, w - x);
        (bottom, top) = (w + y, w - y);
        (near, far) = (w + z, w - z);
    }

    /// <summary>Returns false when the box is certainly not visible. Boxes just outside of a corner may count as visible.</summary>
    public bool Sees(in Bounds box) =>
        IsInside(left, box) && IsInside(right, box) && IsInside(bottom, box)
        && IsInside(top, box) && IsInside(near, box) && IsInside(far, box);

    /// <summary>Returns true when at least a part of the box is on the inner side of a plane.</summary>
    static bool IsInside(Vector4 plane, in Bounds box)
    {
        var normal = new Vector3(plane.X, plane.Y, plane.Z);
        var centerDistance = Vector3.Dot(normal, box.Center) + plane.W;
        // How far the box extends from its centre towards the inner side.
        var reach = Vector3.Dot(Vector3.Abs(normal), box.Extents);
        return centerDistance + reach >= 0f;
    }
}
