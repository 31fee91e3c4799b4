namespace Trelm.Sample.Tour;

/// <summary>A forest around a clearing. All trees are instances of one mesh and are drawn together.</summary>
sealed class Grove : Component
{
    const int Seed = 5;

    /// <summary>Distance from the middle at which the shadows have faded out. Farther away, the fog would hide them anyway.</summary>
    const float ShadowEnd = 70f;

    Matrix[] places = [], shadows = [];
    readonly PropertyBlock tints = new(), shades = new();

    public Mesh? tree;
    public Material? material, shadow;
    public int count = 400;

    /// <summary>Radius of the clearing, and radius of the whole forest.</summary>
    public float clearing = 10f, extent = 60f;

    /// <summary>A path through the forest. No tree stands closer to it than <see cref="pathWidth"/>.</summary>
    public LineRenderer? path;
    public float pathWidth = 3f;

    /// <summary>Position of a shadow relative to its tree, for a tree of size 1.</summary>
    public Vector3 shadowOffset = new(0.9f, 0.03f, 0.5f);

    protected override void OnCreated()
    {
        var random = new Random(Seed);
        (places, shadows) = (new Matrix[count], new Matrix[count]);
        Vector4[] colors = new Vector4[count], depths = new Vector4[count];
        for (var i = 0; i < count; i++)
        {
            Vector3 point;
            do
            {
                var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
                // The square root spreads the trees evenly over the area. Without it they would crowd around the clearing.
                point = new Vector3(cos, 0f, sin) * MathF.Sqrt(Maths.Lerp(clearing * clearing, extent * extent, random.NextSingle()));
            }
            while (IsOnPath(point));
            var size = 0.7f + random.NextSingle() * 0.7f;
            places[i] = Matrix.Place(point, Rotation.Euler(0f, random.NextSingle() * 360f, 0f), new(size));
            shadows[i] = Matrix.Place(point + shadowOffset * size, Quaternion.Identity, new(4f * size));
            depths[i] = new(0f, 0f, 0f, 0.45f * MathF.Max(0f, 1f - point.Length() / ShadowEnd));
            var shade = 0.8f + random.NextSingle() * 0.3f;
            colors[i] = new(shade, shade, shade * 0.9f, 1f);
        }
        tints.SetVectors("_Color", colors);
        shades.SetVectors("_Color", depths);
    }

    protected override void OnLateFrame()
    {
        Graphics.DrawInstances(tree!, places, material!, tints);
        Graphics.DrawInstances(GroundPatch.Square, shadows, shadow!, shades);
    }

    bool IsOnPath(Vector3 point)
    {
        if (path == null) return false;
        for (var i = 1; i < path.Positions.Count; i++)
        {
            Vector3 from = path.Positions[i - 1], way = path.Positions[i] - from;
            var along = Math.Clamp(Vector3.Dot(point - from, way) / way.LengthSquared(), 0f, 1f);
            if (Vector3.Distance(point, from + way * along) < pathWidth) return true;
        }
        return false;
    }
}
