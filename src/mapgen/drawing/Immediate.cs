namespace Trelm.MapGen;

/// <summary>
/// Draws simple shapes over the finished picture of a camera. Call <see cref="Open"/> first and <see cref="Close"/> last. In between, call
/// <see cref="Begin"/> for each kind of shape, <see cref="Vertex"/> for each corner, and then <see cref="End"/>.
/// </summary>
public static class Immediate
{
    static readonly CommandBuffer commands = new();
    static readonly List<Mesh> meshes = [];
    static readonly List<Vector3> corners = [];
    static readonly List<Color> colors = [];
    static Material? material;
    static Shape shape;
    static int used;

    static Immediate() => App.RunEnded += static () =>
    {
        meshes.Clear();
        Color = Color.White;
    };

    /// <summary>The kind of shape that the corners form. Its value is the number of corners of each shape.</summary>
    public enum Shape { Lines = 2, Triangles = 3, Quads = 4 }

    /// <summary>Colour of the corners that are added next.</summary>
    public static Color Color { get; set; } = Color.White;

    public static void Open(Camera camera, Material with)
    {
        (material, used) = (with, 0);
        commands.Clear();
        commands.SetTarget(camera.Target);
        // The camera may draw to only a part of its target, while these commands draw to the whole target. So scale and move the shapes to
        // the camera's viewport.
        var (area, size) = (camera.Viewport, new Vector2(camera.Viewport.Width, camera.Viewport.Height));
        var part = Matrix.Place(new(new Vector2(area.X, area.Y) * 2f + size - Vector2.One, 0f), Quaternion.Identity, new(size, 1f));
        commands.SetView(camera.WorldToCamera, part * camera.Projection);
    }

    public static void Begin(Shape kind)
    {
        shape = kind;
        corners.Clear();
        colors.Clear();
    }

    public static void Vertex(Vector3 corner)
    {
        corners.Add(corner);
        colors.Add(Color);
    }

    public static void End()
    {
        if (corners.Count == 0) return;
        if (used == meshes.Count) meshes.Add(new() { Dynamic = true });
        var mesh = meshes[used++];
        mesh.Clear();
        mesh.Positions.Set(corners);
        mesh.Colors.Set(colors);
        if (shape == Shape.Quads) mesh.SetQuads();
        else mesh.SetIndices([.. Enumerable.Range(0, corners.Count)], shape == Shape.Lines ? MeshTopology.Lines : MeshTopology.Triangles);
        commands.DrawMesh(mesh, Matrix.Identity, material!);
    }

    public static void Close() => Graphics.Execute(commands);
}
