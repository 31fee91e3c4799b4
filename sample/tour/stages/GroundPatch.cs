namespace Trelm.Sample.Tour;

/// <summary>Draws a flat patch on the ground, such as a shadow, bare earth or darker grass.</summary>
sealed class GroundPatch : Component
{
    /// <summary>The mesh of all patches, once it was created.</summary>
    static Mesh? square;

    readonly PropertyBlock tint = new();

    public Material? material;
    public Vector2 size = Vector2.One;
    public Color color = Color.Black;

    /// <summary>A horizontal square that faces up and is one unit wide.</summary>
    public static Mesh Square
    {
        get
        {
            if (square == null) square = MakeSquare();
            return square;
        }
    }

    protected override void OnLateFrame()
    {
        tint.SetColor("_Color", color);
        var scale = Matrix.Place(default, Quaternion.Identity, new(size.X, 1f, size.Y));
        Graphics.DrawMesh(Square, Transform.LocalToWorld * scale, material!, block: tint);
    }

    /// <summary>Makes the mesh of all patches, which get their size from the scale with which they are drawn.</summary>
    static Mesh MakeSquare()
    {
        var mesh = new Mesh { Name = "patch" };
        mesh.Positions.Set([new(-0.5f, 0f, -0.5f), new(-0.5f, 0f, 0.5f), new(0.5f, 0f, 0.5f), new(0.5f, 0f, -0.5f)]);
        mesh.Uv0.Set((ReadOnlySpan<Vector2>)[new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)]);
        mesh.SetQuads();
        return mesh;
    }
}
