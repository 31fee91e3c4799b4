using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Draws a line through a list of points, as a flat band that always faces the camera.</summary>
public sealed class LineRenderer : Renderer
{
    readonly Mesh mesh = new() { Name = "line", Dynamic = true };
    readonly List<int> triangles = [];

    /// <summary>The points of the line in world space. A closed line has its first point again at the end.</summary>
    readonly List<Vector3> worldPoints = [];

    [Serialised] public List<Vector3> Positions { get; set; } = [];

    /// <summary>True when the positions are in world space, so that the line does not move with the object.</summary>
    [Serialised] public bool InWorld { get; set; } = true;

    /// <summary>True to connect the last point with the first.</summary>
    [Serialised] public bool Closed { get; set; }

    [Serialised] public float StartWidth { get; set; } = 1f;
    [Serialised] public float EndWidth { get; set; } = 1f;
    [Serialised] public Color StartColor { get; set; } = Color.White;
    [Serialised] public Color EndColor { get; set; } = Color.White;

    private protected override Mesh? Geometry => mesh;
    private protected override bool IsInWorld => true;

    public void SetPositions(ReadOnlySpan<Vector3> positions)
    {
        Positions.Clear();
        Positions.AddRange(positions);
    }

    /// <summary>Fills the mesh with a band along the points, with two vertices on opposite sides of each point.</summary>
    private protected override void Prepare(Camera? camera)
    {
        GatherPoints();
        // A line needs at least two points.
        var pointCount = worldPoints.Count < 2 ? 0 : worldPoints.Count;
        var points = CollectionsMarshal.AsSpan(worldPoints);
        var positions = mesh.Positions.Resize(pointCount * 2);
        var colors = mesh.Colors.Resize(pointCount * 2);
        var uvs = mesh.Uv0.Resize(pointCount * 2);
        for (var i = 0; i < pointCount; i++)
        {
            // The direction of the line at a point leads from the previous point to the next. Where a closed line starts and ends, the
            // neighbour on the other side is the second point or the last but one, because the first and last point are the same.
            var previous = i > 0 ? points[i - 1] : points[Closed ? pointCount - 2 : 0];
            var next = i < pointCount - 1 ? points[i + 1] : points[Closed ? 1 : i];
            var progress = (float)i / (pointCount - 1);
            var halfWidth = Maths.Lerp(StartWidth, EndWidth, progress) * 0.5f;
            var side = Vector3.Cross(next - previous, ToViewer(camera, points[i])).Normalised() * halfWidth;
            var color = Color.Lerp(StartColor, EndColor, progress);

            positions[i * 2] = points[i] + side;
            positions[i * 2 + 1] = points[i] - side;
            uvs[i * 2] = new(progress, 1f);
            uvs[i * 2 + 1] = new(progress, 0f);
            colors[i * 2] = color;
            colors[i * 2 + 1] = color;
        }
        // Each section between two points has two triangles with three corners each.
        var hasNewPointCount = triangles.Count != Math.Max(0, pointCount - 1) * 6;
        // Connect() also updates the bounds of the mesh.
        if (hasNewPointCount) Connect(pointCount);
        else mesh.RecalculateBounds();
    }

    protected override void OnRelease() => DestroyNow(mesh);

    /// <summary>Returns the direction from a point to the camera. Without a camera, the line faces up.</summary>
    static Vector3 ToViewer(Camera? camera, Vector3 point)
    {
        if (camera == null) return Vector3.UnitY;
        return camera.Orthographic ? -camera.Transform.Forward : camera.Transform.Position - point;
    }

    /// <summary>Converts the points of the line to world space and stores them in <see cref="worldPoints"/>.</summary>
    void GatherPoints()
    {
        worldPoints.Clear();
        var place = InWorld ? Matrix.Identity : Transform.LocalToWorld;
        foreach (var point in Positions) worldPoints.Add(place.Point(point));
        if (Closed && worldPoints.Count > 2) worldPoints.Add(worldPoints[0]);
    }

    /// <summary>Sets the triangles of the mesh: two between each point and the next one.</summary>
    void Connect(int pointCount)
    {
        triangles.Clear();
        for (var i = 0; i + 1 < pointCount; i++)
        {
            var corner = i * 2;
            triangles.AddRange(corner, corner + 2, corner + 1, corner + 1, corner + 2, corner + 3);
        }
        mesh.SetTriangles(triangles);
    }
}
