using Trelm.Map;

namespace Trelm.Benchmarks;

/// <summary>Measures how long the client takes when the server reveals 240,000 nodes at once. Limit: 1 ms.</summary>
public class FogCells
{
    readonly byte[] cell = new byte[600 * 400 / 8];

    /// <summary>Covers the whole map with fog, and makes a random set of nodes that the server reveals.</summary>
    [GlobalSetup]
    public void Cover()
    {
        new Random(1).NextBytes(cell);
        var fog = FogOfWarUtil.fowData;
        (fog.isValid, fog.size, fog.data) = (true, new(600, 400), null);
        FogOfWarUtil.SetFogFullyVisible(false);
        FogOfWarUtil.InitFogCellParam(600, 400, 600, 400, 1);
    }

    [Benchmark] public void SetFogDataByCell() => FogOfWarUtil.SetFogDataByCell(false, false, 0, cell);
}
