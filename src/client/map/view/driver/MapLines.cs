using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A smooth line on the map, which is drawn as a ribbon.</summary>
public sealed class MapLines
{
    /// <summary>Number of points of the smoothed line between two of the points that define the line.</summary>
    const int SamplesPerSpan = 10;

    /// <summary>Points of the route while <see cref="MergeLineMesh"/> builds its mesh.</summary>
    static readonly List<Vector2> customDetailPosition = new(1024);

    /// <summary>The points that define the line.</summary>
    public List<Vector2> positions = [];

    /// <summary>The direction of the line at each of the <see cref="positions"/>, as a vector of length 1.</summary>
    public List<Vector2> dirs = [];

    /// <summary>The points of the smoothed line, or null before the first call of <see cref="GetDetailPosition"/>.</summary>
    [NonSerialized] public List<Vector2>? detailedPosition;

    Mesh? spPathMesh;

    /// <summary>The mesh of a route, which <see cref="MergeLineMesh"/> joins from several lines.</summary>
    public static Mesh? customMeshLine;

    /// <summary>Returns true when there are enough points to draw a line.</summary>
    public bool IsValid() => positions.Count > 1;

    /// <summary>
    /// Inserts a point into the line. The direction there leads from the point before to the point after the new one. At an end of the
    /// line, it leads from or to the only neighbour, whose own direction is updated, too. All other points keep their direction.
    /// </summary>
    /// <param name="idx">Index at which the point is inserted. Any index outside of the list appends the point.</param>
    public void AddPoint(Vector2 pos, int idx)
    {
        var count = positions.Count;
        if (idx < 0 || idx > count) idx = count;
        Vector2 direction = default;
        if (count > 0)
        {
            // At an end of the line, the point that was there so far now has a neighbour on both sides, so its direction changes, too.
            if (idx == count)
            {
                direction = pos - positions[^1];
                dirs[^1] = (pos - positions[Math.Max(count - 2, 0)]).Normalised();
            }
            else if (idx == 0)
            {
                direction = positions[0] - pos;
                dirs[0] = (positions[Math.Min(1, count - 1)] - pos).Normalised();
            }
            else direction = positions[idx] - positions[idx - 1];
        }
        positions.Insert(idx, pos);
        dirs.Insert(idx, direction.Normalised());
    }

    public void RemovePoint(int idx)
    {
        if ((uint)idx >= (uint)positions.Count) return;
        positions.RemoveAt(idx);
        dirs.RemoveAt(idx);
    }

    /// <summary>
    /// Returns the points of the smoothed line, or null when there is no line. While the game runs, the points are computed only once, with
    /// the scale of the first call.
    /// </summary>
    public List<Vector2>? GetDetailPosition(float scale)
    {
        if (App.IsPlaying && detailedPosition is { Count: > 0 }) return detailedPosition;
        var scaledPositions = positions.ConvertAll(position => position * scale);
        detailedPosition = MathUtils.HermiteSplineProjected(scaledPositions, dirs, SamplesPerSpan);
        return detailedPosition;
    }

    /// <summary>
    /// Returns the mesh of the line, or null when there is no line. The mesh is made only once, with the scale of the first call.
    /// </summary>
    public Mesh? GetMesh(float scale)
    {
        if (spPathMesh == null && GetDetailPosition(scale) is { } points) spPathMesh = BuildRibbon(points);
        return spPathMesh;
    }

    /// <summary>Returns the first point of the smoothed line, and the direction of the line there in degrees.</summary>
    public void GetStartPosDir(out Vector3 position, out float angle) =>
        GetPosDir(index: 0, fromIndex: 0, toIndex: 1, out position, out angle);

    /// <summary>Returns the last point of the smoothed line, and the direction of the line there in degrees.</summary>
    public void GetEndPosDir(out Vector3 position, out float angle)
    {
        var last = (detailedPosition?.Count ?? 0) - 1;
        GetPosDir(index: last, fromIndex: last - 1, toIndex: last, out position, out angle);
    }

    /// <summary>Joins the first <paramref name="length"/> lines of an array into a single mesh, <see cref="customMeshLine"/>.</summary>
    public static Mesh? MergeLineMesh(CityLineData?[] cityLineData, int length, float scale)
    {
        EngineObject.DestroyNow(customMeshLine);
        customMeshLine = null;
        customDetailPosition.Clear();
        foreach (var part in cityLineData.AsSpan(0, length))
        {
            if (part?.mapLines?.GetDetailPosition(scale) is not { } points) continue;
            customDetailPosition.AddRange(points);
            // If the route follows this line from its end to its start, reverse the points that were just added.
            if (!part.isReverse) continue;
            var addedPoints = CollectionsMarshal.AsSpan(customDetailPosition)[^points.Count..];
            addedPoints.Reverse();
        }
        if (customDetailPosition.Count > 0) customMeshLine = BuildRibbon(customDetailPosition);
        return customMeshLine;
    }

    /// <summary>
    /// Builds the mesh of a ribbon along the points. The shader makes the ribbon wider than the mesh, so the bounds of the mesh are
    /// doubled. Otherwise the ribbon would disappear while part of it is still in view.
    /// </summary>
    static Mesh BuildRibbon(List<Vector2> points)
    {
        Mesh? mesh = null;
        MiscUtil.GenerateStripeMesh2D(ref mesh, points, scale: 1f, offset: 0f, MiscUtil.PlaneType.XZ, closed: false);
        mesh!.Bounds = mesh.Bounds with { Extents = mesh.Bounds.Extents * 2f };
        return mesh;
    }

    /// <summary>
    /// Returns the position of a point of the smoothed line, and the direction from one of its points to another in degrees. Both results
    /// are 0 when there is no smoothed line yet, or when it is only a single point.
    /// </summary>
    void GetPosDir(int index, int fromIndex, int toIndex, out Vector3 position, out float angle)
    {
        position = default;
        angle = 0f;
        // This only excludes a single point, which has no direction. All other smoothed lines have more than SamplesPerSpan points.
        if (detailedPosition is not { Count: > 2 } points) return;
        var direction = points[toIndex] - points[fromIndex];
        position = new(points[index].X, 0f, points[index].Y);

        // The angle is measured counter-clockwise from the south, so a line that runs to the east has 90 degrees. An object with its long
        // side along the x axis lies across the line when it is rotated by this angle.
        angle = MathF.Atan2(direction.Y, direction.X) * Maths.RadToDeg + 90f;
    }
}
