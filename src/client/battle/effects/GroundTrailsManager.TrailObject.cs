namespace Trelm.Battle;

public sealed partial class GroundTrailsManager
{
    /// <summary>
    /// Draws all tracks of one material as one mesh. The mesh has a fixed number of places for points. Tracks reserve them in groups, and
    /// return them when their points have faded.
    /// </summary>
    sealed class TrailObject
    {
        /// <summary>Number of points in a group.</summary>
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

        /// <summary>The groups that have been returned but are still visible, and the time until which they fade.</summary>
        readonly Queue<(int Group, float Until)> fadingGroups = new(256);
        readonly Mesh mesh = new() { Name = "[GroundTrail]", Dynamic = true };
        readonly Material material;

        /// <summary>The object in the scene that shows the mesh.</summary>
        GameObject? meshObject;
        Bounds? bounds;
        bool isActive, areVerticesDirty, areTrianglesDirty;

        public TrailObject(Material material, bool isActive)
        {
            this.material = material;
            this.isActive = isActive;
            LifeTime = material.Has(lifeTimeName) ? material.GetFloat(lifeTimeName) : 10f;
            FadeTime = material.Has(fadeTimeName) ? material.GetFloat(fadeTimeName) : 2f;
        }

        public float LifeTime { get; }
        public float FadeTime { get; }

        /// <summary>Reserves a group and returns its first place, or -1 when all groups are in use.</summary>
        public int TakeGroup() => unusedGroups.TryPop(out var group) ? group * GroupSize : -1;

        /// <summary>
        /// Adds a point of a track. It consists of two vertices, on the right and the left side of the track, which are connected to the
        /// previous point.
        /// </summary>
        /// <param name="previousPlace">Place of the previous point, or -1 when a track begins.</param>
        /// <param name="u">Texture coordinate along the track.</param>
        public void Add(int place, int previousPlace, Vector3 right, Vector3 left, float u)
        {
            var time = Clock.GameTime;
            var rightVertex = 2 * place;
            var leftVertex = rightVertex + 1;
            vertices[rightVertex] = right with { Y = time };
            vertices[leftVertex] = left with { Y = time };
            uvs[rightVertex] = new(u, 0f);
            uvs[leftVertex] = new(u, 1f);
            areVerticesDirty = true;
            if (previousPlace >= 0)
            {
                var previousRight = 2 * previousPlace;
                var previousLeft = previousRight + 1;
                ReadOnlySpan<int> quad = [previousRight, previousLeft, rightVertex, rightVertex, previousLeft, leftVertex];
                quad.CopyTo(QuadOf(place));
                areTrianglesDirty = true;
            }
            // The Y coordinates contain a time and not a height, so the bounds are computed with a height of 0.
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
            // The shader starts to fade a point when its life time is over, so make the point that old.
            var time = MathF.Min(vertices[2 * place].Y, Clock.GameTime - LifeTime);
            vertices[2 * place].Y = time;
            vertices[2 * place + 1].Y = time;
            areVerticesDirty = true;
        }

        /// <summary>Gives back a group whose points have started to fade. It can be reserved again when they are gone.</summary>
        public void ReturnFaded(int firstPlace) => fadingGroups.Enqueue((firstPlace / GroupSize, Clock.GameTime + FadeTime));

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
