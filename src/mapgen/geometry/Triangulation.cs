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
    const int MaxAddedPoints = 10_000;

    readonly record struct Point(double X, double Y);

    readonly List<Point> points = [];

    /// <summary>All triangles. For each edge, the dictionary contains the third corner of the triangle to the left of that edge.</summary>
    readonly Dictionary<(int A, int B), int> thirdCorners = [];

    /// <summary>
    /// The sides of the outline, each in both directions. Once the triangles outside the polygon are removed, no triangle may cross a side.
    /// </summary>
    readonly HashSet<(int A, int B)> sides = [];

    /// <summary>For each point that was inserted on a side of the outline, the two corners of the original side.</summary>
    readonly Dictionary<int, (int A, int B)> originalSides = [];

    /// <summary>Number of corners of the outline. They come first in the list of points.</summary>
    readonly int cornerCount;

    /// <summary>Index of the first corner of the large triangle around all points. Its other two corners follow.</summary>
    readonly int frameStart;

    /// <summary>Cosine of the smallest angle that a corner of a triangle should have.</summary>
    readonly double maxCosine;

    /// <summary>True when the triangles outside the polygon have been removed.</summary>
    bool isOutsideRemoved;

    /// <summary>An edge of a triangle. The search for the triangle that contains the next point starts there.</summary>
    (int A, int B) searchStart;

    /// <summary>Fills a polygon with triangles.</summary>
    /// <param name="leastAngle">The smallest angle that a corner of a triangle should have, in degrees.</param>
    public Triangulation(Polygon polygon, double leastAngle)
    {
        maxCosine = Math.Cos(leastAngle * Math.PI / 180.0);
        ReadOutlines(polygon);
        cornerCount = points.Count;
        // AddFrame() adds the frame, a large triangle around all points. Its corners follow those of the outline.
        frameStart = cornerCount;
        if (cornerCount < 3) return;

        // First create a triangulation that contains all corners and all sides of the outline.
        AddFrame();
        for (var i = 0; i < cornerCount; i++) Insert(i);
        while (CanAddPoints && SplitMissingSides()) { }

        // Then keep only the triangles inside the polygon, and add points until no triangle is too thin.
        RemoveOutside(polygon);
        while (CanAddPoints && (SplitCrowdedSides() || ImproveThinTriangles())) { }
        WriteResult();
    }

    /// <summary>The corners of all triangles.</summary>
    public Vector2[] Points { get; private set; } = [];

    /// <summary>The triangles, each as three indices in <see cref="Points"/>, counter-clockwise.</summary>
    public (int A, int B, int C)[] Triangles { get; private set; } = [];

    /// <summary>The edges at the border of the mesh, which have a triangle on only one side, as indices in <see cref="Points"/>.</summary>
    public (int A, int B)[] Rim { get; private set; } = [];

    /// <summary>False once so many points were added that the triangulation has to stop.</summary>
    bool CanAddPoints => points.Count < cornerCount + MaxAddedPoints;

    /// <summary>
    /// Adds one large triangle around all points, so that every point to insert lies in a triangle. <see cref="RemoveOutside"/> removes it
    /// again.
    /// </summary>
    void AddFrame()
    {
        double left = points.Min(static point => point.X), right = points.Max(static point => point.X);
        double bottom = points.Min(static point => point.Y), top = points.Max(static point => point.Y);
        // The corners of the large triangle have to be far away. Near the outline, they would prevent edges between corners of the polygon.
        var margin = Math.Max(right - left, top - bottom) * 50.0;
        points.Add(new(left - margin, bottom - margin));
        points.Add(new(right + margin, bottom - margin));
        points.Add(new((left + right) / 2.0, top + margin));
        AddTriangle(frameStart, frameStart + 1, frameStart + 2);
        searchStart = (frameStart, frameStart + 1);
    }

    /// <summary>Inserts a point into the triangle that contains it. A point outside all triangles is ignored.</summary>
    void Insert(int point)
    {
        if (FindTriangle(points[point], ref searchStart)) Insert(point, searchStart);
    }

    /// <summary>
    /// Inserts a point into a triangle. Each neighbouring triangle whose circumcircle contains the point is replaced as well, as Delaunay
    /// triangulations require.
    /// </summary>
    /// <param name="edge">An edge of the triangle, with the triangle on its left.</param>
    void Insert(int point, (int A, int B) edge)
    {
        var (a, b) = edge;
        var c = thirdCorners[edge];
        RemoveTriangle(a, b, c);
        // Connect() also replaces the triangle behind each edge if necessary.
        Connect(point, a, b);
        Connect(point, b, c);
        Connect(point, c, a);
        // The search for the next triangle starts at one of the new triangles around the point.
        searchStart = (point, a);
    }

    /// <summary>
    /// Connects a new point to an edge. If the circumcircle of the triangle behind the edge contains the point, that triangle is removed,
    /// and the point is connected to its other two edges instead.
    /// </summary>
    void Connect(int point, int a, int b)
    {
        // Once the triangles outside the polygon are removed, no triangle may reach across a side of the outline.
        var isBorder = isOutsideRemoved && sides.Contains((a, b));
        if (!isBorder && thirdCorners.TryGetValue((b, a), out var behind) && IsInCircle(point, a, b, behind))
        {
            RemoveTriangle(b, a, behind);
            Connect(point, a, behind);
            Connect(point, behind, b);
        }
        else AddTriangle(point, a, b);
    }

    /// <summary>
    /// Finds the triangle that contains a point by walking from triangle to triangle. Returns false when the point lies outside.
    /// </summary>
    /// <param name="edge">
    /// An edge of the triangle where the walk starts. Afterwards an edge of the triangle that was found, or the border edge at which the
    /// walk ended.
    /// </param>
    bool FindTriangle(Point goal, ref (int A, int B) edge)
    {
        // No walk needs more steps than there are edges. The limit only prevents an endless loop.
        for (var steps = thirdCorners.Count; steps > 0; steps--)
        {
            var (a, b) = edge;
            var c = thirdCorners[edge];
            // Leave the triangle through an edge that has the goal on its other side.
            if (Orientation(a, b, goal) < 0.0) edge = (b, a);
            else if (Orientation(b, c, goal) < 0.0) edge = (c, b);
            else if (Orientation(c, a, goal) < 0.0) edge = (a, c);
            else return true;
            if (!thirdCorners.ContainsKey(edge)) return false;
        }
        return false;
    }

    /// <summary>Divides each side of the outline that is not an edge of any triangle. Returns true if there was one.</summary>
    bool SplitMissingSides()
    {
        var hasSplit = false;
        foreach (var side in GetSides())
        {
            if (thirdCorners.ContainsKey(side) || thirdCorners.ContainsKey((side.B, side.A))) continue;
            Insert(AddPointOnSide(side));
            hasSplit = true;
        }
        return hasSplit;
    }

    /// <summary>
    /// Divides each side of the outline that has the corner of a neighbouring triangle too close to it (see <see cref="IsTooClose"/>).
    /// Returns true if there was one.
    /// </summary>
    bool SplitCrowdedSides()
    {
        var hasSplit = false;
        foreach (var side in GetSides())
        {
            // Check the triangle to the left of the side, and then the one to its right.
            var isCrowded = IsThirdCornerTooClose(side, edge: side) || IsThirdCornerTooClose(side, edge: (side.B, side.A));
            if (!isCrowded) continue;
            SplitSide(side);
            hasSplit = true;
        }
        return hasSplit;
    }

    /// <summary>
    /// Returns true if a triangle next to the outline has its third corner too close to the side that it shares with the outline.
    /// </summary>
    /// <param name="side">The shared side.</param>
    /// <param name="edge">The same side in one of its two directions. The triangle to the left of this direction is checked.</param>
    bool IsThirdCornerTooClose((int A, int B) side, (int A, int B) edge) =>
        thirdCorners.TryGetValue(edge, out var corner) && IsTooClose(side, points[corner]);

    /// <summary>
    /// Improves each triangle that is too thin by inserting the centre of its circumcircle. If this point would be too close to sides of
    /// the outline, these sides are divided instead. Returns true if any point was added.
    /// </summary>
    bool ImproveThinTriangles()
    {
        var pointCountBefore = points.Count;
        // Each triangle has three entries, one for each of its edges. Use only one of them.
        var thinTriangles = thirdCorners.Where(entry => IsMainEntry(entry) && IsThin(entry.Key.A, entry.Key.B, entry.Value)).ToArray();
        foreach (var ((a, b), c) in thinTriangles)
        {
            // The triangle may have been replaced while a previous one was improved.
            var stillExists = thirdCorners.TryGetValue((a, b), out var currentCorner) && currentCorner == c;
            if (!stillExists) continue;
            var center = GetCircleCenter(a, b, c);
            var closeSides = GetSides().Where(side => IsTooClose(side, center)).ToArray();
            if (closeSides.Length > 0)
            {
                foreach (var side in closeSides) SplitSide(side);
                continue;
            }
            var edge = (a, b);
            if (FindTriangle(center, ref edge))
            {
                points.Add(center);
                Insert(points.Count - 1, edge);
            }
            else if (sides.Contains(edge))
            {
                // The centre lies outside the polygon, behind this side.
                SplitSide(edge);
            }
        }
        return points.Count > pointCountBefore;
    }

    /// <summary>Divides a side of the outline, and the triangles next to it.</summary>
    void SplitSide((int A, int B) side)
    {
        var middle = AddPointOnSide(side);
        // Divide the triangle to the left of the side, and then the one to its right.
        foreach (var (a, b) in (ReadOnlySpan<(int, int)>)[side, (side.B, side.A)])
        {
            if (!thirdCorners.TryGetValue((a, b), out var c)) continue;
            RemoveTriangle(a, b, c);
            Connect(middle, b, c);
            Connect(middle, c, a);
        }
    }

    /// <summary>Divides a side of the outline by a new point, and returns the index of the point.</summary>
    int AddPointOnSide((int A, int B) side)
    {
        var (a, b) = side;
        bool isCornerA = a < cornerCount, isCornerB = b < cornerCount;
        var position = 0.5;
        // If only one end is a corner of the outline, do not cut the side in the middle, but at a distance from the corner that is a power
        // of two. This way all sides at a sharp corner are cut at the same distances. Otherwise each new point would be too close to the
        // next side, which would be cut again, without end.
        if (isCornerA != isCornerB)
        {
            // Choose the power of two that is closest to half the length.
            var length = Math.Sqrt(SquaredDistance(points[a], points[b]));
            var distance = Math.Pow(2.0, Math.Round(Math.Log2(length / 2.0)));
            position = isCornerA ? distance / length : 1.0 - distance / length;
        }
        Point start = points[a], end = points[b];
        points.Add(new(start.X + (end.X - start.X) * position, start.Y + (end.Y - start.Y) * position));
        var middle = points.Count - 1;

        // An end that is no corner was inserted earlier, and lies on an original side. The new point lies on the same original side.
        if (!isCornerA) originalSides.Add(middle, originalSides[a]);
        else if (!isCornerB) originalSides.Add(middle, originalSides[b]);
        else originalSides.Add(middle, side);
        RemoveSide(side);
        AddSide(a, middle);
        AddSide(middle, b);
        return middle;
    }

    /// <summary>Removes the triangles outside the polygon, and those with a corner of the large triangle around all points.</summary>
    void RemoveOutside(Polygon polygon)
    {
        foreach (var entry in thirdCorners.ToArray())
        {
            // Each triangle has three entries, one for each of its edges. Check it only once.
            if (!IsMainEntry(entry)) continue;
            var ((a, b), c) = entry;
            var isInFrame = IsFrameCorner(a) || IsFrameCorner(b) || IsFrameCorner(c);
            if (isInFrame || !IsCenterInside(polygon, points[a], points[b], points[c])) RemoveTriangle(a, b, c);
        }
        isOutsideRemoved = true;
    }

    bool IsFrameCorner(int point) => point >= frameStart && point < frameStart + 3;

    static bool IsCenterInside(Polygon polygon, Point a, Point b, Point c) =>
        polygon.Holds((a.X + b.X + c.X) / 3.0, (a.Y + b.Y + c.Y) / 3.0);

    /// <summary>Stores the triangles and the points that they use, which get new indices.</summary>
    void WriteResult()
    {
        Dictionary<int, int> newIndices = [];
        List<Vector2> usedPoints = [];
        // Each triangle has three entries, one for each of its edges. Use only one of them.
        var triangles = thirdCorners.Where(IsMainEntry);
        Triangles = [.. triangles.Select(entry => (NewIndex(entry.Key.A), NewIndex(entry.Key.B), NewIndex(entry.Value)))];
        // An edge belongs to the rim if there is no triangle on its other side.
        var rim = thirdCorners.Keys.Where(edge => !thirdCorners.ContainsKey((edge.B, edge.A)));
        Rim = [.. rim.Select(edge => (NewIndex(edge.A), NewIndex(edge.B)))];
        Points = [.. usedPoints];

        int NewIndex(int point)
        {
            if (newIndices.TryGetValue(point, out var index)) return index;
            newIndices.Add(point, usedPoints.Count);
            usedPoints.Add(new((float)points[point].X, (float)points[point].Y));
            return usedPoints.Count - 1;
        }
    }

    /// <summary>
    /// Each triangle has three entries in <see cref="thirdCorners"/>, one for each edge. Returns true for only one of them, the one that
    /// starts with the lowest index.
    /// </summary>
    static bool IsMainEntry(KeyValuePair<(int A, int B), int> entry) => entry.Key.A < entry.Key.B && entry.Key.A < entry.Value;

    /// <summary>Returns each side of the outline in only one direction.</summary>
    (int A, int B)[] GetSides() => [.. sides.Where(static side => side.A < side.B)];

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

    /// <summary>Adds a triangle. Its corners have to be given counter-clockwise.</summary>
    void AddTriangle(int a, int b, int c)
    {
        thirdCorners[(a, b)] = c;
        thirdCorners[(b, c)] = a;
        thirdCorners[(c, a)] = b;
    }

    void RemoveTriangle(int a, int b, int c)
    {
        thirdCorners.Remove((a, b));
        thirdCorners.Remove((b, c));
        thirdCorners.Remove((c, a));
    }

    /// <summary>Returns true when a triangle has an angle that is too small. Angles that the outline itself has do not count.</summary>
    bool IsThin(int a, int b, int c)
    {
        // Find the shortest edge, which is opposite the smallest angle.
        var ab = SquaredDistance(points[a], points[b]);
        var bc = SquaredDistance(points[b], points[c]);
        var ca = SquaredDistance(points[c], points[a]);
        bool isShortestEdgeAcrossCorner;
        if (ab <= bc && ab <= ca) isShortestEdgeAcrossCorner = IsAcrossCorner(a, b);
        else if (bc <= ca) isShortestEdgeAcrossCorner = IsAcrossCorner(b, c);
        else isShortestEdgeAcrossCorner = IsAcrossCorner(c, a);
        // Such a triangle in a sharp corner of the outline cannot be improved.
        if (isShortestEdgeAcrossCorner) return false;
        return IsSharp(a, b, c) || IsSharp(b, c, a) || IsSharp(c, a, b);
    }

    /// <summary>
    /// Returns true when an edge connects two sides of the outline at the same distance from their common corner. The triangle in that
    /// corner cannot be improved: dividing it would only create a smaller one of the same shape, without end.
    /// </summary>
    bool IsAcrossCorner(int a, int b)
    {
        if (!originalSides.TryGetValue(a, out var sideOfA) || !originalSides.TryGetValue(b, out var sideOfB)) return false;
        if (sideOfA == sideOfB) return false;
        // Find the corner that both sides have in common.
        var corner = sideOfA.A == sideOfB.A || sideOfA.A == sideOfB.B ? sideOfA.A : sideOfA.B;
        var isCommonCorner = corner == sideOfB.A || corner == sideOfB.B;
        if (!isCommonCorner) return false;
        var squaredDistanceA = SquaredDistance(points[corner], points[a]);
        var squaredDistanceB = SquaredDistance(points[corner], points[b]);
        // AddPointOnSide cuts both sides of a sharp corner at the same distance from the corner, apart from rounding.
        var areEquallyFar = Math.Abs(squaredDistanceA - squaredDistanceB) < 0.001 * squaredDistanceA;
        // The edge between these two points is shorter than their distance from the corner if the corner has less than 60 degrees.
        return areEquallyFar && SquaredDistance(points[a], points[b]) < squaredDistanceA;
    }

    /// <summary>
    /// Returns true when the angle in a corner of a triangle is too small, unless two sides of the outline form this angle.
    /// </summary>
    bool IsSharp(int corner, int b, int c)
    {
        Point origin = points[corner], first = points[b], second = points[c];
        // Compare the cosine of the angle, which is the scalar product of both edges divided by their lengths. A small angle has a large
        // cosine.
        double ux = first.X - origin.X, uy = first.Y - origin.Y, vx = second.X - origin.X, vy = second.Y - origin.Y;
        var isTooSmall = ux * vx + uy * vy > maxCosine * Math.Sqrt((ux * ux + uy * uy) * (vx * vx + vy * vy));
        if (!isTooSmall) return false;
        // The corners of the outline are the first points in the list. All other points were added later.
        var isOutlineCorner = corner < cornerCount;
        var isOutlineAngle = isOutlineCorner && sides.Contains((corner, b)) && sides.Contains((corner, c));
        return !isOutlineAngle;
    }

    /// <summary>
    /// Returns true when a point is too close to a side of the outline, which means inside the circle that has the side as its diameter.
    /// </summary>
    bool IsTooClose((int A, int B) side, Point point)
    {
        Point a = points[side.A], b = points[side.B];
        // Inside this circle, the directions from the point to both ends form an angle of more than 90 degrees, so their scalar product is
        // negative. Compare with a value slightly below 0, so that rounding does not put points on the circle inside.
        return (a.X - point.X) * (b.X - point.X) + (a.Y - point.Y) * (b.Y - point.Y) < -1e-9 * SquaredDistance(a, b);
    }

    /// <summary>
    /// Tells on which side of the line from a to b a point lies. The result is positive on the left, and negative on the right.
    /// </summary>
    /// <remarks>
    /// The calculation always starts from the lower index, so that both directions of an edge give exactly opposite results. Otherwise
    /// rounding could send the search for a triangle back and forth between two triangles for ever.
    /// </remarks>
    double Orientation(int a, int b, Point point)
    {
        if (a > b) return -Orientation(b, a, point);
        Point start = points[a], end = points[b];
        return (end.X - start.X) * (point.Y - start.Y) - (end.Y - start.Y) * (point.X - start.X);
    }

    /// <summary>Returns true when a point lies inside the circumcircle of the triangle a, b, c.</summary>
    bool IsInCircle(int a, int b, int c, int point)
    {
        var origin = points[point];
        double ax = points[a].X - origin.X, ay = points[a].Y - origin.Y;
        double bx = points[b].X - origin.X, by = points[b].Y - origin.Y;
        double cx = points[c].X - origin.X, cy = points[c].Y - origin.Y;
        // This is the usual determinant for this test. It is positive inside the circle if the corners are given counter-clockwise. Compare
        // with a value slightly above 0, so that rounding does not put points on the circle inside.
        var determinant = (ax * ax + ay * ay) * (bx * cy - by * cx)
            - (bx * bx + by * by) * (ax * cy - ay * cx)
            + (cx * cx + cy * cy) * (ax * by - ay * bx);
        return determinant > 1e-12;
    }

    /// <summary>Returns the centre of the circumcircle of a triangle.</summary>
    Point GetCircleCenter(int a, int b, int c)
    {
        // This is the usual formula for a triangle that has its first corner at the origin.
        var origin = points[a];
        double bx = points[b].X - origin.X, by = points[b].Y - origin.Y;
        double cx = points[c].X - origin.X, cy = points[c].Y - origin.Y;
        double divisor = 2.0 * (bx * cy - by * cx), bb = bx * bx + by * by, cc = cx * cx + cy * cy;
        return new(origin.X + (cy * bb - by * cc) / divisor, origin.Y + (bx * cc - cx * bb) / divisor);
    }

    static double SquaredDistance(Point a, Point b) => (a.X - b.X) * (a.X - b.X) + (a.Y - b.Y) * (a.Y - b.Y);
}
