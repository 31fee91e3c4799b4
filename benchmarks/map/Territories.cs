using Trelm.Map;
using Trelm.Tests;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures a territory on a map of 600 x 400 nodes with 350 villages. Limits: 0.5 ms when one village joins or leaves, and 50 ms when all
/// villages join at once.
/// </summary>
public class Territories
{
    const int Villages = 350;

    readonly AreaCollectionInstance land = Land(), other = Land();
    readonly Random random = new(1);

    static AreaCollectionInstance Land() => new(null!, RandomVillages.Make(new(5), 600, 400, Villages));

    [GlobalSetup]
    public void TakeHalf() => land.InitUnion(1, [0], [.. Enumerable.Range(1, Villages / 2)]);

    /// <summary>Removes a random village from the territory or, if it does not belong to the territory, adds it.</summary>
    [Benchmark]
    public void OneJoinsOrLeaves()
    {
        var village = random.Next(Villages);
        if (!land.CollapseUnion(1, village, animating: false)) land.ExpandUnion(1, village, isBase: false, animating: false);
    }

    [Benchmark]
    public void AllAtOnce() => other.InitUnion(1, [0], [.. Enumerable.Range(1, Villages - 1)]);
}
