using System.Runtime.InteropServices;

namespace Trelm.Foundation;

// A point can lie exactly on an edge, or two shapes can just touch. Callers rely on the result of each method in these cases, so keep the
// results as they are.
public static partial class MathUtils
{
    /// <summary>Returns the squared distance between two points.</summary>
    public static float LengthSquare(Vector3 lhs, Vector3 rhs) => Vector3.DistanceSquared(lhs, rhs);

    /// <summary>Returns the squared distance between two points on the ground, ignoring their heights.</summary>
    public static float LengthSquareXZ(Vector3 lhs, Vector3 rhs)
    {
        var x = lhs.X - rhs.X;
        var z = lhs.Z - rhs.Z;
        return x * x + z * z;
    }

    /// <summary>Returns the distance from a point to the nearest point of a segment.</summary>
    public static float PointToSegment(Vector2 p, Vector2 p0, Vector2 p1)
    {
        var segment = p1 - p0;
        var lengthSquared = Vector2.Dot(segment, segment);
        var nearest = p0;
        var hasLength = !Equal(lengthSquared, 0f, 0.001f);
        if (hasLength) nearest += segment * Maths.Clamp01(Vector2.Dot(p - p0, segment) / lengthSquared);
        return Vector2.Distance(p, nearest);
    }

    /// <summary>
    /// Returns the distance from a point to the nearest edge of a polygon, or 0 if the polygon is empty. With <paramref name="loop"/>, the
    /// polygon also has an edge from its last point back to the first.
    /// </summary>
    public static float PointToPolygon(Vector2 p, List<Vector2> polygon, bool loop)
    {
        if (polygon.Count == 0) return 0f;
        if (polygon.Count == 1) return Vector2.Distance(p, polygon[0]);

        var distance = float.MaxValue;
        for (var i = 1; i < polygon.Count; i++) distance = MathF.Min(distance, PointToSegment(p, polygon[i - 1], polygon[i]));

        var hasClosingEdge = loop && polygon.Count >= 3;
        if (hasClosingEdge) distance = MathF.Min(distance, PointToSegment(p, polygon[^1], polygon[0]));
        return distance;
    }

    /// <summary>Returns true when a point is inside a circle or on its edge.</summary>
    public static bool PointInCircle(Vector2 center, float radius, Vector2 p) => Vector2.Distance(p, center) <= radius;

    /// <summary>
    /// Returns true when a point is inside a rotated box or on its edge. The angle is in degrees, counter-clockwise around the centre of
    /// the box.
    /// </summary>
    public static bool PointInOBB(Vector2 center, Vector2 size, float angle, Vector2 p)
    {
        var pointInBoxSpace = Rot(p - center, -angle);
        var halfSize = size / 2f;
        return PointInAABB(-halfSize, halfSize, pointInBoxSpace);
    }

    /// <summary>Returns true when a point is inside a box. Points on the edge count as inside, unless the edge is excluded.</summary>
    public static bool PointInAABB(Vector2 min, Vector2 max, float x, float y, bool excludeEdge = false) => excludeEdge
        ? min.X < x && x < max.X && min.Y < y && y < max.Y
        : min.X <= x && x <= max.X && min.Y <= y && y <= max.Y;

    /// <summary>Returns true when a point is inside a box or on its edge.</summary>
    public static bool PointInAABB(Vector2 min, Vector2 max, Vector2 p) => PointInAABB(min, max, p.X, p.Y);

    /// <summary>
    /// Returns true when a point on the ground is inside a 3D box seen from above. Here y is the point's z coordinate in the world.
    /// </summary>
    public static bool PointInAABB(Vector3 min, Vector3 max, float x, float y, bool excludeEdge = false) =>
        PointInAABB(min.XZ(), max.XZ(), x, y, excludeEdge);

    /// <summary>Returns true when a cell lies in a rectangle of cells. Both corners belong to the rectangle.</summary>
    public static bool PointInAABB(Int2 min, Int2 max, int x, int y) => min.X <= x && x <= max.X && min.Y <= y && y <= max.Y;

    /// <summary>
    /// Returns true when a cell lies in a rectangle of cells. The lower corner belongs to the rectangle, the upper one does not.
    /// </summary>
    public static bool IsWithinRange(Int2 coord, Int2 min, Int2 max) =>
        min.X <= coord.X && coord.X < max.X && min.Y <= coord.Y && coord.Y < max.Y;

    /// <summary>Returns true when a point is inside a polygon. For a point exactly on an edge, both results are possible.</summary>
    public static bool PointInPolygon(Vector2 p, List<Vector2> polygons)
    {
        // Count the edges to the right of the point that a horizontal line through the point crosses. The point is inside if their number
        // is odd.
        var inside = false;
        var points = CollectionsMarshal.AsSpan(polygons);
        for (int i = 0, previous = points.Length - 1; i < points.Length; previous = i++)
        {
            var a = points[i];
            var b = points[previous];
            var crossesHeightOfPoint = (a.Y > p.Y) != (b.Y > p.Y);
            if (!crossesHeightOfPoint) continue;
            var crossingX = a.X + (p.Y - a.Y) * (b.X - a.X) / (b.Y - a.Y);
            if (p.X < crossingX) inside = !inside;
        }
        return inside;
    }

    /// <summary>
    /// Returns true when all corners of <paramref name="b"/> are inside <paramref name="a"/>. Edges of <paramref name="b"/> can still be
    /// partly outside.
    /// </summary>
    public static bool PolygonContainPolygon(List<Vector2> a, List<Vector2> b)
    {
        foreach (var point in b)
            if (!PointInPolygon(point, a)) return false;
        return true;
    }

    /// <summary>
    /// Returns -1 if two boxes are apart, 1 if the left one contains the right one, and 0 otherwise. Boxes that touch are not apart.
    /// </summary>
    public static int AABBIntersect(Vector2 lmin, Vector2 lmax, Vector2 rmin, Vector2 rmax)
    {
        var areApart = lmin.X > rmax.X || lmax.X < rmin.X || lmin.Y > rmax.Y || lmax.Y < rmin.Y;
        if (areApart) return -1;
        var leftContainsRight = lmin.X <= rmin.X && lmin.Y <= rmin.Y && lmax.X >= rmax.X && lmax.Y >= rmax.Y;
        return leftContainsRight ? 1 : 0;
    }

    /// <inheritdoc cref="AABBIntersect(Vector2, Vector2, Vector2, Vector2)"/>
    public static int AABBIntersect(Int2 lmin, Int2 lmax, Int2 rmin, Int2 rmax)
    {
        var areApart = lmin.X > rmax.X || lmax.X < rmin.X || lmin.Y > rmax.Y || lmax.Y < rmin.Y;
        if (areApart) return -1;
        var leftContainsRight = lmin.X <= rmin.X && lmin.Y <= rmin.Y && lmax.X >= rmax.X && lmax.Y >= rmax.Y;
        return leftContainsRight ? 1 : 0;
    }

    /// <summary>Returns true when two circles overlap. Circles that only touch do not.</summary>
    public static bool CircleOverlapCircle(Vector2 p0, float r0, Vector2 p1, float r1) => Vector2.Distance(p0, p1) < r0 + r1;

    /// <summary>Returns true when a circle overlaps a box. A circle that only touches the box does not overlap it.</summary>
    public static bool CircleOverlapAABB(Vector2 p, float radius, Vector2 min, Vector2 max)
    {
        var center = (min + max) / 2f;
        var halfSize = max - center;
        var distanceToBox = Vector2.Max(Vector2.Abs(p - center) - halfSize, Vector2.Zero);
        return distanceToBox.X * distanceToBox.X + distanceToBox.Y * distanceToBox.Y < radius * radius;
    }

    /// <summary>Calculates the common part of two rectangles. Returns false and leaves the results unchanged if they are apart.</summary>
    public static bool GetOverlapped(Int2 minA, Int2 maxA, Int2 minB, Int2 maxB, ref Int2 resultMin, ref Int2 resultMax)
    {
        if (AABBIntersect(minA, maxA, minB, maxB) < 0) return false;
        resultMin = Int2.Max(minA, minB);
        resultMax = Int2.Min(maxA, maxB);
        return true;
    }

    /// <inheritdoc cref="GetOverlapped(Int2, Int2, Int2, Int2, ref Int2, ref Int2)"/>
    public static bool GetOverlapped(Vector2 minA, Vector2 maxA, Vector2 minB, Vector2 maxB, ref Vector2 resultMin, ref Vector2 resultMax)
    {
        if (AABBIntersect(minA, maxA, minB, maxB) < 0) return false;
        resultMin = Vector2.Max(minA, minB);
        resultMax = Vector2.Min(maxA, maxB);
        return true;
    }

    /// <summary>Calculates the bounding box of the points. Leaves the corners unchanged if there are no points.</summary>
    public static void CalculateBounds(List<Vector2> polygons, ref Vector2 min, ref Vector2 max)
    {
        if (polygons.Count == 0) return;
        min = polygons[0];
        max = polygons[0];
        foreach (var point in polygons)
        {
            min = Vector2.Min(min, point);
            max = Vector2.Max(max, point);
        }
    }

    /// <summary>
    /// Returns the index of the lowest point, or the rightmost of several lowest ones. The polygon is always convex at this point.
    /// </summary>
    public static int FindLR(List<Vector2> poly)
    {
        var lowest = 0;
        for (var i = 1; i < poly.Count; i++)
        {
            var isLower = poly[i].Y < poly[lowest].Y;
            var isFartherRight = poly[i].Y == poly[lowest].Y && poly[i].X > poly[lowest].X;
            if (isLower || isFartherRight) lowest = i;
        }
        return lowest;
    }

    /// <summary>
    /// Returns the direction in which the corners of a polygon are ordered: 1 for counter-clockwise, -1 for clockwise. It is measured at
    /// the corner <paramref name="mi"/>, where the polygon has to be convex; -1 lets the method find such a corner. Returns 0 if the
    /// polygon is straight at this corner.
    /// </summary>
    public static int CCW(List<Vector2> poly, int mi = -1)
    {
        if (mi == -1) mi = FindLR(poly);
        var count = poly.Count;
        var previous = poly[(mi + count - 1) % count];
        var corner = poly[mi];
        var next = poly[(mi + 1) % count];
        // This is twice the area of the triangle between the three corners. It is positive if they are in counter-clockwise order.
        var signedArea = previous.X * corner.Y - previous.Y * corner.X
            + previous.Y * next.X - previous.X * next.Y
            + corner.X * next.Y - corner.Y * next.X;
        if (signedArea > 0f) return 1;
        return signedArea < 0f ? -1 : 0;
    }

    /// <summary>
    /// Returns true when <paramref name="p0"/> is on the left side of the line through <paramref name="p"/> in direction
    /// <paramref name="v"/>, or on the line itself.
    /// </summary>
    public static bool IsPointLeft(Vector2 p, Vector2 v, Vector2 p0) => v.X * (p0.Y - p.Y) - v.Y * (p0.X - p.X) >= 0f;

    /// <summary>Returns the cross product of two vectors. It is positive if the second one points to the left of the first.</summary>
    public static float Cross(Vector2 v, Vector2 r) => v.X * r.Y - v.Y * r.X;

    /// <summary>Returns the vector rotated by 90 degrees to the left.</summary>
    public static Vector2 Perpendicular(Vector2 v) => new(-v.Y, v.X);

    /// <summary>Rotates a vector counter-clockwise by an angle in degrees.</summary>
    public static Vector2 Rot(Vector2 v, float deg)
    {
        var (sin, cos) = MathF.SinCos(deg * Maths.DegToRad);
        return new(v.X * cos - v.Y * sin, v.X * sin + v.Y * cos);
    }

    /// <summary>
    /// Describes a point relative to a triangle: returns the barycentric weights of the corners v1 and v2. The weight of v3 is what is
    /// missing to a sum of 1.
    /// </summary>
    public static Vector2 GetBarycentric(Vector2 v1, Vector2 v2, Vector2 v3, Vector2 p)
    {
        var toV1 = v1 - v3;
        var toV2 = v2 - v3;
        var toPoint = p - v3;
        var scale = 1f / (toV2.Y * toV1.X - toV2.X * toV1.Y);
        var weight1 = (toV2.Y * toPoint.X - toV2.X * toPoint.Y) * scale;
        var weight2 = (toV1.X * toPoint.Y - toV1.Y * toPoint.X) * scale;
        return new(weight1, weight2);
    }

    /// <summary>Multiplies two vectors component by component.</summary>
    public static Vector2 CompMul(Vector2 lhs, Vector2 rhs) => lhs * rhs;
    public static Vector3 CompMul(Vector3 lhs, Vector3 rhs) => lhs * rhs;
    public static Vector2 CompDiv(Vector2 lhs, Vector2 rhs) => lhs / rhs;
    public static Vector3 CompDiv(Vector3 lhs, Vector3 rhs) => lhs / rhs;
    public static Vector2 CompAdd(Vector2 lhs, float f) => lhs + new Vector2(f);
    public static Vector2 CompSub(Vector2 lhs, float f) => lhs - new Vector2(f);

    public static Vector3 ExtractPosition(in Matrix matrix) => matrix.Translation;
    public static Vector3 ExtractScale(in Matrix matrix) => new(matrix.Column0.Length(), matrix.Column1.Length(), matrix.Column2.Length());
    public static Quaternion ExtractRotation(in Matrix matrix) => matrix.Rotation;
}
