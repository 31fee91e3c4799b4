namespace Trelm.MapGen;

/// <summary>A polygon that can consist of several outlines and have holes.</summary>
public sealed class Polygon
{
    /// <summary>The corners of all outlines and holes.</summary>
    public List<(IReadOnlyList<Vector2> Corners, bool IsHole)> Contours { get; } = [];

    /// <summary>Returns true when a point lies inside at least one outline, and in no hole.</summary>
    internal bool Holds(double x, double y)
    {
        var isInside = false;
        foreach (var (corners, isHole) in Contours)
        {
            if (!Encloses(corners, x, y)) continue;
            if (isHole) return false;
            isInside = true;
        }
        return isInside;
    }

    /// <summary>
    /// Returns true when a point lies inside an outline: a ray from there to the right then crosses the outline an odd number of times.
    /// </summary>
    static bool Encloses(IReadOnlyList<Vector2> corners, double x, double y)
    {
        var isInside = false;
        var previous = corners[^1];
        foreach (var corner in corners)
        {
            var crossesHeightOfPoint = corner.Y > y != previous.Y > y;
            if (crossesHeightOfPoint)
            {
                var crossingX = ((double)previous.X - corner.X) * (y - corner.Y) / ((double)previous.Y - corner.Y) + corner.X;
                if (x < crossingX) isInside = !isInside;
            }
            previous = corner;
        }
        return isInside;
    }
}
