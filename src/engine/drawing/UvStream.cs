using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>
/// Texture coordinates for every vertex of a mesh. They have two or four components, depending on which kind was set last.
/// </summary>
public sealed class UvStream : VertexStream
{
    internal UvStream(Mesh mesh) : base(mesh, 2) { }

    /// <summary>True when the coordinates have four components.</summary>
    public bool IsWide => Components == 4;

    [OverloadResolutionPriority(1)]
    public void Set(ReadOnlySpan<Vector2> values) => values.CopyTo(Claim<Vector2>(values.Length));
    [OverloadResolutionPriority(1)]
    public void Set(ReadOnlySpan<Vector4> values) => values.CopyTo(Claim<Vector4>(values.Length));
    public void Set(List<Vector2>? values) => Set(CollectionsMarshal.AsSpan(values));
    public void Set(List<Vector4>? values) => Set(CollectionsMarshal.AsSpan(values));

    /// <summary>Sets the number of coordinates with two components, and returns the space for them, to be filled by the caller.</summary>
    public Span<Vector2> Resize(int count) => Claim<Vector2>(count);

    /// <summary>Sets the number of coordinates with four components, and returns the space for them, to be filled by the caller.</summary>
    public Span<Vector4> ResizeWide(int count) => Claim<Vector4>(count);

    /// <summary>The coordinates of a vertex. Missing components are 0.</summary>
    public Vector4 this[int index]
    {
        get
        {
            var components = Data.Slice(index * Components, Components);
            return IsWide ? new(components) : new(components[0], components[1], 0f, 0f);
        }
    }

    /// <summary>The coordinates, if they have two components; otherwise empty.</summary>
    public ReadOnlySpan<Vector2> Span => IsWide ? default : MemoryMarshal.Cast<float, Vector2>(Data);
}
