using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>One kind of data for every vertex of a mesh. The values reach the shader unchanged.</summary>
public abstract class VertexStream
{
    private protected float[] data = [];

    internal VertexStream(Mesh mesh, int components) => (Mesh, Components) = (mesh, components);

    private protected Mesh Mesh { get; }

    public int Count { get; private protected set; }

    /// <summary>How many numbers each value consists of.</summary>
    internal int Components { get; private protected set; }

    /// <summary>All values as plain numbers. Empty when the copy in memory was dropped.</summary>
    internal ReadOnlySpan<float> Data => data.Length == 0 ? default : data.AsSpan(0, Count * Components);

    public void Clear()
    {
        Count = 0;
        Mesh.verticesChanged = true;
    }

    /// <summary>Frees the copy in memory. <see cref="Count"/> stays the same, because the graphics card still has the values.</summary>
    internal void Drop() => data = [];

    /// <summary>Sets the number and the type of the values, and returns the space for them, to be filled by the caller.</summary>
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
