using System.Runtime.InteropServices;
using Silk.NET.OpenGL;
using Shader = Trelm.Engine.Shader;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures meshes of coloured, textured quads that are filled again in every frame, like trails, borders and moving widgets. The baseline
/// calls OpenGL directly; the engine may take 1.5 times as long.
/// </summary>
public unsafe class MeshRefills
{
    Vector3[] positions = null!;
    Color[] colors = null!;
    Vector2[] uvs = null!;

    /// <summary>The contents of the baseline's vertex buffer: all positions, then all colours, then all texture coordinates.</summary>
    float[] data = null!;
    Mesh[] meshes = null!;
    Material material = null!;
    uint program;
    uint[] arrays = null!, buffers = null!;

    /// <summary>Number of meshes that share the 20,000 vertices: one large mesh, or many small ones.</summary>
    [Params(1, 100)]
    public int Meshes { get; set; }

    /// <summary>Number of vertices in each mesh.</summary>
    int Corners => 20000 / Meshes;

    /// <summary>Makes the positions, colours and texture coordinates with which the meshes are filled.</summary>
    void SetUp()
    {
        DrawingScene.Open();
        positions = new Vector3[Corners];
        colors = [.. Enumerable.Repeat(Color.Red, Corners)];
        uvs = new Vector2[Corners];
        data = new float[Corners * 9];
        for (var i = 0; i < Corners; i++)
        {
            // Small quads in rows of 100, with four corners each.
            var left = i / 4 % 100 * 0.5f - 25f;
            var isRight = i % 4 is 2 or 3;
            var isUpper = i % 4 is 1 or 2;
            positions[i] = new(left + (isRight ? 0.1f : 0f), isUpper ? 0.1f : 0f, i / 400);
        }
    }

    /// <summary>Prepares the baseline: an OpenGL program, and the buffers of each mesh.</summary>
    [GlobalSetup(Target = nameof(Bare))]
    public void SetUpBare()
    {
        SetUp();
        program = DrawingScene.Program(
            """
            layout(location=0) in vec3 position; layout(location=3) in vec4 color; layout(location=4) in vec2 uv;
            uniform mat4 vp; out vec4 tint;
            void main() { tint = color + uv.x; gl_Position = vp * vec4(position, 1); }
            """,
            "in vec4 tint; out vec4 result; void main() { result = tint; }");
        var mesh = new Mesh();
        mesh.Positions.Set(positions);
        mesh.SetQuads();
        arrays = [.. Enumerable.Range(0, Meshes).Select(_ => DrawingScene.Buffers(mesh))];
        buffers = [.. arrays.Select(_ => DrawingScene.Gl.GenBuffer())];
    }

    /// <summary>Prepares the same meshes and an equal shader for the engine.</summary>
    [GlobalSetup(Target = nameof(Engine))]
    public void SetUpEngine()
    {
        SetUp();
        meshes = [.. Enumerable.Range(0, Meshes).Select(_ => new Mesh { Dynamic = true })];
        material = new(Shader.Load("""
            { "name": "Benchmark/Refilled" }
            VARYING vec4 tint;
            #vertex
            void main() { tint = color + uv0.x; gl_Position = toClip(position); }
            #fragment
            void main() { result = tint; }
            """u8, "benchmark.shader"));
    }

    [GlobalCleanup]
    public void CleanUp() => DrawingScene.Leave();

    /// <summary>Fills the buffer of each mesh and draws it, with direct OpenGL calls.</summary>
    [Benchmark(Baseline = true)]
    public void Bare()
    {
        var gl = DrawingScene.Gl;
        DrawingScene.BeginBare(program, arrays[0]);
        for (var i = 0; i < Meshes; i++)
        {
            MemoryMarshal.Cast<Vector3, float>(positions).CopyTo(data);
            MemoryMarshal.Cast<Color, float>(colors).CopyTo(data.AsSpan(Corners * 3));
            MemoryMarshal.Cast<Vector2, float>(uvs).CopyTo(data.AsSpan(Corners * 7));
            gl.BindVertexArray(arrays[i]);
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffers[i]);
            gl.BufferData<float>(BufferTargetARB.ArrayBuffer, data, BufferUsageARB.StreamDraw);
            // Positions, colours and texture coordinates lie one after the other in the buffer. The loop goes over the location of each in
            // the shader, its numbers per corner, and how many numbers per corner lie before it.
            foreach (var (location, size, start) in (ReadOnlySpan<(uint, int, int)>)[(0, 3, 0), (3, 4, 3), (4, 2, 7)])
            {
                gl.EnableVertexAttribArray(location);
                gl.VertexAttribPointer(location, size, VertexAttribPointerType.Float, false, 0, (void*)(start * Corners * sizeof(float)));
            }
            // Each quad has four corners, and six indices for its two triangles.
            gl.DrawElements(PrimitiveType.Triangles, (uint)(Corners / 4 * 6), DrawElementsType.UnsignedInt, null);
        }
        gl.Finish();
    }

    /// <summary>Fills and draws the same meshes with the engine.</summary>
    [Benchmark]
    public void Engine()
    {
        foreach (var mesh in meshes)
        {
            mesh.Positions.Set(positions);
            mesh.Colors.Set(colors);
            mesh.Uv0.Set(uvs);
            mesh.SetQuads();
            Graphics.DrawMesh(mesh, Matrix.Identity, material);
        }
        GameLoop.Step();
        DrawingScene.Gl.Finish();
    }
}
