namespace Trelm.Map;

// Neighbours, and the nodes around a node or on the way to another. The order is fixed: map files and scripts rely on it.
public static partial class Hexagon
{
    public static Int2 GetNeighbourROffset(int ix, int iy, int dir) => new Int2(ix, iy) + DirectionsROffset[iy & 1][dir];

    /// <summary>So many steps in one direction.</summary>
    public static Int2 GetNeighbourROffset(int ix, int iy, int dir, int dist) => ROffset(ROffsetToAxial(ix, iy) + DirectionsAxial[dir] * dist);

    /// <summary>The next node across a corner.</summary>
    public static Int2 GetNeighbourROffsetAniso(int ix, int iy, int dir) => new Int2(ix, iy) + DirectionsROffsetAniso[iy & 1][dir];

    /// <inheritdoc cref="GetNeighbourROffsetAniso(int, int, int)"/>
    public static Int2 GetNeighbourROffsetAniso(int ix, int iy, int dir, int dist) => ROffset(ROffsetToAxial(ix, iy) + DirectionsAxialAniso[dir] * dist);

    public static Int2 GetNeighbourAxial(int ix, int iy, int dir, int dist) => new Int2(ix, iy) + DirectionsAxial[dir] * dist;

    /// <inheritdoc cref="GetNeighbourROffsetAniso(int, int, int)"/>
    public static Int2 GetNeighbourAxialAniso(int ix, int iy, int dir, int dist) => new Int2(ix, iy) + DirectionsAxialAniso[dir] * dist;

    /// <summary>How many nodes are exactly so far away.</summary>
    public static int GetNeighbourCount(int distance) => 6 * distance;

    /// <summary>How many nodes are at most so far away, with the one in the middle.</summary>
    public static int GetRangeCount(int distance) => 3 * distance * (distance + 1) + 1;

    /// <summary>The ring at a distance, clockwise from its western corner.</summary>
    public static IEnumerable<Int2> GetNeighbourAxialIter(int ix, int iy, int distance)
    {
        if (distance <= 0) yield break;
        var current = GetNeighbourAxial(ix, iy, (int)Direction.West, distance);
        for (var dir = 0; dir < (int)Direction.Types; dir++)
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
        foreach (var node in GetNeighbourAxialIter(q, r, distance)) yield return ROffset(node);
    }

    /// <summary>Fills the list with the ring, and gives it back: scripts hand over a copy.</summary>
    public static List<Int2> GetNeighbourROffsetList(int ix, int iy, int distance, List<Int2> results)
    {
        results.Clear();
        if (distance <= 0) return results;
        var current = GetNeighbourROffset(ix, iy, (int)Direction.West, distance);
        for (var dir = 0; dir < (int)Direction.Types; dir++)
            for (var i = 0; i < distance; i++)
            {
                results.Add(current);
                current = GetNeighbourROffset(current.X, current.Y, dir);
            }
        return results;
    }

    /// <summary>All nodes up to a distance, column by column of the slanted axes, each from its top down.</summary>
    public static IEnumerable<Int2> GetRangeAxialIter(int ix, int iy, int distance)
    {
        for (var dx = -distance; dx <= distance; dx++)
            for (var dy = Math.Max(-distance, -dx - distance); dy <= Math.Min(distance, -dx + distance); dy++)
                yield return new(ix + dx, iy - dx - dy);
    }

    /// <inheritdoc cref="GetRangeAxialIter"/>
    public static IEnumerable<Int2> GetRangeROffsetIter(int ix, int iy, int distance)
    {
        var (q, r) = ROffsetToAxial(ix, iy);
        foreach (var node in GetRangeAxialIter(q, r, distance)) yield return ROffset(node);
    }

    /// <summary>Fills the list with the nodes up to a distance, and gives it back: scripts hand over a copy.</summary>
    public static List<Int2> GetRangeROffsetList(int ix, int iy, int distance, List<Int2> results)
    {
        results.Clear();
        var (q, r) = ROffsetToAxial(ix, iy);
        for (var dx = -distance; dx <= distance; dx++)
            for (var dy = Math.Max(-distance, -dx - distance); dy <= Math.Min(distance, -dx + distance); dy++)
                results.Add(ROffsetFromAxial(q + dx, r - dx - dy));
        return results;
    }

    /// <summary>The nodes on the straight way from a to b, with both.</summary>
    public static IEnumerable<Int2> GetLineAxialIter(Int2 a, Int2 b)
    {
        var steps = DistanceAxial(a, b);
        var step = (Vector2)(b - a) * (steps == 0 ? 1f : 1f / steps);
        for (var i = 0; i <= steps; i++)
        {
            var at = a + step * i;
            HexRoundAxial(at.X, at.Y, out var q, out var r);
            yield return new(q, r);
        }
    }

    /// <inheritdoc cref="GetLineAxialIter"/>
    public static IEnumerable<Int2> GetLineROffsetIter(Int2 a, Int2 b)
    {
        foreach (var node in GetLineAxialIter(Axial(a), Axial(b))) yield return ROffset(node);
    }

    /// <summary>The nodes under a line on the ground, looked for at every step; both ends count.</summary>
    public static List<Int2> GetLineROffsetList(Vector2 a, Vector2 b, float step, in Layout ly)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(step);
        var count = Math.Max(2, (int)MathF.Round(Vector2.Distance(a, b) / step));
        var (part, nodes) = ((b - a) * (1f / count), new List<Int2>());
        for (var i = 0; i <= count; i++)
        {
            var at = a + part * i;
            var node = ROffsetFromWorld(at.X, at.Y, ly);
            if (!nodes.Contains(node)) nodes.Add(node);
        }
        return nodes;
    }
}
