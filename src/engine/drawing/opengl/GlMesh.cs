using System.Buffers;
using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>A mesh on the graphics card. The vertex buffer contains the positions of all vertices, then all normals, and so on.</summary>
sealed unsafe class GlMesh : IDisposable
{
    readonly GlDevice device;

    /// <summary>The OpenGL vertex array, which stores where in the buffers each attribute is.</summary>
    readonly GlName layout;
    readonly GlName vertices, indices;

    /// <summary>Bit mask of the attributes that read one value per instance from a buffer.</summary>
    uint instanceAttributes;

    /// <summary>Creates the buffers, which are empty at first.</summary>
    public GlMesh(GlDevice device)
    {
        this.device = device;
        layout = new(device, GlKind.VertexArray);
        vertices = new(device, GlKind.Buffer);
        indices = new(device, GlKind.Buffer);
        // A vertex array remembers its index buffer, so this buffer is only bound once. The vertex buffer is bound when it is written.
        device.BindVertexArray(layout.Id);
        device.Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indices.Id);
    }

    public void Bind() => device.BindVertexArray(layout.Id);

    /// <summary>Uploads the data of all vertices.</summary>
    /// <param name="streams">The data in the order of <see cref="VertexAttribute"/>.</param>
    /// <param name="count">Number of vertices.</param>
    /// <param name="dynamic">True when the data will change often.</param>
    public void WriteVertices(ReadOnlySpan<VertexStream> streams, int count, bool dynamic)
    {
        Bind();
        var gl = device.Gl;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertices.Id);
        var totalLength = 0;
        foreach (var stream in streams)
            if (IsComplete(stream, count)) totalLength += stream.Data.Length;

        // PERF: collect all data before the upload, because drivers are slow when a buffer is filled in several steps.
        var buffer = ArrayPool<float>.Shared.Rent(totalLength);
        var start = 0;
        for (var attribute = 0u; attribute < streams.Length; attribute++)
        {
            var stream = streams[(int)attribute];
            if (!IsComplete(stream, count))
            {
                gl.DisableVertexAttribArray(attribute);
                continue;
            }
            stream.Data.CopyTo(buffer.AsSpan(start));
            var offset = (void*)((nint)start * sizeof(float));
            gl.EnableVertexAttribArray(attribute);
            gl.VertexAttribPointer(attribute, stream.Components, VertexAttribPointerType.Float, normalized: false, stride: 0, offset);
            start += stream.Data.Length;
        }
        gl.BufferData(BufferTargetARB.ArrayBuffer, (ReadOnlySpan<float>)buffer.AsSpan(0, totalLength), Usage(dynamic));
        ArrayPool<float>.Shared.Return(buffer);
    }

    public void WriteIndices(ReadOnlySpan<int> values, bool dynamic)
    {
        Bind();
        device.Gl.BufferData(BufferTargetARB.ElementArrayBuffer, values, Usage(dynamic));
    }

    /// <summary>Makes an attribute read one value for each instance from the bound buffer, starting at an offset in bytes.</summary>
    public void SetInstances(uint attribute, int offset)
    {
        var bit = 1u << (int)attribute;
        if ((instanceAttributes & bit) == 0)
        {
            instanceAttributes |= bit;
            device.Gl.EnableVertexAttribArray(attribute);
            // With a divisor of 1, the attribute goes on to its next value after each instance instead of after each vertex.
            device.Gl.VertexAttribDivisor(attribute, 1);
        }
        device.Gl.VertexAttribPointer(attribute, size: 4, VertexAttribPointerType.Float, normalized: false, stride: 0, (void*)offset);
    }

    /// <summary>Gives an attribute the same value for all instances.</summary>
    public void SetShared(uint attribute, Vector4 value)
    {
        var bit = 1u << (int)attribute;
        if ((instanceAttributes & bit) != 0)
        {
            instanceAttributes &= ~bit;
            device.Gl.DisableVertexAttribArray(attribute);
        }
        device.Gl.VertexAttrib4(attribute, value.X, value.Y, value.Z, value.W);
    }

    static BufferUsageARB Usage(bool dynamic) => dynamic ? BufferUsageARB.StreamDraw : BufferUsageARB.StaticDraw;

    /// <summary>Returns true when a stream has a value for every vertex. Other streams are not used.</summary>
    static bool IsComplete(VertexStream stream, int count) => stream.Count == count && !stream.Data.IsEmpty;

    public void Dispose()
    {
        layout.Dispose();
        vertices.Dispose();
        indices.Dispose();
    }
}
