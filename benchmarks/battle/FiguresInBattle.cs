namespace Trelm.Benchmarks;

/// <summary>
/// Measures a frame of a battle in which all figures fight. Limits: 11 ms for 5,000 figures, 2 ms for 500 figures without the time of the
/// graphics driver, and no garbage.
/// </summary>
public class FiguresInBattle
{
    [Params(500, 5000)] public int Figures;

    BattleField field = null!;
    int frame;

    [GlobalSetup]
    public void SetUp()
    {
        field = new();
        Graphics.IsWatched = false;
        field.AddPairs(Figures);
        for (var i = 0; i < 300; i++) Frame();
    }

    [GlobalCleanup] public void CleanUp() => field.Dispose();

    [Benchmark]
    public void Frame()
    {
        field.Shoot(frame++);
        field.Frame();
    }
}
