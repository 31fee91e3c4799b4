namespace Trelm.Engine;

/// <summary>
/// Draws the particles of the <see cref="ParticleSystem"/> on the same object. Each particle is a quad that faces the camera, and can have
/// a trail.
/// </summary>
public sealed class ParticleRenderer : Renderer
{
    readonly Mesh mesh = new() { Name = "particles", Dynamic = true };

    /// <summary>The material of the trails, or null for particles without trails.</summary>
    [Serialised]
    public Material? TrailMaterial
    {
        get => field == null ? null : field;
        set;
    }

    /// <summary>Length of the trails, as the time in seconds that a particle needs to fly along its trail.</summary>
    [Serialised] public float TrailTime { get; set; } = 0.2f;

    /// <summary>True when the quads lie flat on the ground instead of facing the camera.</summary>
    [Serialised] public bool LiesFlat { get; set; }

    private protected override Mesh? Geometry => mesh;
    private protected override bool IsInWorld => true;
    private protected override bool IsSquares => mesh.Uv1.Count == 0;

    private protected override void Prepare(Camera? camera)
    {
        var system = Get<ParticleSystem>();
        var particles = system is null ? default : system.Particles;
        var quads = particles.Length * (TrailMaterial is null ? 1 : 2);
        // There were no particles before and there are none now, so the mesh is already empty.
        if (quads == 0 && mesh.VertexCount == 0) return;

        var positions = mesh.Positions.Resize(quads * 4);
        var colors = mesh.Colors.Resize(quads * 4);
        var uvs = mesh.Uv0.Resize(quads * 4);
        if (system?.CustomData is { } custom) mesh.Uv1.ResizeWide(quads * 4).Fill(custom);
        else mesh.Uv1.Clear();

        var view = camera == null ? Quaternion.Identity : camera.Transform.Rotation;
        var (right, up) = LiesFlat ? (Vector3.UnitX, Vector3.UnitZ) : (view.Right(), view.Up());
        var place = system is null ? Matrix.Identity : system.Place;
        var scale = system is null ? 1f : MathF.Abs(system.Scale.X);
        for (var i = 0; i < particles.Length; i++)
        {
            ref readonly var particle = ref particles[i];
            var age = particle.Age / particle.Lifetime;
            var center = place.Point(particle.Position);
            var half = particle.Size * (system!.SizeOverLife?.Evaluate(age) ?? 1f) * scale * 0.5f;
            var color = system.ColorOverLife is { } over ? particle.Color * over.Evaluate(age) : particle.Color;
            var (sin, cos) = MathF.SinCos(particle.Angle * Maths.DegToRad);
            var x = (right * cos + up * sin) * half;
            var y = (up * cos - right * sin) * half;
            Quad(i * 4, center - x - y, center - x + y, center + x + y, center + x - y, color, color, positions, colors, uvs);
            if (TrailMaterial is null) continue;

            var way = place.Direction(particle.Velocity) * MathF.Min(TrailTime, particle.Age);
            var viewer = camera == null || camera.Orthographic ? -view.Forward() : camera.Transform.Position - center;
            var side = Vector3.Cross(way, viewer).Normalised() * half;
            var end = center - way;
            Quad((particles.Length + i) * 4, end + side, center + side, center - side, end - side, color with { A = 0f }, color, positions, colors, uvs);
        }
        mesh.SetQuads(..particles.Length, 0, keepBounds: true);
        mesh.SetQuads(particles.Length.., 1);
    }

    private protected override void Collect(Mesh mesh, DrawList draws)
    {
        if (TrailMaterial is { } trail)
        {
            draws.Add(mesh, Matrix.Identity, trail, values.Count == 0 ? null : values, subMesh: 1, SortingOrder);
            draws.Last.Squares = IsSquares;
        }
        base.Collect(mesh, draws);
    }

    protected override void OnRelease() => DestroyNow(mesh);

    /// <summary>
    /// Writes one quad. Its corners run clockwise from the lower left. The first and last corner get the outer colour, the other two the
    /// inner one.
    /// </summary>
    static void Quad(int at, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color outer, Color inner, Span<Vector3> positions, Span<Color> colors, Span<Vector2> uvs)
    {
        (positions[at], positions[at + 1], positions[at + 2], positions[at + 3]) = (a, b, c, d);
        (colors[at], colors[at + 1], colors[at + 2], colors[at + 3]) = (outer, inner, inner, outer);
        (uvs[at], uvs[at + 1], uvs[at + 2], uvs[at + 3]) = (new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f));
    }
}
