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
        // A destroyed object equals null, but "is null" does not know that. So return a real null.
        get => field == null ? null : field;
        set;
    }

    /// <summary>Length of the trails, as the time in seconds that a particle needs to fly along its trail.</summary>
    [Serialised] public float TrailTime { get; set; } = 0.2f;

    /// <summary>True when the quads lie flat on the ground instead of facing the camera.</summary>
    [Serialised] public bool LiesFlat { get; set; }

    private protected override Mesh? Geometry => mesh;
    private protected override bool IsInWorld => true;
    private protected override bool HasOnlyQuads => mesh.Uv1.Count == 0;

    /// <summary>Fills the mesh with a quad for each particle and another one for its trail.</summary>
    private protected override void Prepare(Camera? camera)
    {
        var system = Get<ParticleSystem>();
        var particles = system is null ? default : system.Particles;
        var hasTrails = TrailMaterial is not null;
        var quadCount = hasTrails ? particles.Length * 2 : particles.Length;
        // Without particles now and in the last frame, there is nothing to change.
        if (quadCount == 0 && mesh.VertexCount == 0) return;

        var positions = mesh.Positions.Resize(quadCount * 4);
        var colors = mesh.Colors.Resize(quadCount * 4);
        var uvs = mesh.Uv0.Resize(quadCount * 4);
        if (system?.CustomData is { } custom) mesh.Uv1.ResizeWide(quadCount * 4).Fill(custom);
        else mesh.Uv1.Clear();

        var view = camera == null ? Quaternion.Identity : camera.Transform.Rotation;
        var (right, up) = LiesFlat ? (Vector3.UnitX, Vector3.UnitZ) : (view.Right(), view.Up());
        var place = system is null ? Matrix.Identity : system.Place;
        // Particles are always square, so only one axis of the scale applies to their size.
        var scale = system is null ? 1f : MathF.Abs(system.Scale.X);
        for (var i = 0; i < particles.Length; i++)
        {
            ref readonly var particle = ref particles[i];
            var age = particle.Age / particle.Lifetime;
            var center = place.Point(particle.Position);
            var sizeFactor = system!.SizeOverLife?.Evaluate(age) ?? 1f;
            var halfSize = particle.Size * sizeFactor * scale * 0.5f;
            var color = system.ColorOverLife is { } colorOverLife ? particle.Color * colorOverLife.Evaluate(age) : particle.Color;

            var (sin, cos) = MathF.SinCos(particle.Angle * Maths.DegToRad);
            var x = (right * cos + up * sin) * halfSize;
            var y = (up * cos - right * sin) * halfSize;
            Quad(i * 4, center - x - y, center - x + y, center + x + y, center + x - y, color, color, positions, colors, uvs);
            if (!hasTrails) continue;

            // A trail is a band from the particle to the point where it was before, and becomes transparent towards this end. In the mesh,
            // the quads of all trails follow the quads of all particles.
            var trail = place.Direction(particle.Velocity) * MathF.Min(TrailTime, particle.Age);
            var toViewer = camera == null || camera.Orthographic ? -view.Forward() : camera.Transform.Position - center;
            var side = Vector3.Cross(trail, toViewer).Normalised() * halfSize;
            var end = center - trail;
            var endColor = color with { A = 0f };
            var firstCorner = (particles.Length + i) * 4;
            Quad(firstCorner, end + side, center + side, center - side, end - side, endColor, color, positions, colors, uvs);
        }
        // Sub-mesh 0 has the particles and sub-mesh 1 the trails, because they use different materials. The second call updates the bounds
        // for both.
        mesh.SetQuads(..particles.Length, subMesh: 0, keepBounds: true);
        mesh.SetQuads(particles.Length.., subMesh: 1);
    }

    /// <summary>Adds the draw of the trails first, so that the particles cover them.</summary>
    private protected override void Collect(Mesh mesh, DrawList draws)
    {
        if (TrailMaterial is { } trail)
        {
            // The trails are in sub-mesh 1. All positions in the mesh are positions in the world.
            draws.Add(mesh, Matrix.Identity, trail, values.Count == 0 ? null : values, subMesh: 1, SortingOrder);
            draws.Last.HasOnlyQuads = HasOnlyQuads;
        }
        base.Collect(mesh, draws);
    }

    protected override void OnRelease() => DestroyNow(mesh);

    /// <summary>
    /// Writes one quad. Its corners run clockwise from the lower left. The first and last corner get the outer colour, the other two the
    /// inner one.
    /// </summary>
    static void Quad(int first, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color outer, Color inner,
        Span<Vector3> positions, Span<Color> colors, Span<Vector2> uvs)
    {
        (positions[first], positions[first + 1], positions[first + 2], positions[first + 3]) = (a, b, c, d);
        (colors[first], colors[first + 1], colors[first + 2], colors[first + 3]) = (outer, inner, inner, outer);
        (uvs[first], uvs[first + 1], uvs[first + 2], uvs[first + 3]) = (new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f));
    }
}
