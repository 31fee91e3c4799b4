namespace Trelm.MapGen;

/// <summary>
/// Draws simple shapes with <see cref="Immediate"/> by passing on their corners. Shapes with 2D coordinates lie at z = 0.
/// </summary>
public static class DrawHelper
{
    /// <summary>Draws a point as a square, between <c>Immediate.Begin(Shape.Quads)</c> and <c>End</c>.</summary>
    public static void DrawPoint(Vector2 p, float r)
    {
        AddVertex(p.X + r, p.Y + r);
        AddVertex(p.X + r, p.Y - r);
        AddVertex(p.X - r, p.Y - r);
        AddVertex(p.X - r, p.Y + r);
    }

    /// <summary>Draws a line, between <c>Immediate.Begin(Shape.Lines)</c> and <c>End</c>.</summary>
    public static void DrawLine(Vector3 a, Vector3 b)
    {
        Immediate.Vertex(a);
        Immediate.Vertex(b);
    }

    public static void DrawLine(Vector2 a, Vector2 b) => DrawLine(new(a, 0f), new Vector3(b, 0f));

    /// <summary>Draws the outline of a rectangle as four lines.</summary>
    public static void DrawRectangle(float x, float y, float w, float h)
    {
        DrawLine(new(x, y), new Vector2(x + w, y));
        DrawLine(new(x + w, y), new Vector2(x + w, y + h));
        DrawLine(new(x + w, y + h), new Vector2(x, y + h));
        DrawLine(new(x, y + h), new Vector2(x, y));
    }

    /// <summary>Draws the outline of a triangle as three lines.</summary>
    public static void DrawTriangleWireframe(Vector3 p0, Vector3 p1, Vector3 p2)
    {
        DrawLine(p0, p1);
        DrawLine(p0, p2);
        DrawLine(p1, p2);
    }

    public static void DrawTriangleWireframe(Vector2 p0, Vector2 p1, Vector2 p2) =>
        DrawTriangleWireframe(new(p0, 0f), new(p1, 0f), new Vector3(p2, 0f));

    /// <summary>Draws a filled triangle, between <c>Immediate.Begin(Shape.Triangles)</c> and <c>End</c>.</summary>
    public static void DrawTriangle(Vector3 p0, Vector3 p1, Vector3 p2)
    {
        Immediate.Vertex(p0);
        Immediate.Vertex(p1);
        Immediate.Vertex(p2);
    }

    public static void DrawTriangle(Vector2 p0, Vector2 p1, Vector2 p2) => DrawTriangle(new(p0, 0f), new(p1, 0f), new Vector3(p2, 0f));

    /// <summary>Draws the outline of a circle with the given number of lines.</summary>
    public static void DrawCircle(int segments, Vector2 center, float radius)
    {
        var step = MathF.Tau / segments;
        for (var angle = -MathF.PI; angle < MathF.PI; angle += step) DrawLine(At(angle), At(angle + step));

        Vector2 At(float angle) => center + new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * radius;
    }

    /// <summary>Makes a line longer. Half of the extension is added at each end.</summary>
    public static void ScaleLine(ref Vector3 a, ref Vector3 b, float extend)
    {
        var extension = (b - a).Normalised() * (extend / 2f);
        a -= extension;
        b += extension;
    }

    /// <summary>
    /// Returns true when a point lies inside or on a cube around the origin. The size is half the side length of the cube.
    /// </summary>
    public static bool InBound(Vector3 v, float size) => MathF.Max(MathF.Abs(v.X), MathF.Max(MathF.Abs(v.Y), MathF.Abs(v.Z))) <= size;

    /// <inheritdoc cref="InBound(Vector3, float)"/>
    public static bool InBound(Vector2 v, float size) => InBound(new Vector3(v, 0f), size);

    static void AddVertex(float x, float y) => Immediate.Vertex(new(x, y, 0f));
}
