namespace Trelm.MapGen;

// The outlines as they were drawn. Where sides cross or touch they get a common corner, so that they meet nowhere else.
sealed partial class Triangulation
{
    /// <summary>How far from a side a corner still counts as on it, as a part of the side's length.</summary>
    const double Touch = 1e-6;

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

    void Cut((int A, int B) side, (int A, int B)[] all)
    {
        List<int> met = [];
        foreach (var other in all)
        {
            if (IsOn(side, other.A)) met.Add(other.A);
            if (IsOn(side, other.B)) met.Add(other.B);
            // each of the two asks, and both must get the same corner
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

    /// <summary>Whether the ends of another side lie to the left and to the right of one.</summary>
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
