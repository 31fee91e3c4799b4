namespace Trelm.MapGen;

/// <summary>Outlines that enclose ground, and holes in it.</summary>
public sealed class Polygon
{
    public List<(IReadOnlyList<Vector2> Corners, bool IsHole)> Contours { get; } = [];

    /// <summary>Whether a point lies in some outline and in no hole.</summary>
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

    static bool Encloses(IReadOnlyList<Vector2> corners, double x, double y)
    {
        var isInside = false;
        var before = corners[^1];
        foreach (var corner in corners)
        {
            if (corner.Y > y != before.Y > y && x < ((double)before.X - corner.X) * (y - corner.Y) / ((double)before.Y - corner.Y) + corner.X) isInside = !isInside;
            before = corner;
        }
        return isInside;
    }
}
