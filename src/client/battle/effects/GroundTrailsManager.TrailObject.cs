namespace Trelm.Battle;

public sealed partial class GroundTrailsManager
{
    /// <summary>
    /// Draws all tracks of one material as one mesh. The mesh has a fixed number of places for points. Tracks reserve them in groups, and
    /// return them when their points have faded.
    /// </summary>
    sealed class TrailObject
    {
        public const int GroupSize = 10;
        const int Groups = 400, Places = Groups * GroupSize, CornersOfQuad = 6;

        static readonly ShaderProperty lifeTimeName = "_LifeTime", fadeTimeName = "_FadeTime", now = "_TimeParam";

        readonly Vector3[] vertices = new Vector3[Places * 2];
        readonly Vector2[] uvs = new Vector2[Places * 2];
        readonly int[] triangles = new int[Places * CornersOfQuad];
        readonly Stack<int> free = new(Enumerable.Range(0, Groups).Reverse());
        readonly Queue<(int Group, float Until)> fading = new(256);
        readonly Mesh mesh = new() { Name = "[GroundTrail]", Dynamic = true };
        readonly Material material;
        GameObject? drawn;
        Bounds? bounds;
        bool isActive, areVerticesDirty, areTrianglesDirty;

        public TrailObject(Material material, bool isActive)
        {
            (this.material, this.isActive) = (material, isActive);
            LifeTime = material.Has(lifeTimeName) ? material.GetFloat(lifeTimeName) : 10f;
            FadeTime = material.Has(fadeTimeName) ? material.GetFloat(fadeTimeName) : 2f;
        }

        public float LifeTime { get; }
        public float FadeTime { get; }

        /// <summary>Reserves a group and returns its first place, or -1 when all groups are in use.</summary>
        public int TakeGroup() => free.TryPop(out var group) ? group * GroupSize : -1;

        /// <summary>
        /// Adds a point of a track. It consists of two vertices, on the right and the left side of the track, which are connected to the
        /// previous point.
        /// </summary>
        /// <param name="before">Place of the previous point, or -1 when a track begins.</param>
        public void Add(int place, int before, Vector3 right, Vector3 left, float u)
        {
            var time = Clock.GameTime;
            (vertices[2 * place], vertices[2 * place + 1]) = (right with { Y = time }, left with { Y = time });
            (uvs[2 * place], uvs[2 * place + 1]) = (new(u, 0f), new(u, 1f));
            areVerticesDirty = true;
            if (before >= 0)
            {
                ((ReadOnlySpan<int>)[2 * before, 2 * before + 1, 2 * place, 2 * place, 2 * before + 1, 2 * place + 1]).CopyTo(QuadOf(place));
                areTrianglesDirty = true;
            }
            // The Y coordinates contain a time and not a height, so the bounds are computed with a height of 0.
            var grown = bounds ?? new(right with { Y = 0f }, Vector3.Zero);
            grown.Encapsulate(right with { Y = 0f });
            grown.Encapsulate(left with { Y = 0f });
            bounds = grown;
            if (!drawn.IsAlive()) Draw();
        }

        /// <summary>Removes the part of a track that leads to a point from the previous one.</summary>
        public void Cut(int place)
        {
            QuadOf(place).Clear();
            areTrianglesDirty = true;
        }

        /// <summary>Makes a point start to fade now, unless it is already fading.</summary>
        public void End(int place)
        {
            vertices[2 * place].Y = vertices[2 * place + 1].Y = MathF.Min(vertices[2 * place].Y, Clock.GameTime - LifeTime);
            areVerticesDirty = true;
        }

        /// <summary>Returns a group whose points have started to fade. It can be reserved again when they are gone.</summary>
        public void ReturnFaded(int firstPlace) => fading.Enqueue((firstPlace / GroupSize, Clock.GameTime + FadeTime));

        public void Update()
        {
            while (fading.TryPeek(out var oldest) && oldest.Until < Clock.GameTime)
            {
                fading.Dequeue();
                free.Push(oldest.Group);
                for (var i = 0; i < GroupSize; i++) Cut(oldest.Group * GroupSize + i);
            }
            if (areVerticesDirty)
            {
                mesh.Positions.Set(vertices);
                mesh.Uv0.Set(uvs);
            }
            if (areTrianglesDirty) mesh.SetTriangles(triangles, keepBounds: true);
            if (areVerticesDirty && bounds is { } all) mesh.Bounds = all;
            areVerticesDirty = areTrianglesDirty = false;
            material.SetFloat(now, Clock.GameTime);
        }

        public void SetActive(bool active)
        {
            isActive = active;
            if (drawn.IsAlive()) drawn.SetActive(active);
        }

        public void Destroy()
        {
            EngineObject.Destroy(drawn);
            EngineObject.Destroy(mesh);
        }

        Span<int> QuadOf(int place) => triangles.AsSpan(place * CornersOfQuad, CornersOfQuad);

        /// <summary>
        /// Creates the object that shows the mesh. Loading another scene destroys this object, so it is created again after that.
        /// </summary>
        void Draw()
        {
            drawn = new($"TrailObject_{material.Name}");
            var renderer = drawn.Add<MeshRenderer>();
            (renderer.Mesh, renderer.SharedMaterial) = (mesh, material);
            drawn.Add<Decal>().drawLayer = Decal.DecalLayer.Top_Layer;
            drawn.SetActive(isActive);
        }
    }
}
