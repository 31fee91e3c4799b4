namespace Trelm.MapGen;

public partial class CirclePackingCells
{
    /// <summary>
    /// The greatest random distance of a circle from the centre of its place in a grid, as a part of half the size of the place.
    /// </summary>
    const float LatticeChance = 0.3f;

    /// <param name="density">The part of the rectangle that the circles cover, approximately.</param>
    public void GenerateRandom(Vector2 gapRange, float density, int seed) =>
        GenerateRandom(gapRange, (int)(worldSize.X * worldSize.Y * density / (4f * basicCircleRadius * basicCircleRadius)), seed);

    public void GenerateRandom(Vector2 gapRange, int total, int seed)
    {
        RandomSource.Seed(seed);
        spacing = gapRange;
        GenerateRandom(total);
    }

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
        Scatter(worldBase + new Vector2(x, RandomSource.Range(0f, 1f)) * worldSize);
    }

    /// <summary>Adds one circle near the centre of each place in a regular grid.</summary>
    public void GenerateRandomGrid(int count)
    {
        var side = MathF.Sqrt(worldSize.X * worldSize.Y / count);
        int columns = (int)MathF.Ceiling(worldSize.X / side), rows = (int)MathF.Ceiling(worldSize.Y / side);
        var place = worldSize / new Vector2(columns, rows);
        ScatterLattice(columns, rows, place, place / 2f);
    }

    /// <summary>Adds the circles in two regular grids, of which the second fills the gaps of the first.</summary>
    public void GenerateRandomScaled(int count)
    {
        var side = MathF.Sqrt(worldSize.X * worldSize.Y / count) * 0.70710677f;
        int columns = (int)MathF.Ceiling(worldSize.X / side) / 2 + 1, rows = (int)MathF.Ceiling(worldSize.Y / side) / 2 + 1;
        var place = worldSize / new Vector2(columns, rows);
        ScatterLattice(columns, rows, place, place / 2f);
        ScatterLattice(columns + 1, rows + 1, place, Vector2.Zero);
    }

    public void GenerateRandomColors()
    {
        colors.Clear();
        foreach (var _ in circles) colors.Add(Color.FromHsv(RandomSource.Range(0.2f, 1f), RandomSource.Value, RandomSource.Value));
    }

    protected virtual CircleProxy CreateNewCircle() => new();

    void ScatterLattice(int columns, int rows, Vector2 place, Vector2 first)
    {
        for (var row = 0; row < rows; row++)
            for (var column = 0; column < columns; column++)
            {
                var far = RandomSource.Range(0f, 1f) * LatticeChance;
                var (sin, cos) = MathF.SinCos(RandomSource.Range(0f, 1f) * MathF.Tau);
                Scatter(worldBase + first + new Vector2(column, row) * place + place / 2f * far * new Vector2(cos, sin));
            }
    }

    void Scatter(Vector2 center)
    {
        var circle = CreateNewCircle();
        circle.center = center;
        circle.radius = basicCircleRadius * (1f + RandomSource.Range(spacing.X, spacing.Y));
        AddCircle(circle);
    }
}
