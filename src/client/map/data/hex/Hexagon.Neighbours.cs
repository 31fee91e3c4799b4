namespace Trelm.Map;

// Neighbours of a node, nodes within a distance, and nodes on a line. Map files and scripts rely on the order of the results.
public static partial class Hexagon
{
    /// <summary>Number of directions in which a node has a neighbour, and so the number of its sides.</summary>
    internal const int DirectionCount = (int)Direction.Types;

    /// <summary>Returns the neighbour of a node in one of the six directions.</summary>
    public static Int2 GetNeighbourROffset(int ix, int iy, int dir) => new Int2(ix, iy) + DirectionsROffset[iy & 1][dir];

    /// <summary>Returns the node at a distance in one of the six directions.</summary>
    public static Int2 GetNeighbourROffset(int ix, int iy, int dir, int dist) =>
        ToROffset(ROffsetToAxial(ix, iy) + DirectionsAxial[dir] * dist);

    /// <summary>Returns the nearest node in the direction of one of the six corners. It is two steps away.</summary>
    /// <param name="dir">Index of the corner, clockwise from the upper right.</param>
    public static Int2 GetNeighbourROffsetAniso(int ix, int iy, int dir) => new Int2(ix, iy) + DirectionsROffsetAniso[iy & 1][dir];

    /// <summary>Returns a node in the direction of one of the six corners.</summary>
    /// <param name="dir">Index of the corner, clockwise from the upper right.</param>
    /// <param name="dist">1 for the nearest node in this direction, 2 for the one behind it, and so on.</param>
    public static Int2 GetNeighbourROffsetAniso(int ix, int iy, int dir, int dist) =>
        ToROffset(ROffsetToAxial(ix, iy) + DirectionsAxialAniso[dir] * dist);

    public static Int2 GetNeighbourAxial(int ix, int iy, int dir, int dist) => new Int2(ix, iy) + DirectionsAxial[dir] * dist;

    /// <inheritdoc cref="GetNeighbourROffsetAniso(int, int, int, int)"/>
    public static Int2 GetNeighbourAxialAniso(int ix, int iy, int dir, int dist) => new Int2(ix, iy) + DirectionsAxialAniso[dir] * dist;

    /// <summary>Returns the number of nodes that are exactly at a distance from a node.</summary>
    public static int GetNeighbourCount(int distance) => 6 * distance;

    /// <summary>
    /// Returns the number of nodes within a distance of a node, including the node itself: 1 + 6 + 12 + ... + 6 * distance.
    /// </summary>
    public static int GetRangeCount(int distance) => 3 * distance * (distance + 1) + 1;

    /// <summary>Enumerates the nodes that are exactly at a distance from a node, clockwise from the one in the west.</summary>
    public static IEnumerable<Int2> GetNeighbourAxialIter(int ix, int iy, int distance)
    {
        if (distance <= 0) yield break;

        // Start in the west, and follow the six edges of the ring. The first edge leads to the north-east, which is the first of the six
        // directions.
        var current = GetNeighbourAxial(ix, iy, (int)Direction.West, distance);
        for (var dir = (int)Direction.NorthEast; dir < DirectionCount; dir++)
            for (var i = 0; i < distance; i++)
            {
                yield return current;
                current += DirectionsAxial[dir];
            }
    }

    /// <inheritdoc cref="GetNeighbourAxialIter"/>
    public static IEnumerable<Int2> GetNeighbourROffsetIter(int ix, int iy, int distance)
    {
        var (q, r) = ROffsetToAxial(ix, iy);
        foreach (var node in GetNeighbourAxialIter(q, r, distance)) yield return ToROffset(node);
    }

    /// <summary>
    /// Fills the list with the nodes that are exactly at a distance from a node. Also returns the list, because lists from scripts are
    /// passed as copies.
    /// </summary>
    public static List<Int2> GetNeighbourROffsetList(int ix, int iy, int distance, List<Int2> results)
    {
        results.Clear();
        if (distance <= 0) return results;

        // Start in the west, and follow the six edges of the ring. The first edge leads to the north-east, which is the first of the six
        // directions.
        var current = GetNeighbourROffset(ix, iy, (int)Direction.West, distance);
        for (var dir = (int)Direction.NorthEast; dir < DirectionCount; dir++)
            for (var i = 0; i < distance; i++)
            {
                results.Add(current);
                current = GetNeighbourROffset(current.X, current.Y, dir);
            }
        return results;
    }

    /// <summary>
    /// Enumerates the nodes within a distance of a node. The order is by ascending axial x, and from top to bottom for the same x.
    /// </summary>
    public static IEnumerable<Int2> GetRangeAxialIter(int ix, int iy, int distance)
    {
        // Each node also has a third coordinate z, with x + y + z = 0. A node is within the distance if none of its offsets dx, dy and dz
        // is greater. So loop over dx and dz, and calculate dy = -dx - dz.
        for (var dx = -distance; dx <= distance; dx++)
            for (var dz = Math.Max(-distance, -dx - distance); dz <= Math.Min(distance, -dx + distance); dz++)
                yield return new(ix + dx, iy - dx - dz);
    }

    /// <inheritdoc cref="GetRangeAxialIter"/>
    public static IEnumerable<Int2> GetRangeROffsetIter(int ix, int iy, int distance)
    {
        var (q, r) = ROffsetToAxial(ix, iy);
        foreach (var node in GetRangeAxialIter(q, r, distance)) yield return ToROffset(node);
    }

    /// <summary>
    /// Fills the list with the nodes within a distance of a node. Also returns the list, because lists from scripts are passed as copies.
    /// </summary>
    public static List<Int2> GetRangeROffsetList(int ix, int iy, int distance, List<Int2> results)
    {
        results.Clear();
        var (q, r) = ROffsetToAxial(ix, iy);

        // Each node also has a third coordinate s, with q + r + s = 0. A node is within the distance if none of its offsets dq, dr and ds
        // is greater. So loop over dq and ds, and calculate dr = -dq - ds.
        for (var dq = -distance; dq <= distance; dq++)
            for (var ds = Math.Max(-distance, -dq - distance); ds <= Math.Min(distance, -dq + distance); ds++)
                results.Add(ROffsetFromAxial(q + dq, r - dq - ds));
        return results;
    }

    /// <summary>Enumerates the nodes on the straight line from a to b, including both.</summary>
    public static IEnumerable<Int2> GetLineAxialIter(Int2 a, Int2 b)
    {
        var stepCount = DistanceAxial(a, b);
        // If both nodes are the same, there is no step. Avoid a division by 0 in this case.
        var step = (Vector2)(b - a) * (stepCount == 0 ? 1f : 1f / stepCount);
        for (var i = 0; i <= stepCount; i++)
        {
            var point = a + step * i;
            HexRoundAxial(point.X, point.Y, out var q, out var r);
            yield return new(q, r);
        }
    }

    /// <inheritdoc cref="GetLineAxialIter"/>
    public static IEnumerable<Int2> GetLineROffsetIter(Int2 a, Int2 b)
    {
        foreach (var node in GetLineAxialIter(ToAxial(a), ToAxial(b))) yield return ToROffset(node);
    }

    /// <summary>
    /// Returns the nodes under a line on the ground, including those at both ends. Only points at intervals of about
    /// <paramref name="step"/> are checked.
    /// </summary>
    public static List<Int2> GetLineROffsetList(Vector2 a, Vector2 b, float step, in Layout ly)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(step);
        // Near a corner, even a very short line can cross a third node between its ends. So always check the point in the middle, too.
        var intervalCount = Math.Max(2, (int)MathF.Round(Vector2.Distance(a, b) / step));
        var interval = (b - a) * (1f / intervalCount);
        var nodes = new List<Int2>();
        for (var i = 0; i <= intervalCount; i++)
        {
            var point = a + interval * i;
            var node = ROffsetFromWorld(point.X, point.Y, ly);
            if (!nodes.Contains(node)) nodes.Add(node);
        }
        return nodes;
    }
}
