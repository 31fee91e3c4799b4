using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>
/// Vertices and triangles, in one or more sub-meshes. Changing vertices alone does not update the bounds: set triangles afterwards, or call
/// <see cref="RecalculateBounds"/>.
/// </summary>
public sealed class Mesh : EngineObject
{
    /// <summary>A quad has four corners. Its two triangles have three indices each.</summary>
    const int VerticesPerQuad = 4, IndicesPerQuad = 6;

    /// <summary>
    /// Indices for drawing vertices as quads. All meshes share this array, which grows to the largest number of quads needed so far.
    /// </summary>
    static int[] quadIndices = [];

    readonly VertexStream[] streams;

    /// <summary>The sub-meshes. There is always at least one.</summary>
    readonly List<MeshPart> parts = [default];

    /// <summary>The indices of all sub-meshes, one after another. Only the first <see cref="indexCount"/> are used.</summary>
    int[] indices = [];
    int indexCount;

    /// <summary>The highest vertex index in use, or -1 when there are no indices.</summary>
    int highestIndex = -1;

    /// <summary>The mesh on the graphics card, or null when it was not uploaded yet.</summary>
    GlMesh? gpu;
    bool indicesChanged;

    /// <summary>True to free the copy in memory after the next upload.</summary>
    bool dropCopy;

    /// <summary>True when the log already tells that the current indices are wrong.</summary>
    bool hasLoggedError;
    internal bool verticesChanged;

    /// <summary>Creates an empty mesh.</summary>
    public Mesh()
    {
        Positions = new(this);
        Normals = new(this);
        Tangents = new(this);
        Colors = new(this);
        Uv0 = new(this);
        Uv1 = new(this);
        Bones = new(this);
        Weights = new(this);
        // The vertex data is uploaded in this order, so it has to be the same as in VertexAttribute.
        streams = [Positions, Normals, Tangents, Colors, Uv0, Uv1, Bones, Weights];
    }

    public VertexStream<Vector3> Positions { get; }

    /// <summary>Normals, or any other data: the values reach the shader unchanged.</summary>
    public VertexStream<Vector3> Normals { get; }
    public VertexStream<Vector4> Tangents { get; }
    public VertexStream<Color> Colors { get; }
    public UvStream Uv0 { get; }
    public UvStream Uv1 { get; }

    /// <summary>For each vertex, the indices of its four bones.</summary>
    public VertexStream<Vector4> Bones { get; }

    /// <summary>For each vertex, the weights of its four bones.</summary>
    public VertexStream<Vector4> Weights { get; }

    /// <summary>For each bone, the matrix that converts from mesh space to the space of the bone.</summary>
    public Matrix[] BindPoses { get; set; } = [];

    public int VertexCount => Positions.Count;

    public Bounds Bounds { get; set; }

    /// <summary>True when the content changes often. The graphics driver then stores the mesh where it can be replaced quickly.</summary>
    public bool Dynamic { get; set; }

    /// <summary>Number of sub-meshes, at least 1. New ones are empty.</summary>
    public int SubMeshCount
    {
        get => parts.Count;
        set
        {
            while (parts.Count > Math.Max(1, value)) RemoveLastPart();
            while (parts.Count < value) parts.Add(new(indexCount, 0, MeshTopology.Triangles));
        }
    }

    /// <summary>Sets the triangles of a sub-mesh. Each consists of three vertex indices, clockwise as seen from the front.</summary>
    /// <param name="keepBounds">True to leave the bounds as they are.</param>
    [OverloadResolutionPriority(1)]
    public void SetTriangles(ReadOnlySpan<int> values, int subMesh = 0, bool keepBounds = false) =>
        SetIndices(values, MeshTopology.Triangles, subMesh, keepBounds);

    public void SetTriangles(List<int>? values, int subMesh = 0, bool keepBounds = false) =>
        SetTriangles(CollectionsMarshal.AsSpan(values), subMesh, keepBounds);

    /// <summary>
    /// Sets the triangles of a sub-mesh so that every four successive vertices form a quad. They must run clockwise as seen from the front.
    /// </summary>
    /// <param name="quads">The range of quads that belong to the sub-mesh, or null for all.</param>
    public void SetQuads(Range? quads = null, int subMesh = 0, bool keepBounds = false)
    {
        var (firstQuad, quadCount) = (quads ?? Range.All).GetOffsetAndLength(VertexCount / VerticesPerQuad);
        MakeQuadIndices(firstQuad + quadCount);
        SetTriangles(quadIndices.AsSpan(firstQuad * IndicesPerQuad, quadCount * IndicesPerQuad), subMesh, keepBounds);
    }

    /// <summary>Sets the vertex indices of a sub-mesh, and what they form. Missing sub-meshes are added.</summary>
    /// <param name="keepBounds">True to leave the bounds as they are.</param>
    public void SetIndices(ReadOnlySpan<int> values, MeshTopology topology, int subMesh = 0, bool keepBounds = false)
    {
        if (subMesh >= parts.Count) SubMeshCount = subMesh + 1;
        if (!keepBounds) RecalculateBounds();

        // A mesh that is filled again in every frame often keeps its indices. They do not have to be uploaded again then.
        var old = parts[subMesh];
        var isSame = old.Topology == topology && old.Count == values.Length && GetIndices(subMesh).SequenceEqual(values);
        if (isSame) return;

        var growth = values.Length - old.Count;
        var newIndexCount = indexCount + growth;
        if (indices.Length < newIndexCount) Array.Resize(ref indices, Math.Max(newIndexCount, indexCount * 2));

        // Move the indices of the following sub-meshes, so that the new ones fit exactly.
        var oldEnd = old.First + old.Count;
        var newEnd = oldEnd + growth;
        indices.AsSpan(oldEnd, indexCount - oldEnd).CopyTo(indices.AsSpan(newEnd));
        for (var i = subMesh + 1; i < parts.Count; i++) parts[i] = parts[i] with { First = parts[i].First + growth };

        values.CopyTo(indices.AsSpan(old.First));
        parts[subMesh] = new(old.First, values.Length, topology);
        indexCount = newIndexCount;
        indicesChanged = true;
    }

    /// <summary>Returns the vertex indices of a sub-mesh. Empty when it does not exist or when the copy in memory was dropped.</summary>
    public ReadOnlySpan<int> GetIndices(int subMesh = 0) =>
        subMesh < parts.Count && indices.Length > 0 ? indices.AsSpan(parts[subMesh].First, parts[subMesh].Count) : default;

    /// <summary>
    /// Removes the whole content, so that the mesh can be filled again. This also works when the copy in memory was dropped.
    /// </summary>
    public void Clear()
    {
        foreach (var stream in streams) stream.Clear();
        // An empty mesh has one sub-mesh without indices.
        parts.Clear();
        parts.Add(default);
        indexCount = 0;
        highestIndex = -1;
        indicesChanged = true;
        dropCopy = false;
        Bounds = default;
    }

    /// <summary>Sets <see cref="Bounds"/> to the smallest box that contains all vertices.</summary>
    public void RecalculateBounds() => Bounds = Bounds.Of(Positions.Span);

    /// <summary>Computes smooth normals from the triangles. Larger triangles have more influence.</summary>
    public void RecalculateNormals()
    {
        var positions = Positions.Span;
        var normals = Normals.Resize(positions.Length);
        normals.Clear();
        foreach (var (a, b, c) in Triangles())
        {
            // In left-handed space with clockwise triangles, this cross product points to the viewer. Its length is proportional to the
            // triangle's area.
            var face = Vector3.Cross(positions[b] - positions[a], positions[c] - positions[a]);
            normals[a] += face;
            normals[b] += face;
            normals[c] += face;
        }
        foreach (ref var normal in normals) normal = normal.Normalised();
    }

    /// <summary>
    /// Computes tangents that point in the direction in which u of <see cref="Uv0"/> grows. Their w is -1 where the texture is mirrored,
    /// otherwise 1. Shaders need both to apply normal maps.
    /// </summary>
    public void RecalculateTangents()
    {
        var positions = Positions.Span;
        var normals = Normals.Span;
        if (Uv0.Count != positions.Length || normals.Length != positions.Length) return;
        var tangentSums = new Vector3[positions.Length];
        var bitangentSums = new Vector3[positions.Length];
        foreach (var (a, b, c) in Triangles())
        {
            var edge1 = positions[b] - positions[a];
            var edge2 = positions[c] - positions[a];
            var uvEdge1 = Uv0[b] - Uv0[a];
            var uvEdge2 = Uv0[c] - Uv0[a];
            var uvArea = uvEdge1.X * uvEdge2.Y - uvEdge2.X * uvEdge1.Y;
            if (uvArea == 0f) continue;
            // Each edge is its u times the tangent plus its v times the bitangent. Solve these two equations for both vectors.
            var tangent = (edge1 * uvEdge2.Y - edge2 * uvEdge1.Y) / uvArea;
            var bitangent = (edge2 * uvEdge1.X - edge1 * uvEdge2.X) / uvArea;
            foreach (var corner in (ReadOnlySpan<int>)[a, b, c])
            {
                tangentSums[corner] += tangent;
                bitangentSums[corner] += bitangent;
            }
        }

        var tangents = Tangents.Resize(positions.Length);
        for (var i = 0; i < tangents.Length; i++)
        {
            var normal = normals[i];
            var sum = tangentSums[i];
            // Remove the part of the tangent that points along the normal, so that both are perpendicular.
            var tangent = (sum - normal * Vector3.Dot(normal, sum)).Normalised();
            var isMirrored = Vector3.Dot(Vector3.Cross(normal, sum), bitangentSums[i]) < 0f;
            tangents[i] = new(tangent, isMirrored ? -1f : 1f);
        }
    }

    /// <summary>Uploads the content to the graphics card now instead of at the first draw.</summary>
    /// <param name="dropCopy">True to free the copy in memory. The mesh can still be cleared and filled again.</param>
    public void Upload(bool dropCopy = false)
    {
        this.dropCopy = dropCopy;
        if (GlDevice.Current is { } device) Upload(device);
    }

    /// <summary>Returns the indices that belong to a sub-mesh, or an empty range when it does not exist.</summary>
    internal MeshPart Part(int subMesh) => subMesh >= 0 && subMesh < parts.Count ? parts[subMesh] : default;

    /// <summary>
    /// Uploads all changes and returns the mesh on the graphics card, or null when the indices do not match the vertices.
    /// </summary>
    internal GlMesh? Upload(GlDevice device)
    {
        if (!verticesChanged && !indicesChanged) return gpu;
        if (!CheckIndices()) return null;
        gpu ??= new(device);
        if (verticesChanged) gpu.WriteVertices(streams, VertexCount, Dynamic);
        if (indicesChanged) gpu.WriteIndices(indices.AsSpan(0, indexCount), Dynamic);
        verticesChanged = indicesChanged = false;
        if (dropCopy) DropCopy();
        return gpu;
    }

    protected override void OnRelease()
    {
        gpu?.Dispose();
        gpu = null;
        DropCopy();
    }

    /// <summary>Extends <see cref="quadIndices"/> when it has fewer than the given number of quads.</summary>
    static void MakeQuadIndices(int quadCount)
    {
        var neededLength = quadCount * IndicesPerQuad;
        if (quadIndices.Length >= neededLength) return;
        quadIndices = new int[Math.Max(neededLength, quadIndices.Length * 2)];
        var corner = 0;
        for (var i = 0; i + IndicesPerQuad <= quadIndices.Length; i += IndicesPerQuad)
        {
            ReadOnlySpan<int> triangles = [corner, corner + 1, corner + 2, corner, corner + 2, corner + 3];
            triangles.CopyTo(quadIndices.AsSpan(i));
            corner += VerticesPerQuad;
        }
    }

    /// <summary>
    /// Returns true when all indices belong to a vertex. Otherwise the mesh must not be drawn, because the graphics card would read foreign
    /// memory.
    /// </summary>
    bool CheckIndices()
    {
        if (indicesChanged) highestIndex = FindHighestIndex();
        var areValid = highestIndex < VertexCount;
        if (!areValid && !hasLoggedError)
            Log.Error($"The mesh '{Name}' is not drawn: a triangle uses vertex {highestIndex}, but there are only {VertexCount} vertices.");
        hasLoggedError = !areValid;
        return areValid;
    }

    /// <summary>Returns the highest vertex index, or the highest possible number when an index is negative and therefore wrong.</summary>
    int FindHighestIndex()
    {
        var highest = -1;
        foreach (var index in indices.AsSpan(0, indexCount))
        {
            if (index < 0) return int.MaxValue;
            highest = Math.Max(highest, index);
        }
        return highest;
    }

    /// <summary>Frees the copy in memory. The graphics card keeps the mesh.</summary>
    void DropCopy()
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

    /// <summary>Lists the vertex indices of all triangles.</summary>
    IEnumerable<(int A, int B, int C)> Triangles()
    {
        foreach (var part in parts)
        {
            if (part.Topology != MeshTopology.Triangles) continue;
            var end = part.First + part.Count;
            for (var i = part.First; i + 2 < end; i += 3) yield return (indices[i], indices[i + 1], indices[i + 2]);
        }
    }
}
