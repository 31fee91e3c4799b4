using Silk.NET.OpenGL;
using Shader = Trelm.Engine.Shader;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures 1,000 instances of a mesh with 100 triangles, in batches of 128. Each instance has five vectors of its own. The baseline calls
/// OpenGL directly; the engine may take 1.2 times as long.
/// </summary>
public unsafe class InstancedDraws
{
    /// <summary>Number of instances in one draw call.</summary>
    const int Batch = 128;

    /// <summary>Number of vertex indices of the mesh: three for each of its 100 triangles.</summary>
    const int IndexCount = 300;

    /// <summary>Each instance has three rows of its matrix and five vectors, of 16 bytes each.</summary>
    const int VectorsPerInstance = 8, VectorSize = 16, InstanceSize = VectorsPerInstance * VectorSize;

    /// <summary>The shader properties that have a value for each instance.</summary>
    static readonly string[] names = ["_A", "_B", "_C", "_D", "_E"];

    /// <summary>The values of each property, one per instance.</summary>
    readonly Vector4[][] values = [.. names.Select((_, i) => Enumerable.Repeat(new Vector4(i * 0.2f), DrawingScene.Count).ToArray())];

    /// <summary>The contents of the baseline's vertex buffer: the matrix and the properties of all instances.</summary>
    readonly Vector4[] data = new Vector4[DrawingScene.Count * VectorsPerInstance];
    readonly PropertyBlock block = new();
    Mesh mesh = null!;
    Material material = null!;
    uint program, array, buffer;

    /// <summary>Prepares the baseline: an OpenGL program that reads the matrix and the values of each instance from a buffer.</summary>
    [GlobalSetup(Target = nameof(Bare))]
    public void SetUpBare()
    {
        DrawingScene.Open();
        program = DrawingScene.Program("""
            layout(location=0) in vec3 position;
            layout(location=1) in vec4 r0; layout(location=2) in vec4 r1; layout(location=3) in vec4 r2;
            layout(location=4) in vec4 a; layout(location=5) in vec4 b; layout(location=6) in vec4 c;
            layout(location=7) in vec4 d; layout(location=8) in vec4 e;
            uniform mat4 vp; out vec4 tint;
            void main()
            {
                vec4 p = vec4(position, 1);
                tint = a + b * c + d * e;
                gl_Position = vp * vec4(dot(r0, p), dot(r1, p), dot(r2, p), 1);
            }
            """, "in vec4 tint; out vec4 result; void main() { result = tint; }");
        array = DrawingScene.Buffers(DrawingScene.Tube(5, 10));
        buffer = DrawingScene.Gl.GenBuffer();
    }

    /// <summary>Prepares the same mesh and an equal shader for the engine.</summary>
    [GlobalSetup(Target = nameof(Engine))]
    public void SetUpEngine()
    {
        DrawingScene.Open();
        mesh = DrawingScene.Tube(5, 10);
        material = new(Shader.Load("""
            { "name": "Benchmark/Instanced" }
            VARYING vec4 tint;
            #vertex
            PER_INSTANCE vec4 _A; PER_INSTANCE vec4 _B; PER_INSTANCE vec4 _C; PER_INSTANCE vec4 _D; PER_INSTANCE vec4 _E;
            void main() { tint = _A + _B * _C + _D * _E; gl_Position = toClip(position); }
            #fragment
            void main() { result = tint; }
            """u8, "benchmark.shader"));
    }

    [GlobalCleanup]
    public void CleanUp() => DrawingScene.Leave();

    /// <summary>Fills a buffer with the values of all instances, and draws them in batches with direct OpenGL calls.</summary>
    [Benchmark(Baseline = true)]
    public void Bare()
    {
        var gl = DrawingScene.Gl;
        DrawingScene.BeginBare(program, array);
        for (var i = 0; i < DrawingScene.Count; i++)
        {
            ref readonly var place = ref DrawingScene.Places[i];
            var instance = data.AsSpan(i * VectorsPerInstance, VectorsPerInstance);
            instance[0] = place.GetRow(0);
            instance[1] = place.GetRow(1);
            instance[2] = place.GetRow(2);
            for (var property = 0; property < names.Length; property++) instance[3 + property] = values[property][i];
        }
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        gl.BufferData<Vector4>(BufferTargetARB.ArrayBuffer, data, BufferUsageARB.StreamDraw);
        for (var first = 0; first < DrawingScene.Count; first += Batch)
        {
            for (var location = 1u; location <= VectorsPerInstance; location++)
            {
                var offset = (void*)(first * InstanceSize + (location - 1) * VectorSize);
                gl.EnableVertexAttribArray(location);
                gl.VertexAttribPointer(location, 4, VertexAttribPointerType.Float, false, InstanceSize, offset);
                gl.VertexAttribDivisor(location, 1);
            }
            var count = (uint)Math.Min(Batch, DrawingScene.Count - first);
            gl.DrawElementsInstanced(PrimitiveType.Triangles, IndexCount, DrawElementsType.UnsignedInt, null, count);
        }
        gl.Finish();
    }

    /// <summary>Draws the same instances with the engine.</summary>
    [Benchmark]
    public void Engine()
    {
        for (var first = 0; first < DrawingScene.Count; first += Batch)
        {
            var count = Math.Min(Batch, DrawingScene.Count - first);
            for (var property = 0; property < names.Length; property++)
                block.SetVectors(names[property], values[property].AsSpan(first, count));
            Graphics.DrawInstances(mesh, DrawingScene.Places.AsSpan(first, count), material, block);
        }
        GameLoop.Step();
        DrawingScene.Gl.Finish();
    }
}
