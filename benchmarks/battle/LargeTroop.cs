using Trelm.Battle;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures finding a place in the formation for each of the 3,000 figures of a troop. Limits: 18 ms for figures of one size, and 33 ms for
/// figures of four sizes.
/// </summary>
public class LargeTroop
{
    const int Figures = 3000;

    readonly Formation formation = new();

    /// <summary>The sizes of the figures, which take turns.</summary>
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
