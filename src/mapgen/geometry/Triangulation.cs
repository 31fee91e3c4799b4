namespace Trelm.MapGen;

/// <summary>
/// Fills a polygon with triangles that are not too thin. Points are inserted one by one into a Delaunay triangulation: first the corners of
/// the outline, then points on those sides of the outline that are not yet edges of triangles, and finally points where triangles are too
/// thin.
/// </summary>
sealed partial class Triangulation
{
    /// <summary>
    /// The highest number of points that are added to those of the outline. Only an extremely narrow polygon would need more.
    /// </summary>
    const int MostPoints = 10_000;

    readonly record struct Point(double X, double Y);

    readonly List<Point> points = [];

    /// <summary>All triangles. For each edge, the dictionary contains the third corner of the triangle to the left of that edge.</summary>
    readonly Dictionary<(int A, int B), int> apex = [];

    /// <summary>
    /// The sides of the outline, each in both directions. Once the triangles outside the polygon are removed, no triangle may cross a side.
    /// </summary>
    readonly HashSet<(int A, int B)> sides = [];

    /// <summary>For each point that was inserted on a side of the outline, the two corners of the original side.</summary>
    readonly Dictionary<int, (int A, int B)> drawn = [];

    readonly int corners, frame;
    readonly double greatestCos;
    bool isCut;
    (int A, int B) near;

    /// <param name="leastAngle">The smallest angle that a corner of a triangle should have, in degrees.</param>
    public Triangulation(Polygon polygon, double leastAngle)
    {
        greatestCos = Math.Cos(leastAngle * Math.PI / 180.0);
        TakeOutlines(polygon);
        corners = frame = points.Count;
        if (corners < 3) return;
        Frame();
        for (var i = 0; i < corners; i++) Insert(i);
        while (hasRoom && SplitMissingSides()) { }
        CutOutside(polygon);
        while (hasRoom && (SplitCrowdedSides() || PartThinTriangles())) { }
        Renumber();
    }

    public Vector2[] Points { get; private set; } = [];
    public (int A, int B, int C)[] Triangles { get; private set; } = [];

    /// <summary>The edges at the border of the mesh, which have a triangle on only one side.</summary>
    public (int A, int B)[] Rim { get; private set; } = [];

    bool hasRoom => points.Count < corners + MostPoints;

    /// <summary>
    /// Adds one large triangle around all points, so that every point to insert lies in a triangle. <see cref="CutOutside"/> removes it
    /// again.
    /// </summary>
    void Frame()
    {
        double left = points.Min(static point => point.X), right = points.Max(static point => point.X);
        double low = points.Min(static point => point.Y), high = points.Max(static point => point.Y);
        var far = Math.Max(right - left, high - low) * 50.0;
        points.Add(new(left - far, low - far));
        points.Add(new(right + far, low - far));
        points.Add(new((left + right) / 2.0, high + far));
        AddTriangle(frame, frame + 1, frame + 2);
        near = (frame, frame + 1);
    }

    void Insert(int point)
    {
        if (FindTriangle(points[point], ref near)) Insert(point, near);
    }

    /// <summary>
    /// Inserts a point into a triangle. Each neighbouring triangle whose circumcircle contains the point is replaced as well, as Delaunay
    /// triangulations require.
    /// </summary>
    void Insert(int point, (int A, int B) at)
    {
        var (a, b, c) = (at.A, at.B, apex[at]);
        RemoveTriangle(a, b, c);
        Join(point, a, b);
        Join(point, b, c);
        Join(point, c, a);
        near = apex.ContainsKey((point, a)) ? (point, a) : (point, b);
    }

    /// <summary>
    /// Connects a new point to an edge. If the circumcircle of the triangle behind the edge contains the point, that triangle is removed,
    /// and the point is connected to its other two edges instead.
    /// </summary>
    void Join(int point, int a, int b)
    {
        if (!(isCut && sides.Contains((a, b))) && apex.TryGetValue((b, a), out var across) && IsInCircle(point, a, b, across))
        {
            RemoveTriangle(b, a, across);
            Join(point, a, across);
            Join(point, across, b);
        }
        else AddTriangle(point, a, b);
    }

    /// <summary>
    /// Finds the triangle that contains a point by walking from triangle to triangle. Returns false when the point lies outside.
    /// </summary>
    /// <param name="at">
    /// An edge of the triangle where the walk starts. Afterwards an edge of the triangle that was found, or the border edge at which the
    /// walk ended.
    /// </param>
    bool FindTriangle(Point goal, ref (int A, int B) at)
    {
        for (var steps = apex.Count; steps > 0; steps--)
        {
            var (a, b, c) = (at.A, at.B, apex[at]);
            (int A, int B)? next = Turn(a, b, goal) < 0.0 ? (b, a) : Turn(b, c, goal) < 0.0 ? (c, b) : Turn(c, a, goal) < 0.0 ? (a, c) : null;
            if (next is not { } across) return true;
            at = across;
            if (!apex.ContainsKey(across)) return false;
        }
        return false;
    }

    /// <summary>Divides each side of the outline that is not an edge of any triangle. Returns true if there was one.</summary>
    bool SplitMissingSides()
    {
        var any = false;
        foreach (var side in OneWay())
        {
            if (apex.ContainsKey(side) || apex.ContainsKey((side.B, side.A))) continue;
            Insert(Halve(side));
            any = true;
        }
        return any;
    }

    /// <summary>
    /// Divides each side of the outline that has the corner of a neighbouring triangle too close to it (see <see cref="Crowds"/>). Returns
    /// true if there was one.
    /// </summary>
    bool SplitCrowdedSides()
    {
        var any = false;
        foreach (var side in OneWay())
        {
            if (!IsCrowded(side, side) && !IsCrowded(side, (side.B, side.A))) continue;
            SplitSide(side);
            any = true;
        }
        return any;
    }

    bool IsCrowded((int A, int B) side, (int A, int B) edge) => apex.TryGetValue(edge, out var corner) && Crowds(side, points[corner]);

    /// <summary>
    /// Improves each triangle that is too thin by inserting the centre of its circumcircle. If this point would be too close to sides of
    /// the outline, these sides are divided instead. Returns true if any point was added.
    /// </summary>
    bool PartThinTriangles()
    {
        var before = points.Count;
        foreach (var ((a, b), c) in apex.Where(face => face.Key.A < face.Key.B && face.Key.A < face.Value && IsThin(face.Key.A, face.Key.B, face.Value)).ToArray())
        {
            if (!apex.TryGetValue((a, b), out var still) || still != c) continue;
            var center = CircleCentre(a, b, c);
            var crowded = OneWay().Where(side => Crowds(side, center)).ToArray();
            var at = (a, b);
            if (crowded.Length > 0)
                foreach (var side in crowded) SplitSide(side);
            else if (FindTriangle(center, ref at))
            {
                points.Add(center);
                Insert(points.Count - 1, at);
            }
            else if (sides.Contains(at)) SplitSide(at);
        }
        return points.Count > before;
    }

    void SplitSide((int A, int B) side)
    {
        var middle = Halve(side);
        foreach (var (a, b) in (ReadOnlySpan<(int, int)>)[side, (side.B, side.A)])
        {
            if (!apex.TryGetValue((a, b), out var c)) continue;
            RemoveTriangle(a, b, c);
            Join(middle, b, c);
            Join(middle, c, a);
        }
    }

    /// <summary>Divides a side of the outline by a new point, and returns the index of the point.</summary>
    int Halve((int A, int B) side)
    {
        var (a, b) = side;
        var share = 0.5;
        // Sides that start in a corner of the original outline are not cut in the middle, but at a distance from the corner that is a power
        // of two. This way all sides at a sharp corner are cut at the same distances. Otherwise each new point would be too close to the
        // next side, which would be cut again, without end.
        if (a < corners != b < corners)
        {
            var length = Math.Sqrt(Distance(points[a], points[b]));
            var cut = Math.Pow(2.0, Math.Round(Math.Log2(length / 2.0))) / length;
            share = a < corners ? cut : 1.0 - cut;
        }
        points.Add(new(points[a].X + (points[b].X - points[a].X) * share, points[a].Y + (points[b].Y - points[a].Y) * share));
        var middle = points.Count - 1;
        drawn.Add(middle, a >= corners ? drawn[a] : b >= corners ? drawn[b] : side);
        RemoveSide(side);
        AddSide(a, middle);
        AddSide(middle, b);
        return middle;
    }

    void CutOutside(Polygon polygon)
    {
        foreach (var ((a, b), c) in apex.ToArray())
            if (a < b && a < c && (Math.Max(b, c) >= frame && IsFrame(a, b, c) || !polygon.Holds((points[a].X + points[b].X + points[c].X) / 3.0, (points[a].Y + points[b].Y + points[c].Y) / 3.0)))
                RemoveTriangle(a, b, c);
        isCut = true;
    }

    bool IsFrame(params ReadOnlySpan<int> face)
    {
        foreach (var corner in face)
            if (corner >= frame && corner < frame + 3) return true;
        return false;
    }

    void Renumber()
    {
        Dictionary<int, int> numbers = [];
        List<Vector2> used = [];
        Triangles = [.. apex.Where(static face => face.Key.A < face.Key.B && face.Key.A < face.Value).Select(face => (Number(face.Key.A), Number(face.Key.B), Number(face.Value)))];
        Rim = [.. apex.Keys.Where(edge => !apex.ContainsKey((edge.B, edge.A))).Select(edge => (Number(edge.A), Number(edge.B)))];
        Points = [.. used];

        int Number(int point)
        {
            if (numbers.TryGetValue(point, out var number)) return number;
            numbers.Add(point, used.Count);
            used.Add(new((float)points[point].X, (float)points[point].Y));
            return used.Count - 1;
        }
    }

    (int A, int B)[] OneWay() => [.. sides.Where(static side => side.A < side.B)];

    void AddSide(int a, int b)
    {
        sides.Add((a, b));
        sides.Add((b, a));
    }

    void RemoveSide((int A, int B) side)
    {
        sides.Remove(side);
        sides.Remove((side.B, side.A));
    }

    void AddTriangle(int a, int b, int c) => (apex[(a, b)], apex[(b, c)], apex[(c, a)]) = (c, a, b);

    void RemoveTriangle(int a, int b, int c)
    {
        apex.Remove((a, b));
        apex.Remove((b, c));
        apex.Remove((c, a));
    }

    /// <summary>True when a triangle has an angle that is too small. Angles that the outline itself has do not count.</summary>
    bool IsThin(int a, int b, int c)
    {
        double ab = Distance(points[a], points[b]), bc = Distance(points[b], points[c]), ca = Distance(points[c], points[a]);
        if (ab <= bc && ab <= ca ? IsAcross(a, b) : bc <= ca ? IsAcross(b, c) : IsAcross(c, a)) return false;
        return IsSharp(a, b, c) || IsSharp(b, c, a) || IsSharp(c, a, b);
    }

    /// <summary>
    /// True when an edge connects two sides of the outline at the same distance from their common corner. The triangle in that corner
    /// cannot be improved: dividing it would only create a smaller one of the same shape, without end.
    /// </summary>
    bool IsAcross(int a, int b)
    {
        if (!drawn.TryGetValue(a, out var side) || !drawn.TryGetValue(b, out var other) || side == other) return false;
        var corner = side.A == other.A || side.A == other.B ? side.A : side.B;
        if (corner != other.A && corner != other.B) return false;
        double reach = Distance(points[corner], points[a]), otherReach = Distance(points[corner], points[b]);
        return Math.Abs(reach - otherReach) < 0.001 * reach && Distance(points[a], points[b]) < reach;
    }

    bool IsSharp(int corner, int b, int c)
    {
        Point at = points[corner], to = points[b], other = points[c];
        double ux = to.X - at.X, uy = to.Y - at.Y, vx = other.X - at.X, vy = other.Y - at.Y;
        return ux * vx + uy * vy > greatestCos * Math.Sqrt((ux * ux + uy * uy) * (vx * vx + vy * vy))
            && !(corner < corners && sides.Contains((corner, b)) && sides.Contains((corner, c)));
    }

    /// <summary>
    /// True when a point is too close to a side of the outline, which means inside the circle that has the side as its diameter.
    /// </summary>
    bool Crowds((int A, int B) side, Point point)
    {
        Point a = points[side.A], b = points[side.B];
        return (a.X - point.X) * (b.X - point.X) + (a.Y - point.Y) * (b.Y - point.Y) < -1e-9 * Distance(a, b);
    }

    /// <summary>
    /// Tells on which side of the line from a to b a point lies. The result is positive on the left, and negative on the right.
    /// </summary>
    /// <remarks>
    /// The calculation always starts from the lower index, so that both directions of an edge give exactly opposite results. Otherwise
    /// rounding could send the search for a triangle back and forth between two triangles for ever.
    /// </remarks>
    double Turn(int a, int b, Point point) => a > b ? -Turn(b, a, point) :
        (points[b].X - points[a].X) * (point.Y - points[a].Y) - (points[b].Y - points[a].Y) * (point.X - points[a].X);

    bool IsInCircle(int a, int b, int c, int point)
    {
        var at = points[point];
        double ax = points[a].X - at.X, ay = points[a].Y - at.Y, bx = points[b].X - at.X, by = points[b].Y - at.Y, cx = points[c].X - at.X, cy = points[c].Y - at.Y;
        return (ax * ax + ay * ay) * (bx * cy - by * cx) - (bx * bx + by * by) * (ax * cy - ay * cx) + (cx * cx + cy * cy) * (ax * by - ay * bx) > 1e-12;
    }

    Point CircleCentre(int a, int b, int c)
    {
        var at = points[a];
        double bx = points[b].X - at.X, by = points[b].Y - at.Y, cx = points[c].X - at.X, cy = points[c].Y - at.Y;
        double area = 2.0 * (bx * cy - by * cx), bb = bx * bx + by * by, cc = cx * cx + cy * cy;
        return new(at.X + (cy * bb - by * cc) / area, at.Y + (bx * cc - cx * bb) / area);
    }

    static double Distance(Point a, Point b) => (a.X - b.X) * (a.X - b.X) + (a.Y - b.Y) * (a.Y - b.Y);
}
