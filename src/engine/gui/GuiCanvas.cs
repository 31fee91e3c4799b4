namespace Trelm.Engine;

/// <summary>
/// Collects the rectangles of the GUI, clips them to the visible area, and draws them over the finished picture in the order in which they
/// were added. All positions are in pixels from the top left.
/// </summary>
sealed class GuiCanvas
{
    static readonly ShaderProperty mainTexture = ShaderProperty.Id("_MainTex");

    readonly Mesh mesh = new() { Name = "gui", Dynamic = true };
    readonly CommandBuffer commands = new() { Name = "gui" };
    readonly PropertyBlock block = new();
    readonly List<Vector3> positions = [];
    readonly List<Vector2> uvs = [];
    readonly List<Color> colors = [];

    /// <summary>Runs of rectangles that have the same texture and are drawn together, each with the index after its last vertex.</summary>
    readonly List<(Texture Texture, int EndVertex)> runs = [];

    Material? material;

    /// <summary>The clipping area. Nothing is drawn outside of it.</summary>
    public Rect Visible { get; set; }

    /// <summary>Returns the visible part of an area. The result has no positive width or height when nothing is visible.</summary>
    public Rect Cut(in Rect area) => Rect.FromEdges(
        MathF.Max(area.X, Visible.X), MathF.Max(area.Y, Visible.Y), MathF.Min(area.Right, Visible.Right), MathF.Min(area.Top, Visible.Top));

    /// <summary>Adds a rectangle with a part of a texture.</summary>
    /// <param name="uv">The part of the texture to draw, in texture coordinates from the bottom left.</param>
    public void Add(Texture texture, in Rect area, in Rect uv, Color color)
    {
        var cut = Cut(area);
        if (cut.Width <= 0f || cut.Height <= 0f) return;

        // Cut off the same parts of the texture as of the area. Areas count y from the top and textures from the bottom. So Rect.Top, the
        // largest y, is the lower edge of an area but the upper edge of a part of a texture.
        var uvLeft = uv.X + uv.Width * ((cut.X - area.X) / area.Width);
        var uvRight = uv.X + uv.Width * ((cut.Right - area.X) / area.Width);
        var uvTop = uv.Top - uv.Height * ((cut.Y - area.Y) / area.Height);
        var uvBottom = uv.Top - uv.Height * ((cut.Top - area.Y) / area.Height);
        positions.AddRange(new(cut.X, cut.Y, 0f), new(cut.Right, cut.Y, 0f), new(cut.Right, cut.Top, 0f), new(cut.X, cut.Top, 0f));
        uvs.AddRange(new(uvLeft, uvTop), new(uvRight, uvTop), new(uvRight, uvBottom), new(uvLeft, uvBottom));
        colors.AddRange(color, color, color, color);
        // Successive rectangles with the same texture form a run, which is drawn at once. Replace the last run by a longer one if possible.
        var continuesLastRun = runs.Count > 0 && ReferenceEquals(runs[^1].Texture, texture);
        if (continuesLastRun) runs.RemoveAt(runs.Count - 1);
        runs.Add((texture, positions.Count));
    }

    /// <summary>Draws all rectangles to the screen, and removes them afterwards.</summary>
    public void Draw()
    {
        if (runs.Count == 0) return;
        if (material is null)
        {
            material = new Material(Shader.Find("Unlit/Transparent Colored")!) { Name = "gui" };
            material.SetInt(ShaderProperty.Id("_ZTest"), (int)DepthTest.Always);
        }
        FillMesh();
        commands.Clear();
        commands.SetTarget(null);
        // Positions count from the top left, so the bottom of the picture has the largest y.
        var projection = Matrix.Orthographic(left: 0f, right: Screen.Width, bottom: Screen.Height, top: 0f, near: -1f, far: 1f);
        commands.SetView(Matrix.Identity, projection);
        for (var i = 0; i < runs.Count; i++)
        {
            block.SetTexture(mainTexture, runs[i].Texture);
            commands.DrawMesh(mesh, Matrix.Identity, material, subMesh: i, block: block);
        }
        Graphics.Execute(commands);
        positions.Clear();
        uvs.Clear();
        colors.Clear();
        runs.Clear();
    }

    /// <summary>
    /// Fills the mesh with all rectangles. Successive rectangles with the same texture form a sub-mesh, because a draw can use only one
    /// texture.
    /// </summary>
    void FillMesh()
    {
        mesh.Positions.Set(positions);
        mesh.Uv0.Set(uvs);
        mesh.Colors.Set(colors);
        mesh.SubMeshCount = runs.Count;
        var firstVertex = 0;
        for (var i = 0; i < runs.Count; i++)
        {
            var endVertex = runs[i].EndVertex;
            // Each rectangle has four vertices.
            mesh.SetQuads((firstVertex / 4)..(endVertex / 4), subMesh: i, keepBounds: true);
            firstVertex = endVertex;
        }
    }
}
