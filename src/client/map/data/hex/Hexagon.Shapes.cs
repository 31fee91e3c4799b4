namespace Trelm.Map;

// Corners and sizes of nodes on the ground, and rotation and reflection of node coordinates.
public static partial class Hexagon
{
    /// <summary>Returns a corner of a hexagon. The corners are numbered clockwise from the upper right.</summary>
    public static Vector3 GetHexCorner(Vector3 center, float outterRadius, int idx) =>
        center + new Vector3(CornerOffset[idx].X, 0f, CornerOffset[idx].Y) * outterRadius;

    /// <inheritdoc cref="GetHexCorner(Vector3, float, int)"/>
    public static Vector2 GetHexCorner(Vector2 center, float outterRadius, int idx) => center + CornerOffset[idx] * outterRadius;

    /// <summary>
    /// Writes the six corners to the array, starting at an index and as far as the array has room. Also returns the array, because arrays
    /// from scripts are passed as copies.
    /// </summary>
    public static Vector3[] GetHexCorners(Vector3 center, float outterRadius, Vector3[] corners, int offset)
    {
        var count = Math.Min(CornerOffset.Length, corners.Length - offset);
        for (var i = 0; i < count; i++) corners[offset + i] = GetHexCorner(center, outterRadius, i);
        return corners;
    }

    /// <summary>Returns the size of the ground that a grid of nodes covers.</summary>
    public static Vector2 CalculateSize(int nodeW, int nodeH, float innerR, float outerR)
    {
        // Every second row is shifted by half a node, and rows overlap by half the outer radius.
        var shiftOfOddRows = nodeH >= 2 ? innerR : 0f;
        var tipOfLastRow = nodeH >= 1 ? outerR * 0.5f : 0f;
        return new(nodeW * (innerR + innerR) + shiftOfOddRows, nodeH * (outerR * 1.5f) + tipOfLastRow);
    }

    /// <summary>
    /// Returns the distance from the centre of a node to the outer edge of the nodes that are <paramref name="radius"/> steps away.
    /// </summary>
    public static float CalculateRadius(int radius, float innerR) => (radius * 2 + 1) * innerR;

    /// <summary>Rotates a node by 60 degrees around node (0, 0).</summary>
    public static Int2 RotateAxial(Int2 p, bool clockwise) => clockwise ? new(p.X + p.Y, -p.X) : new(-p.Y, p.X + p.Y);

    /// <summary>Rotates a node by 60 degrees around node (0, 0), the given number of times.</summary>
    public static Int2 GetROffsetRotate(Int2 offset, int times, bool clockwise) => ToROffset(Rotate(ToAxial(offset), times, clockwise));

    /// <summary>Rotates an offset as <see cref="GetROffsetRotate"/> does, and returns the node at this offset from the pivot.</summary>
    public static Int2 GetROffsetRotateAroundPivot(Int2 pivot, Int2 offset, int times, bool clockwise) =>
        ToROffset(ToAxial(pivot) + Rotate(ToAxial(offset), times, clockwise));

    /// <summary>Returns the node at an offset from the pivot.</summary>
    /// <param name="offset">
    /// The offset in columns and rows, as it is counted from node (0, 0). The same steps are then made from the pivot. Odd rows are shifted
    /// by half a node, so the column can differ by one there: the offset (0, 1) leads from node (0, 1) to node (1, 2).
    /// </param>
    public static Int2 GetROffsetFromPivotAndOffset(Int2 pivot, Int2 offset) => ToROffset(ToAxial(pivot) + ToAxial(offset));

    /// <summary>Returns the node on the opposite side of a centre, at the same distance.</summary>
    public static Int2 ReflectAxial(Int2 center, Int2 p) => center * 2 - p;

    /// <inheritdoc cref="ReflectAxial"/>
    public static Int2 ReflectROffset(Int2 center, Int2 p) => ToROffset(ReflectAxial(ToAxial(center), ToAxial(p)));

    static Int2 Rotate(Int2 p, int times, bool clockwise)
    {
        for (var i = 0; i < times; i++) p = RotateAxial(p, clockwise);
        return p;
    }
}
