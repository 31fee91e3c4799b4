using Silk.NET.OpenGL;
using Shader = Trelm.Engine.Shader;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures 1,000 draws of a small mesh, each with its own position and colour. The baseline calls OpenGL directly; the engine may take 1.5
/// times as long.
/// </summary>
public unsafe class SingleDraws
{
    readonly PropertyBlock block = new();
    Mesh mesh = null!;
    Material material = null!;
    uint program, array;

    /// <summary>The locations of the program's parameters.</summary>
    int place, color;

    /// <summary>Prepares the baseline: an OpenGL program with a transform and a colour as parameters.</summary>
    [GlobalSetup(Target = nameof(Bare))]
    public void SetUpBare()
    {
        DrawingScene.Open();
        program = DrawingScene.Program(
            """
            layout(location=0) in vec3 position;
            uniform mat4 vp, place; uniform vec4 color; out vec4 tint;
            void main() { tint = color; gl_Position = vp * (place * vec4(position, 1)); }
            """,
            "in vec4 tint; out vec4 result; void main() { result = tint; }");
        array = DrawingScene.Buffers(DrawingScene.Tube(4, 2));
        place = DrawingScene.Gl.GetUniformLocation(program, "place");
        color = DrawingScene.Gl.GetUniformLocation(program, "color");
    }

    [GlobalSetup(Target = nameof(Engine))]
    public void SetUpEngine()
    {
        DrawingScene.Open();
        mesh = DrawingScene.Tube(4, 2);
        material = new(Shader.Find("Unlit/Color"));
    }

    [GlobalCleanup]
    public void CleanUp() => DrawingScene.Leave();

    /// <summary>Sets the transform and the colour of each object and draws it, with direct OpenGL calls.</summary>
    [Benchmark(Baseline = true)]
    public void Bare()
    {
        var gl = DrawingScene.Gl;
        DrawingScene.BeginBare(program, array);
        for (var i = 0; i < DrawingScene.Count; i++)
        {
            fixed (Matrix* at = &DrawingScene.Places[i]) gl.UniformMatrix4(place, 1, false, (float*)at);
            gl.Uniform4(color, i / 1000f, 0.5f, 1f, 1f);
            // The mesh has 16 triangles, and so 48 indices.
            gl.DrawElements(PrimitiveType.Triangles, 48, DrawElementsType.UnsignedInt, null);
        }
        gl.Finish();
    }

    /// <summary>Draws the same objects with the engine.</summary>
    [Benchmark]
    public void Engine()
    {
        for (var i = 0; i < DrawingScene.Count; i++)
        {
            block.SetColor("_Color", new(i / 1000f, 0.5f, 1f));
            Graphics.DrawMesh(mesh, DrawingScene.Places[i], material, block: block);
        }
        GameLoop.Step();
        DrawingScene.Gl.Finish();
    }
}
