using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>One kind of data for every vertex of a mesh; values go to the shader exactly as they are.</summary>
public abstract class VertexStream
{
    private protected float[] data = [];

    internal VertexStream(Mesh mesh, int components) => (Mesh, Components) = (mesh, components);

    private protected Mesh Mesh { get; }

    public int Count { get; private protected set; }
    internal int Components { get; private protected set; }

    /// <summary>Empty while the copy in memory is dropped.</summary>
    internal ReadOnlySpan<float> Data => data.Length == 0 ? default : data.AsSpan(0, Count * Components);

    public void Clear()
    {
        Count = 0;
        Mesh.verticesChanged = true;
    }

    /// <summary>Gives the memory back; the count stays.</summary>
    internal void Drop() => data = [];

    private protected Span<T> Claim<T>(int count) where T : unmanaged
    {
        Components = Unsafe.SizeOf<T>() / sizeof(float);
        var length = count * Components;
        if (data.Length < length) data = new float[Math.Max(length, data.Length * 2)];
        Count = count;
        Mesh.verticesChanged = true;
        return MemoryMarshal.Cast<float, T>(data.AsSpan(0, length));
    }
}
