using Trelm.Foundation;

namespace Trelm.Benchmarks.Foundation;

/// <summary>Compares collections that sort the search radii of a troop. This happens each time a formation is made.</summary>
public class SortedArrayTBenchmarks
{
    readonly float[] radii = new float[64];
    readonly SortedArrayT<float, float> array = new((x, y) => x < y ? -1 : x > y ? 1 : 0, 16);
    readonly SortedList<float, float> sortedList = new(16);
    readonly SortedDictionary<float, float> sortedDictionary = [];

    [GlobalSetup]
    public void SetUp()
    {
        MathUtils.Random random = new(1);
        for (var i = 0; i < radii.Length; i++) radii[i] = random.GetFloat();
    }

    /// <summary>Sorts the radii with a sorted list of the .NET framework, and reads them in order.</summary>
    [Benchmark(Baseline = true)]
    public float SortedList()
    {
        sortedList.Clear();
        foreach (var radius in radii) sortedList[radius] = radius;
        var sum = 0f;
        for (var i = 0; i < sortedList.Count; i++) sum += sortedList.GetValueAtIndex(i);
        return sum;
    }

    /// <summary>Sorts the radii with a sorted dictionary of the .NET framework, and reads them in order.</summary>
    [Benchmark]
    public float SortedDictionary()
    {
        sortedDictionary.Clear();
        foreach (var radius in radii) sortedDictionary[radius] = radius;
        var sum = 0f;
        foreach (var (_, value) in sortedDictionary) sum += value;
        return sum;
    }

    /// <summary>Sorts the radii with the client's sorted array, and reads them in order.</summary>
    [Benchmark]
    public float SortedArrayT()
    {
        array.Clear();
        foreach (var radius in radii) array.Add(radius, radius);
        var sum = 0f;
        for (var i = 0; i < array.Count; i++) sum += array[i];
        return sum;
    }
}
