using Trelm.Battle;

namespace Trelm.Benchmarks;

/// <summary>3,000 figures of one troop find their places: 18 ms, and 33 where they are of four sizes.</summary>
public class LargeTroop
{
    const int Figures = 3000;

    readonly Formation formation = new();

    [Params("0.5", "0.5 1 0.7 1.5")] public string Sizes = "";

    float[] sizes = [];

    [GlobalSetup] public void SetUp() => sizes = [.. Sizes.Split(' ').Select(float.Parse)];

    [Benchmark]
    public void FindPlaces()
    {
        formation.Clear();
        for (var i = 0; i < Figures; i++) formation.FindPlace(sizes[i % sizes.Length]);
    }
}
