namespace Trelm.Battle;

public sealed partial class GroundTrailsManager
{
    /// <summary>All tracks of one material, in one mesh. Its places are lent in groups and come back once they have faded.</summary>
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

        /// <summary>The first place of a group; -1 where all are lent.</summary>
        public int TakeGroup() => free.TryPop(out var group) ? group * GroupSize : -1;

        /// <summary>Lays two points side by side, joined to those before.</summary>
        /// <param name="before">-1 where a track begins.</param>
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
            // the height of a vertex is none
            var grown = bounds ?? new(right with { Y = 0f }, Vector3.Zero);
            grown.Encapsulate(right with { Y = 0f });
            grown.Encapsulate(left with { Y = 0f });
            bounds = grown;
            if (!drawn.IsAlive()) Draw();
        }

        /// <summary>Takes away the piece that leads to a place.</summary>
        public void Cut(int place)
        {
            QuadOf(place).Clear();
            areTrianglesDirty = true;
        }

        /// <summary>Lets a point fade from now on, unless it already does.</summary>
        public void End(int place)
        {
            vertices[2 * place].Y = vertices[2 * place + 1].Y = MathF.Min(vertices[2 * place].Y, Clock.GameTime - LifeTime);
            areVerticesDirty = true;
        }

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

        /// <summary>Again after each change of scene.</summary>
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
