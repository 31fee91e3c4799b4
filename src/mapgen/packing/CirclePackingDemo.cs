namespace Trelm.MapGen;

/// <summary>
/// Demonstrates <see cref="CirclePackingCells"/>. The circles are drawn over the picture of the camera on the same object.
/// </summary>
public sealed class CirclePackingDemo : Component
{
    /// <summary>The lowest random seed that is chosen. Lower numbers would work as well.</summary>
    const int MinRandomSeed = 65536;

    const float PointSize = 0.1f;
    const int CircleSegments = 32;

    public Vector2 region = new(10f);
    public float circleRadius = 1f, cellSize = 4f, density = 0.5f;

    /// <summary>
    /// The lowest and the highest random enlargement of a circle. At 0.5, its radius is 50% larger than <see cref="circleRadius"/>.
    /// </summary>
    public Vector2 gapRange = new(0.1f, 0.5f);

    /// <summary>Stored in <see cref="CirclePackingCells.booster"/>, which has no effect.</summary>
    public float boosterMin = 2f, boosterMax = 2f;

    /// <summary>When true, a new <see cref="seed"/> is chosen each time circles are created.</summary>
    public bool randomSeed = true;
    public int seed;

    /// <summary>Draws the demonstration. Nothing is visible while this is false.</summary>
    public bool showDebug;

    /// <summary>Draws each circle with its own radius instead of <see cref="circleRadius"/>.</summary>
    public bool showRealCircle;

    /// <summary>Draws the borders of the cells.</summary>
    public bool showCell;

    /// <summary>Also draws circles that have left the rectangle.</summary>
    public bool showCulling;

    public CirclePackingCells.RandomMethod randomMethod;

    Vector2 boundMin, boundMax;
    Material? lineMaterial;
    CirclePackingGenerator? generator;

    /// <summary>The routine that pushes the circles apart, with one pass per frame.</summary>
    Routine? relaxing;

    public CirclePackingCells? cells { get; private set; }

    /// <summary>Creates new circles at random positions.</summary>
    public void GenerateRandom()
    {
        relaxing?.Stop();
        if (randomSeed) seed = RandomSource.Range(MinRandomSeed, int.MaxValue);
        boundMin = -region / 2f;
        boundMax = region / 2f;
        // The booster is a value that the packing stores for its callers. It has no effect on the circles.
        cells = new(randomMethod) { booster = new(boosterMin, boosterMax) };
        cells.InitCell(boundMin, region, circleRadius, cellSize);
        cells.GenerateRandom(gapRange, density, seed);
        cells.GenerateRandomColors();
        SetView();
    }

    /// <summary>Starts to push the circles apart, with one pass per frame.</summary>
    public void StartProcess() => relaxing = cells is { } packing ? Run(packing.ProcessAsync()) : null;

    /// <summary>Pushes the circles apart at once, on the graphics card.</summary>
    public void ProcessOnCard()
    {
        if (cells is { } packing) (generator ??= new()).Process(packing);
    }

    /// <summary>Moves the camera so that it sees the whole rectangle.</summary>
    public void SetView()
    {
        if (Get<Camera>() is not { } camera) return;
        // The circles lie at z = 0. Look at them from as far away as the rectangle is long, and let the visible range end a little behind.
        var side = MathF.Max(region.X, region.Y);
        camera.Far = side + 10f;
        Transform.LocalPosition = Transform.LocalPosition with { Z = -side };
    }

    protected override void OnStarted() => lineMaterial = new(Shader.Find("Unlit/Transparent Colored"));
    protected override void OnEnabled() => Camera.AfterRender += Draw;
    protected override void OnDisabled() => Camera.AfterRender -= Draw;
    protected override void OnDestroyed() => generator?.Dispose();

    /// <summary>Draws the circles, the rectangle and the cells after the camera has rendered its picture.</summary>
    void Draw(Camera seen)
    {
        if (!showDebug || seen.Object != Object || lineMaterial is null) return;
        if (cells is not { circles.Count: > 0 } packing) return;
        // A circle that has left the rectangle belongs to no cell, so its index is negative.
        var visibleCircles = packing.circles.Where(circle => showCulling || circle.cellIndex >= 0);
        Immediate.Open(seen, lineMaterial);
        Immediate.Begin(Immediate.Shape.Quads);
        Immediate.Color = Color.Red;
        foreach (var circle in visibleCircles) DrawHelper.DrawPoint(circle.center, PointSize);
        Immediate.End();

        Immediate.Begin(Immediate.Shape.Lines);
        foreach (var circle in visibleCircles)
        {
            Immediate.Color = packing.colors[circle.id];
            // The circle's own radius is larger than the common one, by a random gap to its neighbours.
            var radius = showRealCircle ? circle.radius : circleRadius;
            DrawHelper.DrawCircle(CircleSegments, circle.center, radius);
        }
        Immediate.Color = Color.Yellow;
        DrawHelper.DrawRectangle(boundMin.X, boundMin.Y, region.X, region.Y);
        Immediate.Color = Color.Blue;
        if (showCell)
            for (var i = 0; i < packing.cellCount; i++)
            {
                var corner = packing.GetCellPos(i);
                DrawHelper.DrawRectangle(corner.X, corner.Y, packing.cellSize.X, packing.cellSize.Y);
            }
        Immediate.End();
        Immediate.Close();
    }
}
