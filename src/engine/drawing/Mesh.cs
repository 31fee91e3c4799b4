using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Vertices and the triangles between them, in one or several parts. Bounds change only when triangles are set or by hand.</summary>
public sealed class Mesh : EngineObject
{
    /// <summary>The triangles of as many squares as any mesh has needed so far.</summary>
    static int[] quads = [];

    readonly VertexStream[] streams;
    readonly List<MeshPart> parts = [default];
    int[] indices = [];
    int indexCount, highestIndex = -1;
    GlMesh? gpu;
    bool indicesChanged, dropCopy, complained;
    internal bool verticesChanged;

    public Mesh()
    {
        streams = [Positions = new(this), Normals = new(this), Tangents = new(this), Colors = new(this), Uv0 = new(this), Uv1 = new(this), Bones = new(this), Weights = new(this)];
    }

    public VertexStream<Vector3> Positions { get; }

    /// <summary>Directions, or any other data: they reach the shader as they are.</summary>
    public VertexStream<Vector3> Normals { get; }
    public VertexStream<Vector4> Tangents { get; }
    public VertexStream<Color> Colors { get; }
    public UvStream Uv0 { get; }
    public UvStream Uv1 { get; }

    /// <summary>Four bone numbers for each vertex.</summary>
    public VertexStream<Vector4> Bones { get; }

    /// <summary>How much each of the four bones counts.</summary>
    public VertexStream<Vector4> Weights { get; }

    /// <summary>For each bone, from mesh space into its own space.</summary>
    public Matrix[] BindPoses { get; set; } = [];

    public int VertexCount => Positions.Count;

    public Bounds Bounds { get; set; }

    /// <summary>Says that the content will change often.</summary>
    public bool Dynamic { get; set; }

    public int SubMeshCount
    {
        get => parts.Count;
        set
        {
            while (parts.Count > Math.Max(1, value)) RemoveLastPart();
            while (parts.Count < value) parts.Add(new(indexCount, 0, MeshTopology.Triangles));
        }
    }

    /// <summary>Sets the triangles of a part, three vertex numbers each, clockwise as seen from the front.</summary>
    /// <param name="keepBounds">Leaves the bounds as they are.</param>
    [OverloadResolutionPriority(1)]
    public void SetTriangles(ReadOnlySpan<int> values, int subMesh = 0, bool keepBounds = false) =>
        SetIndices(values, MeshTopology.Triangles, subMesh, keepBounds);

    public void SetTriangles(List<int>? values, int subMesh = 0, bool keepBounds = false) =>
        SetTriangles(CollectionsMarshal.AsSpan(values), subMesh, keepBounds);

    /// <summary>Joins every four vertices to a square; each goes round clockwise as seen from the front.</summary>
    /// <param name="squares">Which of them belong to the part; null for all.</param>
    public void SetQuads(Range? squares = null, int subMesh = 0, bool keepBounds = false)
    {
        var (first, count) = (squares ?? Range.All).GetOffsetAndLength(VertexCount / 4);
        var end = (first + count) * 6;
        if (quads.Length < end)
        {
            quads = new int[Math.Max(end, quads.Length * 2)];
            for (int i = 0, corner = 0; i + 6 <= quads.Length; i += 6, corner += 4)
                ((ReadOnlySpan<int>)[corner, corner + 1, corner + 2, corner, corner + 2, corner + 3]).CopyTo(quads.AsSpan(i));
        }
        SetTriangles(quads.AsSpan(first * 6, count * 6), subMesh, keepBounds);
    }

    public void SetIndices(ReadOnlySpan<int> values, MeshTopology topology, int subMesh = 0, bool keepBounds = false)
    {
        if (subMesh >= parts.Count) SubMeshCount = subMesh + 1;
        var old = parts[subMesh];
        if (!keepBounds) RecalculateBounds();
        // what is filled anew in every frame often keeps its triangles: the card has them
        if (old.Topology == topology && old.Count == values.Length && GetIndices(subMesh).SequenceEqual(values)) return;
        var growth = values.Length - old.Count;
        if (indices.Length < indexCount + growth) Array.Resize(ref indices, Math.Max(indexCount + growth, indexCount * 2));
        indices.AsSpan(old.First + old.Count, indexCount - old.First - old.Count).CopyTo(indices.AsSpan(old.First + values.Length));
        values.CopyTo(indices.AsSpan(old.First));
        indexCount += growth;
        parts[subMesh] = new(old.First, values.Length, topology);
        for (var i = subMesh + 1; i < parts.Count; i++) parts[i] = parts[i] with { First = parts[i].First + growth };
        indicesChanged = true;
    }

    public ReadOnlySpan<int> GetIndices(int subMesh = 0) =>
        subMesh < parts.Count && indices.Length > 0 ? indices.AsSpan(parts[subMesh].First, parts[subMesh].Count) : default;

    /// <summary>Empties the mesh so that it can be filled anew, also after its copy in memory was dropped.</summary>
    public void Clear()
    {
        foreach (var stream in streams) stream.Clear();
        parts.Clear();
        parts.Add(default);
        indexCount = 0;
        highestIndex = -1;
        indicesChanged = true;
        dropCopy = false;
        Bounds = default;
    }

    public void RecalculateBounds() => Bounds = Bounds.Of(Positions.Span);

    /// <summary>Smooth normals from the triangles, larger ones counting more.</summary>
    public void RecalculateNormals()
    {
        var positions = Positions.Span;
        var normals = Normals.Resize(positions.Length);
        normals.Clear();
        foreach (var (a, b, c) in Triangles())
        {
            // left-handed and clockwise: this cross product points to the viewer
            var face = Vector3.Cross(positions[b] - positions[a], positions[c] - positions[a]);
            normals[a] += face;
            normals[b] += face;
            normals[c] += face;
        }
        foreach (ref var normal in normals) normal = normal.Normalised();
    }

    /// <summary>Tangents along the growing u of the first texture coordinates; w tells on which side the other axis lies.</summary>
    public void RecalculateTangents()
    {
        var positions = Positions.Span;
        var normals = Normals.Span;
        if (Uv0.Count != positions.Length || normals.Length != positions.Length) return;
        var along = new Vector3[positions.Length];
        var across = new Vector3[positions.Length];
        foreach (var (a, b, c) in Triangles())
        {
            Vector3 side1 = positions[b] - positions[a], side2 = positions[c] - positions[a];
            Vector4 uv1 = Uv0[b] - Uv0[a], uv2 = Uv0[c] - Uv0[a];
            var area = uv1.X * uv2.Y - uv2.X * uv1.Y;
            if (area == 0f) continue;
            var tangent = (side1 * uv2.Y - side2 * uv1.Y) / area;
            var other = (side2 * uv1.X - side1 * uv2.X) / area;
            foreach (var corner in (ReadOnlySpan<int>)[a, b, c])
            {
                along[corner] += tangent;
                across[corner] += other;
            }
        }
        var tangents = Tangents.Resize(along.Length);
        for (var i = 0; i < along.Length; i++)
        {
            var tangent = (along[i] - normals[i] * Vector3.Dot(normals[i], along[i])).Normalised();
            tangents[i] = new(tangent, Vector3.Dot(Vector3.Cross(normals[i], along[i]), across[i]) < 0f ? -1f : 1f);
        }
    }

    /// <summary>Hands the content to the graphics card now instead of at the first draw.</summary>
    /// <param name="dropCopy">Frees the copy in memory; the mesh can still be cleared and filled anew.</param>
    public void Upload(bool dropCopy = false)
    {
        this.dropCopy = dropCopy;
        if (GlDevice.Current is { } device) Upload(device);
    }

    internal MeshPart Part(int subMesh) => subMesh >= 0 && subMesh < parts.Count ? parts[subMesh] : default;

    /// <summary>The mesh on the graphics card, brought up to date; null while its content does not fit together.</summary>
    internal GlMesh? Upload(GlDevice device)
    {
        if (!verticesChanged && !indicesChanged) return gpu;
        if (!Check()) return null;
        gpu ??= new(device);
        if (verticesChanged) gpu.WriteVertices(streams, VertexCount, Dynamic);
        if (indicesChanged) gpu.WriteIndices(indices.AsSpan(0, indexCount), Dynamic);
        verticesChanged = indicesChanged = false;
        if (dropCopy) Drop();
        return gpu;
    }

    protected override void OnRelease()
    {
        gpu?.Dispose();
        gpu = null;
        Drop();
    }

    /// <summary>An index behind the last vertex would make the card read what is not ours.</summary>
    bool Check()
    {
        if (indicesChanged)
        {
            highestIndex = -1;
            foreach (var index in indices.AsSpan(0, indexCount)) highestIndex = Math.Max(highestIndex, index < 0 ? int.MaxValue : index);
        }
        var fits = highestIndex < VertexCount;
        if (!fits && !complained) Log.Error($"The mesh '{Name}' is not drawn: a triangle asks for vertex {highestIndex} of {VertexCount}.");
        complained = !fits;
        return fits;
    }

    void Drop()
    {
        foreach (var stream in streams) stream.Drop();
        indices = [];
    }

    void RemoveLastPart()
    {
        indexCount = parts[^1].First;
        parts.RemoveAt(parts.Count - 1);
        indicesChanged = true;
    }

    IEnumerable<(int A, int B, int C)> Triangles()
    {
        foreach (var part in parts)
            for (var i = part.First; part.Topology == MeshTopology.Triangles && i + 2 < part.First + part.Count; i += 3)
                yield return (indices[i], indices[i + 1], indices[i + 2]);
    }
}
