namespace Trelm.Engine;

/// <summary>An axis-aligned rectangle, stored as its corner with the smallest coordinates and its size.</summary>
public record struct Rect(float X, float Y, float Width, float Height)
{
    public readonly float Right => X + Width;
    public readonly float Top => Y + Height;
    public readonly Vector2 Center => new(X + Width * 0.5f, Y + Height * 0.5f);
    public readonly Vector2 Size => new(Width, Height);

    public static Rect FromEdges(float left, float bottom, float right, float top) => new(left, bottom, right - left, top - bottom);

    /// <summary>
    /// Returns true when the point is inside. Points on the edges with the smallest coordinates count, those on the opposite edges do not.
    /// </summary>
    public readonly bool Contains(Vector2 point) => point.X >= X && point.X < Right && point.Y >= Y && point.Y < Top;

    /// <summary>Returns true when both rectangles have a common area. A common edge is not enough.</summary>
    public readonly bool Overlaps(in Rect other) => other.Right > X && other.X < Right && other.Top > Y && other.Y < Top;
}
