namespace Trelm.Battle;

/// <summary>
/// Draws tracks on the ground that consist of quads. All quads with the same material share one mesh. When it is full, each new quad
/// replaces the oldest one.
/// </summary>
public sealed class UnitMovingTracks : Component
{
    /// <summary>Maximum number of quads in a mesh.</summary>
    const int m_maxQuads = 1000;

    /// <summary>The mesh that contains all quads with the same material.</summary>
    sealed class Track
    {
        /// <summary>Four vertices for each quad.</summary>
        readonly Vector3[] vertices = new Vector3[m_maxQuads * 4];
        readonly Vector2[] uvs = new Vector2[m_maxQuads * 4];
        readonly List<int> triangles = [];
        readonly Mesh mesh = new() { Name = "[UnitMovingTracks]", Dynamic = true };

        /// <summary>The object in the scene that shows the mesh.</summary>
        readonly GameObject meshObject;

        /// <summary>Index of the next quad that is added or replaced.</summary>
        int nextQuad;

        /// <summary>True when the mesh does not have the latest quads yet.</summary>
        bool isChanged;

        /// <summary>Creates an empty mesh, and an object in the scene that shows it as a decal on the ground.</summary>
        public Track(Material material)
        {
            meshObject = new($"{material.Name}_decalObject");
            var renderer = meshObject.Add<MeshRenderer>();
            renderer.Mesh = mesh;
            renderer.SharedMaterial = material;
            meshObject.Add<Decal>();
        }

        /// <summary>Adds a quad, or replaces the oldest one when the mesh is full.</summary>
        /// <param name="corners">The left and the right side at one end, and then the left and the right side at the other end.</param>
        public void Add(ReadOnlySpan<Vector3> corners, ReadOnlySpan<Vector2> cornerUvs)
        {
            var firstVertex = nextQuad * 4;
            corners[..4].CopyTo(vertices.AsSpan(firstVertex));
            cornerUvs[..4].CopyTo(uvs.AsSpan(firstVertex));
            // Each quad has two triangles with three indices each. A replaced quad already has its triangles. The triangles face opposite
            // directions, so the material has to draw both sides of a triangle.
            var isNewQuad = triangles.Count < m_maxQuads * 6;
            if (isNewQuad)
            {
                triangles.AddRange(
                    firstVertex, firstVertex + 1, firstVertex + 2,
                    firstVertex + 2, firstVertex + 3, firstVertex + 1);
            }
            nextQuad = (nextQuad + 1) % m_maxQuads;
            isChanged = true;
        }

        /// <summary>Copies new quads to the mesh. Called once per frame.</summary>
        public void Update()
        {
            if (!isChanged) return;
            isChanged = false;
            mesh.Positions.Set(vertices);
            mesh.Uv0.Set(uvs);
            mesh.SetTriangles(triangles);
        }

        public void Destroy()
        {
            EngineObject.Destroy(meshObject);
            EngineObject.Destroy(mesh);
        }
    }

    readonly Dictionary<Material, Track> m_tracks = [];

    /// <summary>
    /// Adds a quad to a track. The first two corners are the left and right side at one end, the other two are the same sides at the other
    /// end.
    /// </summary>
    public void AddTrackQuad(Material material, ReadOnlySpan<Vector3> corners, ReadOnlySpan<Vector2> uvs)
    {
        if (!m_tracks.TryGetValue(material, out var track))
        {
            track = new(material);
            m_tracks[material] = track;
        }
        track.Add(corners, uvs);
    }

    /// <summary>Removes all tracks.</summary>
    public void Clear()
    {
        foreach (var track in m_tracks.Values) track.Destroy();
        m_tracks.Clear();
    }

    protected override void OnLateFrame()
    {
        foreach (var track in m_tracks.Values) track.Update();
    }

    protected override void OnDestroyed() => Clear();
}
