namespace Trelm.MapGen;

// This part takes over the outlines of the polygon. Where two sides cross or touch, both get a common corner, so that all sides meet only
// in corners.
sealed partial class Triangulation
{
    /// <summary>A corner counts as lying on a side when its distance from the side is less than this part of the side's length.</summary>
    const double Touch = 1e-6;

    /// <summary>Index of the point at each position that was used so far. Corners at the same position share a point.</summary>
    readonly Dictionary<Vector2, int> known = [];

    void TakeOutlines(Polygon polygon)
    {
        foreach (var (contour, _) in polygon.Contours)
        {
            int[] numbers = [.. contour.Select(Number)];
            for (var i = 0; i < numbers.Length; i++)
            {
                int a = numbers[i], b = numbers[(i + 1) % numbers.Length];
                if (a != b) AddSide(a, b);
            }
        }
        var all = OneWay();
        foreach (var side in all) Cut(side, all);
    }

    int Number(Vector2 corner)
    {
        if (known.TryGetValue(corner, out var number)) return number;
        known.Add(corner, points.Count);
        points.Add(new(corner.X, corner.Y));
        return points.Count - 1;
    }

    /// <summary>Divides a side at all corners that lie on it, and at all crossings with other sides.</summary>
    void Cut((int A, int B) side, (int A, int B)[] all)
    {
        List<int> met = [];
        foreach (var other in all)
        {
            if (IsOn(side, other.A)) met.Add(other.A);
            if (IsOn(side, other.B)) met.Add(other.B);
            // This method runs for each of the two crossing sides, and both must get the same corner. So always pass the sides in the same
            // order, because rounding could give different results otherwise.
            if (Cross(side, other)) met.Add(Number(side.A < other.A ? Crossing(side, other) : Crossing(other, side)));
        }
        if (met.Count == 0) return;
        var start = points[side.A];
        met.Sort((one, another) => Distance(start, points[one]).CompareTo(Distance(start, points[another])));
        RemoveSide(side);
        var from = side.A;
        foreach (var to in met.Append(side.B))
        {
            if (to != from) AddSide(from, to);
            from = to;
        }
    }

    bool IsOn((int A, int B) side, int point)
    {
        Point a = points[side.A], b = points[side.B], at = points[point];
        var length = Distance(a, b);
        return point != side.A && point != side.B && Math.Abs(Turn(side.A, side.B, at)) < Touch * length && Distance(a, at) < length && Distance(b, at) < length;
    }

    bool Cross((int A, int B) side, (int A, int B) other) =>
        Parts(side, other) && Parts(other, side) && !IsOn(side, other.A) && !IsOn(side, other.B) && !IsOn(other, side.A) && !IsOn(other, side.B);

    /// <summary>True when the ends of another side lie to the left and to the right of this side, or of the line that extends it.</summary>
    bool Parts((int A, int B) side, (int A, int B) other) =>
        side.A != other.A && side.A != other.B && side.B != other.A && side.B != other.B
        && Turn(side.A, side.B, points[other.A]) > 0.0 != Turn(side.A, side.B, points[other.B]) > 0.0;

    Vector2 Crossing((int A, int B) side, (int A, int B) other)
    {
        Point a = points[side.A], b = points[side.B];
        double before = Turn(other.A, other.B, a), share = before / (before - Turn(other.A, other.B, b));
        return new((float)(a.X + (b.X - a.X) * share), (float)(a.Y + (b.Y - a.Y) * share));
    }
}
