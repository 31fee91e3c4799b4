namespace Trelm.Battle;

public sealed partial class GroundTrailsManager
{
    /// <summary>
    /// Draws all tracks with the same material as a single mesh. The mesh has a fixed number of places, each for one point of a track. A
    /// track reserves groups of places, and releases them when it has ended.
    /// </summary>
    sealed class TrailObject
    {
        /// <summary>Number of places for points that a track reserves at once.</summary>
        public const int GroupSize = 10;

        const int GroupCount = 400;
        const int PlaceCount = GroupCount * GroupSize;
        const int IndicesPerQuad = 6;

        static readonly ShaderProperty lifeTimeName = "_LifeTime";
        static readonly ShaderProperty fadeTimeName = "_FadeTime";
        static readonly ShaderProperty currentTime = "_TimeParam";

        /// <summary>Two vertices for each point: the right side of the track, and then the left one.</summary>
        readonly Vector3[] vertices = new Vector3[PlaceCount * 2];
        readonly Vector2[] uvs = new Vector2[PlaceCount * 2];

        /// <summary>For each point, the quad that connects it to the previous one.</summary>
        readonly int[] triangles = new int[PlaceCount * IndicesPerQuad];
        readonly Stack<int> unusedGroups = new(Enumerable.Range(0, GroupCount).Reverse());

        /// <summary>The groups that have been released but are still visible, and the time until which they fade.</summary>
        readonly Queue<(int Group, float Until)> fadingGroups = new(256);
        readonly Mesh mesh = new() { Name = "[GroundTrail]", Dynamic = true };
        readonly Material material;

        /// <summary>The object in the scene that shows the mesh.</summary>
        GameObject? meshObject;

        /// <summary>A box around all points that were ever added, or null before the first one.</summary>
        Bounds? bounds;
        bool isActive;

        /// <summary>True when the mesh does not have the current vertices or triangles yet.</summary>
        bool areVerticesDirty, areTrianglesDirty;

        public TrailObject(Material material, bool isActive)
        {
            this.material = material;
            this.isActive = isActive;
            LifeTime = material.Has(lifeTimeName) ? material.GetFloat(lifeTimeName) : 10f;
            FadeTime = material.Has(fadeTimeName) ? material.GetFloat(fadeTimeName) : 2f;
        }

        /// <summary>Seconds until a point starts to fade.</summary>
        public float LifeTime { get; }

        /// <summary>Seconds that a point takes to fade.</summary>
        public float FadeTime { get; }

        /// <summary>Reserves a group and returns its first place, or -1 when all groups are in use.</summary>
        public int TakeGroup() => unusedGroups.TryPop(out var group) ? group * GroupSize : -1;

        /// <summary>
        /// Adds a point to a track. The point consists of two vertices, on the right and the left side of the track, which a quad connects
        /// to those of the previous point.
        /// </summary>
        /// <param name="previousPlace">Place of the previous point, or -1 when a track begins.</param>
        /// <param name="u">Texture coordinate along the track.</param>
        public void Add(int place, int previousPlace, Vector3 right, Vector3 left, float u)
        {
            var time = Clock.GameTime;
            var rightVertex = 2 * place;
            var leftVertex = rightVertex + 1;
            // All tracks lie on the ground, so the shader needs no height. Instead, it reads the time from Y to fade old points.
            vertices[rightVertex] = right with { Y = time };
            vertices[leftVertex] = left with { Y = time };
            uvs[rightVertex] = new(u, 0f);
            uvs[leftVertex] = new(u, 1f);
            areVerticesDirty = true;
            if (previousPlace >= 0)
            {
                var previousRight = 2 * previousPlace;
                var previousLeft = previousRight + 1;
                // The quad consists of two triangles.
                ReadOnlySpan<int> quad = [previousRight, previousLeft, rightVertex, rightVertex, previousLeft, leftVertex];
                quad.CopyTo(QuadOf(place));
                areTrianglesDirty = true;
            }
            // The Y coordinate of a vertex is a time and not a height, so use 0 for the bounds.
            var grown = bounds ?? new(right with { Y = 0f }, Vector3.Zero);
            grown.Encapsulate(right with { Y = 0f });
            grown.Encapsulate(left with { Y = 0f });
            bounds = grown;
            if (!meshObject.IsAlive()) CreateMeshObject();
        }

        /// <summary>Removes the part of a track that leads to a point from the previous one.</summary>
        public void RemoveQuad(int place)
        {
            QuadOf(place).Clear();
            areTrianglesDirty = true;
        }

        /// <summary>Makes a point start to fade now, unless it is already fading.</summary>
        public void StartFading(int place)
        {
            // The shader fades a point by its age. Set the time back, so that the point's life time is already over.
            var time = MathF.Min(vertices[2 * place].Y, Clock.GameTime - LifeTime);
            vertices[2 * place].Y = time;
            vertices[2 * place + 1].Y = time;
            areVerticesDirty = true;
        }

        /// <summary>Releases a group of places whose points are fading. Other tracks can reserve it when the points have faded.</summary>
        /// <param name="firstPlace">The first place of the group.</param>
        public void ReleaseWhenFaded(int firstPlace) => fadingGroups.Enqueue((firstPlace / GroupSize, Clock.GameTime + FadeTime));

        /// <summary>Frees the groups whose points have faded, and copies all changes to the mesh. Called once per frame.</summary>
        public void Update()
        {
            while (fadingGroups.TryPeek(out var oldest) && oldest.Until < Clock.GameTime)
            {
                fadingGroups.Dequeue();
                unusedGroups.Push(oldest.Group);
                var firstPlace = oldest.Group * GroupSize;
                for (var i = 0; i < GroupSize; i++) RemoveQuad(firstPlace + i);
            }
            if (areVerticesDirty)
            {
                mesh.Positions.Set(vertices);
                mesh.Uv0.Set(uvs);
            }
            // The mesh must not compute its bounds from the vertices, because their Y coordinate is a time. It gets the real bounds below.
            if (areTrianglesDirty) mesh.SetTriangles(triangles, keepBounds: true);
            if (areVerticesDirty && bounds is { } all) mesh.Bounds = all;
            areVerticesDirty = areTrianglesDirty = false;
            material.SetFloat(currentTime, Clock.GameTime);
        }

        public void SetActive(bool active)
        {
            isActive = active;
            if (meshObject.IsAlive()) meshObject.SetActive(active);
        }

        public void Destroy()
        {
            EngineObject.Destroy(meshObject);
            EngineObject.Destroy(mesh);
        }

        /// <summary>Returns the indices of the two triangles that connect a point to the previous one.</summary>
        Span<int> QuadOf(int place) => triangles.AsSpan(place * IndicesPerQuad, IndicesPerQuad);

        /// <summary>
        /// Creates the object that shows the mesh. Loading another scene destroys this object, so it is created again after that.
        /// </summary>
        void CreateMeshObject()
        {
            meshObject = new($"TrailObject_{material.Name}");
            var renderer = meshObject.Add<MeshRenderer>();
            renderer.Mesh = mesh;
            renderer.SharedMaterial = material;
            meshObject.Add<Decal>().drawLayer = Decal.DecalLayer.Top_Layer;
            meshObject.SetActive(isActive);
        }
    }
}
