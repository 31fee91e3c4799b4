namespace Trelm.Engine;

/// <summary>Draws text in the world, centred on its object. All texts with the same font share one material.</summary>
public sealed class TextMesh : Renderer
{
    /// <summary>
    /// Font size in pixels with which the glyphs are drawn into the atlas. They are then scaled to their size in the world.
    /// </summary>
    const int Pixels = 64;

    static readonly int mainTexture = ShaderProperty.Id("_MainTex");
    static readonly TextLayout layout = new();

    /// <summary>Number that increases when all texts have to be filled again, because the loaded fonts or the atlas have changed.</summary>
    static int currentVersion;

    readonly Mesh mesh = new() { Name = "text", Dynamic = true };

    /// <summary>The atlas texture to which the texture coordinates of the mesh refer.</summary>
    Texture? usedTexture;

    /// <summary>The value that <see cref="currentVersion"/> had when the mesh was last filled.</summary>
    int filledVersion;
    bool hasChanged = true;

    static TextMesh()
    {
        Font.Changed += static () => currentVersion++;
        GlyphAtlas.Moved += static () => currentVersion++;
    }

    [Serialised] public string Text { get; set => Change(ref field, value ?? ""); } = "";
    [Serialised] public Color Color { get; set => Change(ref field, value); } = Color.White;

    /// <summary>The height of a line in world units.</summary>
    [Serialised] public float Size { get; set => Change(ref field, value); } = 1f;

    [Serialised]
    public Font? Font
    {
        get;
        set
        {
            Change(ref field, value);
            SharedMaterial = value != null ? value!.Material : null;
        }
    }

    private protected override Mesh Geometry => mesh;

    /// <summary>Fills the mesh again if the text, the loaded fonts or the atlas have changed.</summary>
    private protected override void Prepare(Camera? camera)
    {
        if (!hasChanged && filledVersion == currentVersion) return;
        // Filling the mesh draws new glyphs, for which the atlas may move all glyphs to another texture. The mesh has to be filled again
        // then.
        do
        {
            hasChanged = false;
            filledVersion = currentVersion;
            usedTexture = GlyphAtlas.Shared.Texture;
            Fill();
        }
        while (!ReferenceEquals(usedTexture, GlyphAtlas.Shared.Texture));
        // Set the texture for this text alone. The shared material may have another one, because the atlas changes its texture when it is
        // full.
        values.Set(mainTexture, usedTexture);
    }

    protected override void OnRelease()
    {
        DestroyNow(mesh);
        base.OnRelease();
    }

    /// <summary>Lays out the text and fills the mesh with a quad for each visible glyph.</summary>
    void Fill()
    {
        mesh.Clear();
        if (Font == null || Text.Length == 0) return;
        layout.Read(Font!, Text);
        layout.Arrange(Size);
        layout.Place(layout.Size.X, TextAlignment.Center);
        var quadCount = 0;
        foreach (ref readonly var glyph in layout.Glyphs)
            if (!GlyphAtlas.Shared.Find(glyph.Id, Pixels).IsEmpty) quadCount++;

        var positions = mesh.Positions.Resize(quadCount * 4);
        var uvs = mesh.Uv0.Resize(quadCount * 4);
        mesh.Colors.Resize(quadCount * 4).Fill(Color);
        // The layout measures from the top left of the text with y upwards. Move all glyphs, so that the object is in the middle.
        var center = layout.Size * 0.5f;
        var firstCorner = 0;
        foreach (ref readonly var glyph in layout.Glyphs)
        {
            ref readonly var picture = ref GlyphAtlas.Shared.Find(glyph.Id, Pixels);
            if (picture.IsEmpty) continue;
            var place = picture.Place;
            var left = glyph.X - center.X + place.X * Size;
            var right = left + place.Width * Size;
            var bottom = glyph.Y + center.Y + place.Y * Size;
            var top = bottom + place.Height * Size;
            ReadOnlySpan<Vector3> corners = [new(left, bottom, 0f), new(left, top, 0f), new(right, top, 0f), new(right, bottom, 0f)];
            corners.CopyTo(positions[firstCorner..]);

            var uv = picture.Uv;
            ReadOnlySpan<Vector2> uvCorners = [new(uv.X, uv.Y), new(uv.X, uv.Top), new(uv.Right, uv.Top), new(uv.Right, uv.Y)];
            uvCorners.CopyTo(uvs[firstCorner..]);
            firstCorner += 4;
        }
        mesh.SetQuads();
    }

    /// <summary>Sets a property and makes sure that the mesh is filled again before it is next drawn.</summary>
    void Change<T>(ref T field, T value)
    {
        field = value;
        hasChanged = true;
    }
}
