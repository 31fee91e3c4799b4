using System.Buffers;
using Silk.NET.OpenGL;

namespace Trelm.Engine;

/// <summary>A mesh on the graphics card. Its buffer contains the positions of all vertices, then all normals, and so on.</summary>
sealed unsafe class GlMesh : IDisposable
{
    readonly GlDevice device;
    readonly GlName layout, vertices, indices;
    uint instanceAttributes;

    public GlMesh(GlDevice device)
    {
        this.device = device;
        layout = new(device, GlKind.VertexArray);
        vertices = new(device, GlKind.Buffer);
        indices = new(device, GlKind.Buffer);
        device.BindVertexArray(layout.Id);
        device.Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indices.Id);
    }

    public void Bind() => device.BindVertexArray(layout.Id);

    public void WriteVertices(ReadOnlySpan<VertexStream> streams, int count, bool dynamic)
    {
        Bind();
        var gl = device.Gl;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertices.Id);
        int size = 0, at = 0;
        foreach (var stream in streams)
            if (Takes(stream, count)) size += stream.Data.Length;
        // PERF: collect all data before the upload, because drivers are slow when a buffer is filled in several steps.
        var gathered = ArrayPool<float>.Shared.Rent(size);
        for (var i = 0u; i < streams.Length; i++)
        {
            var stream = streams[(int)i];
            if (!Takes(stream, count))
            {
                gl.DisableVertexAttribArray(i);
                continue;
            }
            stream.Data.CopyTo(gathered.AsSpan(at));
            gl.EnableVertexAttribArray(i);
            gl.VertexAttribPointer(i, stream.Components, VertexAttribPointerType.Float, false, 0, (void*)((nint)at * sizeof(float)));
            at += stream.Data.Length;
        }
        gl.BufferData(BufferTargetARB.ArrayBuffer, (ReadOnlySpan<float>)gathered.AsSpan(0, size), Usage(dynamic));
        ArrayPool<float>.Shared.Return(gathered);
    }

    public void WriteIndices(ReadOnlySpan<int> values, bool dynamic)
    {
        Bind();
        device.Gl.BufferData(BufferTargetARB.ElementArrayBuffer, values, Usage(dynamic));
    }

    /// <summary>Makes an attribute read one value for each instance from the buffer that is bound.</summary>
    public void SetInstances(uint attribute, int offset)
    {
        if ((instanceAttributes & 1u << (int)attribute) == 0)
        {
            instanceAttributes |= 1u << (int)attribute;
            device.Gl.EnableVertexAttribArray(attribute);
            device.Gl.VertexAttribDivisor(attribute, 1);
        }
        device.Gl.VertexAttribPointer(attribute, 4, VertexAttribPointerType.Float, false, 0, (void*)offset);
    }

    /// <summary>Gives an attribute the same value for all instances.</summary>
    public void SetShared(uint attribute, Vector4 value)
    {
        if ((instanceAttributes & 1u << (int)attribute) != 0)
        {
            instanceAttributes &= ~(1u << (int)attribute);
            device.Gl.DisableVertexAttribArray(attribute);
        }
        device.Gl.VertexAttrib4(attribute, value.X, value.Y, value.Z, value.W);
    }

    static BufferUsageARB Usage(bool dynamic) => dynamic ? BufferUsageARB.StreamDraw : BufferUsageARB.StaticDraw;

    /// <summary>Returns true when a stream has a value for every vertex. Other streams are not used.</summary>
    static bool Takes(VertexStream stream, int count) => stream.Count == count && !stream.Data.IsEmpty;

    public void Dispose()
    {
        layout.Dispose();
        vertices.Dispose();
        indices.Dispose();
    }
}
