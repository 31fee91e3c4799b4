using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Vertex data of one type, such as all positions.</summary>
public sealed class VertexStream<T> : VertexStream where T : unmanaged
{
    internal VertexStream(Mesh mesh) : base(mesh, Unsafe.SizeOf<T>() / sizeof(float)) { }

    public ReadOnlySpan<T> Span => MemoryMarshal.Cast<float, T>(Data);

    [OverloadResolutionPriority(1)]
    public void Set(ReadOnlySpan<T> values) => values.CopyTo(Claim<T>(values.Length));
    public void Set(List<T>? values) => Set(CollectionsMarshal.AsSpan(values));

    /// <summary>
    /// Sets the number of values and returns the space for them, to be filled by the caller. Until then it contains old values.
    /// </summary>
    public Span<T> Resize(int count) => Claim<T>(count);
}
