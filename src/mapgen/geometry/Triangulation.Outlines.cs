namespace Trelm.MapGen;

/// <summary>
/// Reads the outlines of the polygon. Where two sides cross or touch, both get a common corner, so that all sides meet only in corners.
/// </summary>
sealed partial class Triangulation
{
    /// <summary>A corner counts as lying on a side when its distance from the side is less than this part of the side's length.</summary>
    const double TouchTolerance = 1e-6;

    /// <summary>Index of the point at each position that was used so far. Corners at the same position share a point.</summary>
    readonly Dictionary<Vector2, int> pointIndices = [];

    /// <summary>Adds the corners and sides of all outlines and holes.</summary>
    void ReadOutlines(Polygon polygon)
    {
        foreach (var (contour, _) in polygon.Contours)
        {
            int[] corners = [.. contour.Select(FindOrAddPoint)];
            for (var i = 0; i < corners.Length; i++)
            {
                int a = corners[i], b = corners[(i + 1) % corners.Length];
                if (a != b) AddSide(a, b);
            }
        }
        var allSides = GetSides();
        foreach (var side in allSides) DivideAtContacts(side, allSides);
    }

    /// <summary>Returns the index of the point at a position. A new point is added if there is none.</summary>
    int FindOrAddPoint(Vector2 position)
    {
        if (pointIndices.TryGetValue(position, out var index)) return index;
        pointIndices.Add(position, points.Count);
        points.Add(new(position.X, position.Y));
        return points.Count - 1;
    }

    /// <summary>Divides a side at all corners that lie on it, and at all crossings with other sides.</summary>
    void DivideAtContacts((int A, int B) side, (int A, int B)[] allSides)
    {
        List<int> contacts = [];
        foreach (var other in allSides)
        {
            if (IsOnSide(side, other.A)) contacts.Add(other.A);
            if (IsOnSide(side, other.B)) contacts.Add(other.B);
            if (!AreCrossing(side, other)) continue;
            // This method runs for each of the two crossing sides, and both must get the same corner. So always pass the sides in the same
            // order, because rounding could give different results otherwise.
            var crossing = side.A < other.A ? GetCrossing(side, other) : GetCrossing(other, side);
            contacts.Add(FindOrAddPoint(crossing));
        }
        if (contacts.Count == 0) return;

        // Replace the side by shorter ones that lead from contact to contact.
        var start = points[side.A];
        contacts.Sort((one, another) => SquaredDistance(start, points[one]).CompareTo(SquaredDistance(start, points[another])));
        RemoveSide(side);
        var from = side.A;
        foreach (var to in contacts.Append(side.B))
        {
            if (to != from) AddSide(from, to);
            from = to;
        }
    }

    /// <summary>Returns true when a point lies on a side, but not at one of its ends.</summary>
    bool IsOnSide((int A, int B) side, int point)
    {
        if (point == side.A || point == side.B) return false;
        Point a = points[side.A], b = points[side.B], position = points[point];
        var squaredLength = SquaredDistance(a, b);
        // Orientation() returns the distance of the point from the line, multiplied by the length of the side.
        var isOnLine = Math.Abs(Orientation(side.A, side.B, position)) < TouchTolerance * squaredLength;
        return isOnLine && SquaredDistance(a, position) < squaredLength && SquaredDistance(b, position) < squaredLength;
    }

    /// <summary>Returns true when two sides cross between their ends. Sides that only touch do not count.</summary>
    bool AreCrossing((int A, int B) side, (int A, int B) other)
    {
        if (!HasEndsOnBothSides(side, other) || !HasEndsOnBothSides(other, side)) return false;
        var areTouching = IsOnSide(side, other.A) || IsOnSide(side, other.B) || IsOnSide(other, side.A) || IsOnSide(other, side.B);
        return !areTouching;
    }

    /// <summary>
    /// Returns true when the ends of another side lie to the left and to the right of this side, or of the line that extends it.
    /// </summary>
    bool HasEndsOnBothSides((int A, int B) side, (int A, int B) other)
    {
        var haveCommonEnd = side.A == other.A || side.A == other.B || side.B == other.A || side.B == other.B;
        if (haveCommonEnd) return false;
        var isStartLeft = Orientation(side.A, side.B, points[other.A]) > 0.0;
        var isEndLeft = Orientation(side.A, side.B, points[other.B]) > 0.0;
        return isStartLeft != isEndLeft;
    }

    /// <summary>Returns the point where two sides cross.</summary>
    Vector2 GetCrossing((int A, int B) side, (int A, int B) other)
    {
        Point a = points[side.A], b = points[side.B];
        // Orientation grows evenly with the distance from the other side. So its values at both ends of the side tell where on the side it
        // is zero, which is the crossing.
        var orientationOfA = Orientation(other.A, other.B, a);
        var position = orientationOfA / (orientationOfA - Orientation(other.A, other.B, b));
        return new((float)(a.X + (b.X - a.X) * position), (float)(a.Y + (b.Y - a.Y) * position));
    }
}
