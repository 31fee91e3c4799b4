namespace Trelm.MapGen;

/// <summary>
/// Draws simple shapes over the finished picture of a camera. Call <see cref="Open"/> first and <see cref="Close"/> last. In between, call
/// <see cref="Begin"/> for each kind of shape, <see cref="Vertex"/> for each corner, and then <see cref="End"/>.
/// </summary>
public static class Immediate
{
    static readonly CommandBuffer commands = new();

    /// <summary>Meshes for the shapes. They are kept after drawing, and used again for the next picture.</summary>
    static readonly List<Mesh> meshes = [];

    /// <summary>The corners since <see cref="Begin"/>, and their colours.</summary>
    static readonly List<Vector3> corners = [];
    static readonly List<Color> colors = [];
    static Material? material;
    static Shape shape;

    /// <summary>Number of meshes that the current picture uses.</summary>
    static int usedMeshCount;

    static Immediate() => App.RunEnded += static () =>
    {
        meshes.Clear();
        Color = Color.White;
    };

    /// <summary>The kind of shape that the corners form. Its value is the number of corners of each shape.</summary>
    public enum Shape { Lines = 2, Triangles = 3, Quads = 4 }

    /// <summary>Colour of the corners that are added next.</summary>
    public static Color Color { get; set; } = Color.White;

    /// <summary>Starts to draw over the picture of a camera.</summary>
    /// <param name="shapeMaterial">The material for all shapes.</param>
    public static void Open(Camera camera, Material shapeMaterial)
    {
        material = shapeMaterial;
        usedMeshCount = 0;
        commands.Clear();
        commands.SetTarget(camera.Target);
        // The camera may draw to only a part of its target, while these commands draw to the whole target. So scale and move the shapes to
        // the camera's viewport. Its coordinates go from 0 to 1, while those of the shapes go from -1 to 1 at this point.
        var viewport = camera.Viewport;
        Vector2 size = new(viewport.Width, viewport.Height);
        var center = new Vector2(viewport.X, viewport.Y) * 2f + size - Vector2.One;
        var toViewport = Matrix.Place(new(center, 0f), Quaternion.Identity, new(size, 1f));
        commands.SetView(camera.WorldToCamera, toViewport * camera.Projection);
    }

    /// <summary>Starts a group of shapes of the same kind.</summary>
    public static void Begin(Shape kind)
    {
        shape = kind;
        corners.Clear();
        colors.Clear();
    }

    /// <summary>Adds a corner in the current <see cref="Color"/>.</summary>
    public static void Vertex(Vector3 corner)
    {
        corners.Add(corner);
        colors.Add(Color);
    }

    /// <summary>Ends a group of shapes. They are drawn by <see cref="Close"/>.</summary>
    public static void End()
    {
        if (corners.Count == 0) return;
        if (usedMeshCount == meshes.Count) meshes.Add(new() { Dynamic = true });
        var mesh = meshes[usedMeshCount++];
        mesh.Clear();
        mesh.Positions.Set(corners);
        mesh.Colors.Set(colors);
        if (shape == Shape.Quads) mesh.SetQuads();
        else mesh.SetIndices([.. Enumerable.Range(0, corners.Count)], shape == Shape.Lines ? MeshTopology.Lines : MeshTopology.Triangles);
        commands.DrawMesh(mesh, Matrix.Identity, material!);
    }

    /// <summary>Draws all shapes.</summary>
    public static void Close() => Graphics.Execute(commands);
}
