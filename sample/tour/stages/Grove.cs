namespace Trelm.Sample.Tour;

/// <summary>A forest around a clearing. All trees are instances of one mesh and are drawn together.</summary>
sealed class Grove : Component
{
    /// <summary>Start value of the random numbers, so that the forest always looks the same.</summary>
    const int Seed = 5;

    /// <summary>Distance from the middle at which the shadows have faded out. Farther away, the fog would hide them anyway.</summary>
    const float ShadowEnd = 70f;

    // Position, rotation and size of each tree and of its shadow.
    Matrix[] trees = [];
    Matrix[] shadows = [];
    readonly PropertyBlock treeColors = new();
    readonly PropertyBlock shadowColors = new();

    public Mesh? tree;
    public Material? material, shadow;

    /// <summary>Number of trees.</summary>
    public int count = 400;

    /// <summary>Radius of the clearing.</summary>
    public float clearing = 10f;

    /// <summary>Radius of the whole forest.</summary>
    public float extent = 60f;

    /// <summary>A path through the forest. No tree stands closer to it than <see cref="pathWidth"/>.</summary>
    public LineRenderer? path;
    public float pathWidth = 3f;

    /// <summary>Position of a shadow relative to its tree, for a tree of size 1.</summary>
    public Vector3 shadowOffset = new(0.9f, 0.03f, 0.5f);

    /// <summary>Chooses a random place, rotation, size and brightness for each tree, and puts a shadow beside it.</summary>
    protected override void OnCreated()
    {
        var random = new Random(Seed);
        trees = new Matrix[count];
        shadows = new Matrix[count];
        var treeTints = new Vector4[count];
        var shadowTints = new Vector4[count];
        for (var i = 0; i < count; i++)
        {
            // Choose random points in the ring around the clearing until one of them is not on the path.
            Vector3 point;
            do
            {
                var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
                // The square root spreads the trees evenly over the area. Without it they would crowd around the clearing.
                var distance = MathF.Sqrt(Maths.Lerp(clearing * clearing, extent * extent, random.NextSingle()));
                point = new Vector3(cos, 0f, sin) * distance;
            }
            while (IsOnPath(point));
            // The size is between 0.7 and 1.4. The shadow of a tree of size 1 is 4 units wide.
            var size = 0.7f + random.NextSingle() * 0.7f;
            trees[i] = Matrix.Place(point, Rotation.Euler(0f, random.NextSingle() * 360f, 0f), new(size));
            shadows[i] = Matrix.Place(point + shadowOffset * size, Quaternion.Identity, new(4f * size));
            var shadowOpacity = 0.45f * MathF.Max(0f, 1f - point.Length() / ShadowEnd);
            shadowTints[i] = new(0f, 0f, 0f, shadowOpacity);
            var brightness = 0.8f + random.NextSingle() * 0.3f;
            treeTints[i] = new(brightness, brightness, brightness * 0.9f, 1f);
        }
        treeColors.SetVectors("_Color", treeTints);
        shadowColors.SetVectors("_Color", shadowTints);
    }

    protected override void OnLateFrame()
    {
        Graphics.DrawInstances(tree!, trees, material!, treeColors);
        Graphics.DrawInstances(GroundPatch.Square, shadows, shadow!, shadowColors);
    }

    /// <summary>Returns true when a point is too close to the path for a tree.</summary>
    bool IsOnPath(Vector3 point)
    {
        if (path == null) return false;
        for (var i = 1; i < path.Positions.Count; i++)
        {
            var start = path.Positions[i - 1];
            var segment = path.Positions[i] - start;
            // Project the point onto the segment. The share is 0 at the start of the segment and 1 at its end.
            var share = Math.Clamp(Vector3.Dot(point - start, segment) / segment.LengthSquared(), 0f, 1f);
            var nearestPoint = start + segment * share;
            if (Vector3.Distance(point, nearestPoint) < pathWidth) return true;
        }
        return false;
    }
}
