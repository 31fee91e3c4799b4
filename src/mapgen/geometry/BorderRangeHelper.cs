using Clipper2Lib;

namespace Trelm.MapGen;

/// <summary>Grows and shrinks outlines, and creates meshes of the areas between them.</summary>
public static class BorderRangeHelper
{
    /// <summary>An outline is grown or shrunk only by a distance greater than this.</summary>
    const float MinOffset = 0.1f;

    /// <summary>
    /// Creates an outline at a distance from the given one: outside of it for a positive distance, inside for a negative one. Returns false
    /// when the distance is too small, or when nothing is left of the outline.
    /// </summary>
    /// <remarks>
    /// The coordinates of the new outline are whole numbers. If it falls apart into several outlines, only the first is returned.
    /// </remarks>
    public static bool PolygonOffset(IReadOnlyList<Vector2> polygon, float offsetSize, out List<Vector2>? offset)
    {
        offset = null;
        if (MathF.Abs(offsetSize) <= MinOffset) return false;
        Path64 path = [.. polygon.Select(static corner => new Point64((long)corner.X, (long)corner.Y))];
        var outlines = Clipper.InflatePaths([path], offsetSize, JoinType.Round, EndType.Polygon, miterLimit: 3.0, arcTolerance: 0.25);
        if (outlines.Count > 0) offset = [.. outlines[0].Select(static corner => new Vector2(corner.X, corner.Y))];
        return offset is { Count: > 2 };
    }

    /// <summary>
    /// Creates a mesh of an area after its outline was grown or shrunk. When the outline grows, the holes shrink, and the other way round.
    /// </summary>
    /// <param name="addBorder">
    /// True to let the mesh cover the original area as well as the changed one. The outline of the smaller area then consists of edges in
    /// the middle of the mesh.
    /// </param>
    public static Mesh MeshFromBorder(
        IReadOnlyList<Vector2> contours, IReadOnlyList<IReadOnlyList<Vector2>>? holes, float offsetSize, bool addBorder)
    {
        Polygon polygon = new();
        var isAreaShrinking = offsetSize < 0f;
        if (PolygonOffset(contours, offsetSize, out var outline))
        {
            // With addBorder, the polygon gets both the original and the changed outline. The mesh then fills the larger one, and the
            // smaller one becomes a line of edges inside the mesh.
            if (addBorder) polygon.AddPolyContour(contours, isHole: false);
            contours = outline!;
        }
        polygon.AddPolyContour(contours, isHole: false);
        foreach (var hole in holes ?? [])
        {
            // The distance has the opposite sign, because a hole shrinks when the area around it grows. A hole that would disappear keeps
            // its original size.
            var hasChanged = PolygonOffset(hole, -offsetSize, out var changedHole);

            // If the area shrinks, the hole grows. With addBorder, the mesh also covers the strip by which the hole would grow, so the hole
            // keeps its original outline.
            var mustCoverOriginalArea = addBorder && isAreaShrinking;
            if (!hasChanged || mustCoverOriginalArea)
            {
                polygon.AddPolyContour(hole, isHole: true);
                continue;
            }
            // With addBorder, the hole has shrunk, and its original outline lies inside the mesh. Keep it there as a line of edges.
            if (addBorder) polygon.AddPolyContour(hole, isHole: false);
            polygon.AddPolyContour(changedHole!, isHole: true);
        }
        return Fill(polygon);
    }

    /// <summary>
    /// Creates a mesh of the band along the inside of an outline. The width has to be negative, because a positive one gives an empty mesh.
    /// </summary>
    public static Mesh MeshWithBorder(IReadOnlyList<Vector2> contours, float borderWidth)
    {
        Polygon polygon = new();
        polygon.AddPolyContour(contours, isHole: false);
        if (PolygonOffset(contours, borderWidth, out var innerOutline)) polygon.AddPolyContour(innerOutline!, isHole: true);
        return Fill(polygon);
    }

    /// <summary>Creates a flat mesh that fills a polygon.</summary>
    static Mesh Fill(Polygon polygon)
    {
        var mesh = polygon.MeshFromContour(useY: false, edgeFlag: 0f);
        mesh.RecalculateBounds();
        return mesh;
    }
}
