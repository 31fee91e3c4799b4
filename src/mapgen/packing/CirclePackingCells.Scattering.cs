namespace Trelm.MapGen;

/// <summary>Creates circles at random positions.</summary>
public partial class CirclePackingCells
{
    /// <summary>
    /// The greatest random distance of a circle from the centre of its place in a grid. At 1, it could reach the border of this place.
    /// </summary>
    const float MaxGridOffset = 0.3f;

    /// <summary>Creates as many circles as are needed to cover a part of the rectangle.</summary>
    /// <param name="gapRange">The lowest and the highest random enlargement of a radius. At 0.5, it grows by 50%.</param>
    /// <param name="density">The part of the rectangle that the circles cover, approximately.</param>
    public void GenerateRandom(Vector2 gapRange, float density, int seed)
    {
        // A circle takes the area of the square around it.
        var count = (int)(worldSize.X * worldSize.Y * density / (4f * basicCircleRadius * basicCircleRadius));
        GenerateRandom(gapRange, count, seed);
    }

    public void GenerateRandom(Vector2 gapRange, int total, int seed)
    {
        RandomSource.Seed(seed);
        spacing = gapRange;
        GenerateRandom(total);
    }

    /// <summary>Creates circles in the way that <see cref="randomMethod"/> says.</summary>
    public void GenerateRandom(int count)
    {
        switch (randomMethod)
        {
            case RandomMethod.Scaled: GenerateRandomScaled(count); break;
            case RandomMethod.Grid: GenerateRandomGrid(count); break;
            default: GenerateRandomNormal(count); break;
        }
    }

    public void GenerateRandomNormal(int count)
    {
        for (var i = 0; i < count; i++) AddRandomCircle();
    }

    public void AddRandomCircle()
    {
        var x = RandomSource.Range(0f, 1f);
        var y = RandomSource.Range(0f, 1f);
        AddCircleAt(worldBase + new Vector2(x, y) * worldSize);
    }

    /// <summary>Divides the rectangle into a regular grid, and adds one circle near the centre of each place.</summary>
    /// <param name="count">Number of circles, approximately.</param>
    public void GenerateRandomGrid(int count)
    {
        // The places are approximately squares with this side length.
        var side = MathF.Sqrt(worldSize.X * worldSize.Y / count);
        int columns = (int)MathF.Ceiling(worldSize.X / side), rows = (int)MathF.Ceiling(worldSize.Y / side);
        var placeSize = worldSize / new Vector2(columns, rows);
        AddCircleGrid(columns, rows, placeSize, placeSize / 2f);
    }

    /// <summary>
    /// Adds circles near the centres of the places in two regular grids. The second grid is shifted by half a place, so that its circles
    /// lie between those of the first grid.
    /// </summary>
    /// <param name="count">Number of circles, approximately.</param>
    public void GenerateRandomScaled(int count)
    {
        const float SquareRootOfHalf = 0.70710677f;
        // The two grids place the circles like the black fields of a chessboard. The white fields stay empty, so the board has twice as
        // many fields as there are circles.
        var fieldSide = MathF.Sqrt(worldSize.X * worldSize.Y / count) * SquareRootOfHalf;
        // Each grid uses every second column and row of the board. Adding 1 gives even a small area one place.
        var columns = (int)MathF.Ceiling(worldSize.X / fieldSide) / 2 + 1;
        var rows = (int)MathF.Ceiling(worldSize.Y / fieldSide) / 2 + 1;
        var placeSize = worldSize / new Vector2(columns, rows);
        AddCircleGrid(columns, rows, placeSize, firstCenter: placeSize / 2f);
        // The second grid begins and ends on the border of the rectangle, so it has one more column and row.
        AddCircleGrid(columns + 1, rows + 1, placeSize, firstCenter: Vector2.Zero);
    }

    public void GenerateRandomColors()
    {
        colors.Clear();
        foreach (var _ in circles) colors.Add(Color.FromHsv(RandomSource.Range(0.2f, 1f), RandomSource.Value, RandomSource.Value));
    }

    /// <summary>Creates the object for a new circle. Subclasses can return a subclass.</summary>
    protected virtual CircleProxy CreateNewCircle() => new();

    /// <summary>Adds one circle near the centre of each place in a regular grid.</summary>
    /// <param name="firstCenter">Centre of the first place, relative to the corner of the rectangle.</param>
    void AddCircleGrid(int columns, int rows, Vector2 placeSize, Vector2 firstCenter)
    {
        for (var row = 0; row < rows; row++)
            for (var column = 0; column < columns; column++)
            {
                // Move the circle from the centre of its place in a random direction. The distance is a fraction of the way to the border.
                var distance = RandomSource.Range(0f, 1f) * MaxGridOffset;
                var (sin, cos) = MathF.SinCos(RandomSource.Range(0f, 1f) * MathF.Tau);
                var offset = placeSize / 2f * distance * new Vector2(cos, sin);
                AddCircleAt(worldBase + firstCenter + new Vector2(column, row) * placeSize + offset);
            }
    }

    /// <summary>Adds a circle with a random radius.</summary>
    void AddCircleAt(Vector2 center)
    {
        var circle = CreateNewCircle();
        circle.center = center;
        circle.radius = basicCircleRadius * (1f + RandomSource.Range(spacing.X, spacing.Y));
        AddCircle(circle);
    }
}
