using System.Text;

namespace Trelm.Engine.Tests;

public class MaterialTests : DrawingTest
{
    /// <summary>A shader whose keyword, properties and second pass have visible effects.</summary>
    const string Switched = """
        {
            "name": "Test/Switched",
            "keywords": ["RED", "UNUSED"],
            "depthTest": "_ZTest",
            "properties": { "_Declared": [0, 1, 0, 1], "_ZTest": 4 },
            "passes": [{ "name": "first" }, { "name": "second", "lod": 200 }]
        }
        #vertex
        void main() { gl_Position = toClip(position); }
        #fragment first
        uniform vec4 _Declared;
        uniform vec4 _Free;
        void main()
        {
        #ifdef RED
            result = vec4(1, 0, 0, 1);
        #else
            result = _Declared + _Free;
        #endif
        }
        #fragment second
        void main() { discard; }
        """;

    static Shader Load(string text, string name = "test.shader") => Shader.Load(Encoding.UTF8.GetBytes(text), name)!;

    /// <summary>Draws a square with a material in a new frame, and returns the colour in the middle of the screen.</summary>
    Color Draw(Material material, PropertyBlock? block = null, float z = 0f)
    {
        Graphics.DrawMesh(Square(), Matrix.Translate(new(0f, 0f, z)), material, block: block);
        GameLoop.Step();
        return Pixel(Width / 2, Height / 2);
    }

    [Fact]
    public void Shader_values_come_from_the_block_then_the_material_then_the_globals()
    {
        AddCamera();
        var material = new Material(Load(Switched));
        ShaderGlobals.SetColor("_Declared", Color.White);
        ShaderGlobals.SetColor("_Free", Color.Blue);
        // The shader adds both colours. It has a default for _Declared, which is green and takes precedence over the global value.
        AssertColor(new(0f, 1f, 1f), Draw(material));
        material.SetColor("_Free", Color.Clear);
        AssertColor(Color.Green, Draw(material));
        var block = new PropertyBlock();
        block.SetColor("_Declared", Color.Red);
        block.SetColor(-1, Color.White);    // The number -1 stands for no property.
        Graphics.DrawMesh(Square(), Matrix.Identity, material, block: block);
        // The block was copied when the square was added, so this change has no effect.
        block.SetColor("_Declared", Color.White);
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(Width / 2, Height / 2));
        AssertColor(Color.Green, Draw(material));
    }

    [Fact]
    public void Keywords_select_the_shader_variant_and_a_property_the_depth_test()
    {
        AddCamera();
        var material = new Material(Load(Switched));
        // Without the keyword RED, the shader draws its default colour, which is green, plus _Free. Clear is 0, so the sum stays green.
        material.SetColor("_Free", Color.Clear);
        material.EnableKeyword("RED");
        AssertColor(Color.Red, Draw(material));
        material.DisableKeyword("RED");
        // The shader does not declare this keyword, so it has no effect.
        material.EnableKeyword("UNKNOWN");
        AssertColor(Color.Green, Draw(material));

        // The blue square is nearer to the camera.
        Graphics.DrawMesh(Square(), Matrix.Translate(new(0f, 0f, -1f)), Plain(Color.Blue));
        AssertColor(Color.Blue, Draw(material));
        // This depth test lets the green square cover everything at another distance, even the nearer blue square.
        var block = new PropertyBlock();
        block.SetFloat("_ZTest", (int)DepthTest.NotEqual);
        Graphics.DrawMesh(Square(), Matrix.Translate(new(0f, 0f, -1f)), Plain(Color.Blue));
        AssertColor(Color.Green, Draw(material, block));
    }

    [Fact]
    public void Draws_are_sorted_by_render_queue_and_then_from_far_to_near()
    {
        AddCamera();
        Material Flat(Color color, int queue) => new(Shader.Find("Unlit/Transparent Colored")) { Color = color, RenderQueue = queue };
        var renderer = new GameObject("square").Add<MeshRenderer>();
        renderer.Mesh = Square();
        renderer.SharedMaterial = Flat(Color.Green, 3002);
        // The yellow square is the nearest to the camera, followed by the green and the red one. But only the queue decides the order: the
        // green square has the highest queue, so it is drawn last and covers the others.
        renderer.Transform.Position = new(0f, 0f, -3f);
        Graphics.DrawMesh(Square(), Matrix.Identity, Flat(Color.Red, 3001));
        Graphics.DrawMesh(Square(0.5f), Matrix.Translate(new(0f, 0f, -4f)), Flat(Color.Yellow, 3000));
        GameLoop.Step();
        AssertColor(Color.Green, Pixel(Width / 2, Height / 2));
        // With the lowest queue, the green square is drawn first, so the red one covers it.
        renderer.SharedMaterial!.RenderQueue = 2999;
        Graphics.DrawMesh(Square(), Matrix.Identity, Flat(Color.Red, 3001));
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(Width / 2, Height / 2));

        // Within one queue, the nearer square covers the farther one.
        Graphics.DrawMesh(Square(), Matrix.Translate(new(0f, 0f, -5f)), Flat(Color.Blue, 3005));
        Graphics.DrawMesh(Square(), Matrix.Translate(new(0f, 0f, 5f)), Flat(Color.Yellow, 3005));
        GameLoop.Step();
        AssertColor(Color.Blue, Pixel(Width / 2, Height / 2));
    }

    [Fact]
    public void Renderer_shares_its_material_until_its_Material_property_is_used()
    {
        AddCamera();
        var shared = Plain(Color.Red);
        // Adds a square with the shared material.
        MeshRenderer Add(float x)
        {
            var renderer = new GameObject("square").Add<MeshRenderer>();
            renderer.Mesh = Square(0.5f);
            renderer.SharedMaterial = shared;
            renderer.Transform.Position = new(x, 0f, 0f);
            return renderer;
        }
        MeshRenderer left = Add(-0.5f), right = Add(0.5f);
        // The Material property gives the right renderer a copy of its own, so only this renderer becomes green.
        right.Material!.Color = Color.Green;
        Assert.Same(shared, left.SharedMaterial);
        Assert.Same(right.Material, right.SharedMaterial);
        var block = new PropertyBlock();
        GameLoop.Step();
        AssertColor(Color.Red, PixelAt(-0.5f, 0f));
        AssertColor(Color.Green, PixelAt(0.5f, 0f));
        Assert.True(left.IsVisible);

        // A property block is another way to change the colour of a single renderer. The renderer copies the values of the block.
        block.SetColor("_Color", Color.Blue);
        left.SetBlock(block);
        block.Clear();
        left.GetBlock(block);
        Assert.Equal(Color.Blue, block.GetColor("_Color"));
        // At the same time, move the right renderer out of the picture. It counts as visible until a whole frame has passed without it.
        right.Transform.Position = new(100f, 0f, 0f);
        GameLoop.Step();
        GameLoop.Step();
        AssertColor(Color.Blue, PixelAt(-0.5f, 0f));
        Assert.False(right.IsVisible);
    }

    [Theory]
    [InlineData(
        "{ \"name\": \"Test/Bad\" }\n#vertex\nvoid main() { gl_Position = toClip(position); }\n" +
        "#fragment\nvoid main()\n{\n    result = vec5(1);\n}",
        "bad.shader line 7")]
    [InlineData("{ \"name\": \"Test/Bad\", \"blend\": \"strange\" }", "strange")]
    [InlineData("{ \"name\": 5 }", "bad.shader")]
    [InlineData("no head at all", "bad.shader")]
    public void Damaged_shader_returns_null_and_logs_one_error_that_names_the_place(string text, string place)
    {
        Assert.Null(Shader.Load(Encoding.UTF8.GetBytes(text), "bad.shader"));
        Assert.Contains(place, Assert.Single(Errors));
        Assert.Null(Shader.Find("Test/Bad"));
        Errors.Clear();
    }

    [Fact]
    public void Shader_errors_name_the_included_file_that_contains_the_mistake()
    {
        const string shader = """
            {
                "name": "Test/Sharing",
                "include": ["half.glsl"]
            }
            #vertex
            void main() { gl_Position = toClip(position); }
            #fragment
            void main() { result = halved(vec4(1.0)); }
            """, shared = "const float part = 0.5;\n#fragment\nvec4 halved(vec4 whole) { return whole * part; }";

        AddCamera();
        var sharing = Shader.Load(Encoding.UTF8.GetBytes(shader), "test.shader", name => name == "half.glsl" ? shared : null);
        Graphics.DrawMesh(Square(), Matrix.Identity, new(sharing));
        GameLoop.Step();
        AssertColor(Color.Grey, Pixel(Width / 2, Height / 2));

        // The mistakes are: a fourth line in the included text, a wrong name in line 8 of the shader, and a missing text.
        Shader.Load(Encoding.UTF8.GetBytes(shader), "test.shader", _ => shared + "\nvec4 wrong = 1;");
        Shader.Load(Encoding.UTF8.GetBytes(shader.Replace("halved", "thirded")), "test.shader", _ => shared);
        Shader.Load(Encoding.UTF8.GetBytes(shader), "test.shader");
        Assert.Collection(
            Errors,
            error => Assert.Contains("half.glsl line 4", error),
            error => Assert.Contains("test.shader line 8", error),
            error => Assert.Contains("half.glsl", error));
        Errors.Clear();
    }

    [Fact]
    public void Every_built_in_shader_compiles_in_all_its_variants()
    {
        foreach (var file in typeof(Shader).Assembly.GetManifestResourceNames().Where(name => name.EndsWith(".shader")))
        {
            // The name of a built-in shader is that of its file, with slashes instead of hyphens.
            var shader = Shader.Find(file["shaders/".Length..^".shader".Length].Replace('-', '/'))!;
            foreach (var pass in shader.Passes)
                foreach (var mask in (ulong[])[0, Shader.Instanced, Shader.Skinned, ulong.MaxValue])
                    Assert.NotNull(shader.Program(GlDevice.Current!, pass, mask));
        }
    }
}
