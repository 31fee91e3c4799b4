using Clipper2Lib;

namespace Trelm.MapGen;

/// <summary>Grows and shrinks outlines, and makes meshes of the bands between them.</summary>
public static class BorderRangeHelper
{
    /// <summary>Less isn't worth an outline of its own.</summary>
    const float LeastOffset = 0.1f;

    /// <summary>The outline at some distance, outside for a positive one; false where none is left.</summary>
    /// <remarks>Corners are whole numbers.</remarks>
    public static bool PolygonOffset(IReadOnlyList<Vector2> polygon, float offsetSize, out List<Vector2>? offset)
    {
        offset = null;
        if (MathF.Abs(offsetSize) <= LeastOffset) return false;
        Path64 path = [.. polygon.Select(static corner => new Point64((long)corner.X, (long)corner.Y))];
        if (Clipper.InflatePaths([path], offsetSize, JoinType.Round, EndType.Polygon, miterLimit: 3.0, arcTolerance: 0.25) is [var outline, ..])
            offset = [.. outline.Select(static corner => new Vector2(corner.X, corner.Y))];
        return offset is { Count: > 2 };
    }

    /// <summary>Fills an outline that has grown or shrunk, with holes that do the opposite.</summary>
    /// <param name="addBorder">Keeps the given outlines, too.</param>
    public static Mesh MeshFromBorder(IReadOnlyList<Vector2> contours, IReadOnlyList<IReadOnlyList<Vector2>>? holes, float offsetSize, bool addBorder)
    {
        Polygon polygon = new();
        if (PolygonOffset(contours, offsetSize, out var outline))
        {
            if (addBorder) polygon.AddPolyContour(contours, isHole: false);
            contours = outline!;
        }
        polygon.AddPolyContour(contours, isHole: false);
        foreach (var hole in holes ?? [])
        {
            if (!PolygonOffset(hole, -offsetSize, out var moved))
            {
                polygon.AddPolyContour(hole, isHole: true);
                continue;
            }
            if (addBorder) polygon.AddPolyContour(hole, isHole: offsetSize < 0f);
            if (offsetSize >= 0f || !addBorder) polygon.AddPolyContour(moved!, isHole: true);
        }
        return Fill(polygon);
    }

    /// <summary>A band along an outline, inside it for a negative width.</summary>
    public static Mesh MeshWithBorder(IReadOnlyList<Vector2> contours, float borderWidth)
    {
        Polygon polygon = new();
        polygon.AddPolyContour(contours, isHole: false);
        if (PolygonOffset(contours, borderWidth, out var other)) polygon.AddPolyContour(other!, isHole: true);
        return Fill(polygon);
    }

    static Mesh Fill(Polygon polygon)
    {
        var mesh = polygon.MeshFromContour(useY: false, edgeFlag: 0f);
        mesh.RecalculateBounds();
        return mesh;
    }
}
