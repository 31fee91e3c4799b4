using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Draws a line through a list of points, as a flat band that always faces the camera.</summary>
public sealed class LineRenderer : Renderer
{
    readonly Mesh mesh = new() { Name = "line", Dynamic = true };
    readonly List<int> triangles = [];
    readonly List<Vector3> world = [];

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

    private protected override void Prepare(Camera? camera)
    {
        GatherPoints();
        var count = world.Count < 2 ? 0 : world.Count;
        var points = CollectionsMarshal.AsSpan(world);
        var positions = mesh.Positions.Resize(count * 2);
        var colors = mesh.Colors.Resize(count * 2);
        var uvs = mesh.Uv0.Resize(count * 2);
        for (var i = 0; i < count; i++)
        {
            // The line's direction here is that from the previous to the next point. A closed line repeats its first point at the end, so
            // at the seam the neighbour is one point farther.
            Vector3 before = points[i > 0 ? i - 1 : Closed ? count - 2 : 0], after = points[i < count - 1 ? i + 1 : Closed ? 1 : i];
            var along = (float)i / (count - 1);
            var side = Vector3.Cross(after - before, ToViewer(camera, points[i])).Normalised() * (Maths.Lerp(StartWidth, EndWidth, along) * 0.5f);
            (positions[i * 2], positions[i * 2 + 1]) = (points[i] + side, points[i] - side);
            (uvs[i * 2], uvs[i * 2 + 1]) = (new(along, 1f), new(along, 0f));
            colors[i * 2] = colors[i * 2 + 1] = Color.Lerp(StartColor, EndColor, along);
        }
        if (triangles.Count != Math.Max(0, count - 1) * 6) Connect(count);
        else mesh.RecalculateBounds();
    }

    protected override void OnRelease() => DestroyNow(mesh);

    static Vector3 ToViewer(Camera? camera, Vector3 point) =>
        camera == null ? Vector3.UnitY : camera.Orthographic ? -camera.Transform.Forward : camera.Transform.Position - point;

    void GatherPoints()
    {
        world.Clear();
        var place = InWorld ? Matrix.Identity : Transform.LocalToWorld;
        foreach (var point in Positions) world.Add(place.Point(point));
        if (Closed && world.Count > 2) world.Add(world[0]);
    }

    void Connect(int count)
    {
        triangles.Clear();
        for (var i = 0; i + 1 < count; i++)
        {
            var a = i * 2;
            triangles.AddRange(a, a + 2, a + 1, a + 1, a + 2, a + 3);
        }
        mesh.SetTriangles(triangles);
    }
}
