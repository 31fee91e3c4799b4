using Trelm.Map;

namespace Trelm.Tests;

public sealed class FogOfWarUtilTests : RunTest
{
    static readonly FogOfWarComponent fog = FogOfWarUtil.fowData;

    public FogOfWarUtilTests()
    {
        (fog.isValid, fog.pivot, fog.size, fog.data) = (true, new(40, 20), new(200, 203), null);
        FogOfWarUtil.SetFogFullyVisible(false);
        FogOfWarUtil.InitFogCellParam(200, 203, 100, 100, 2);
    }

    static Int2[] Open() => [.. Enumerable.Range(0, fog.data!.Length).Where(i => fog.data[i]).Select(i => new Int2(i % 200, i / 200))];

    [Fact]
    public void The_server_uncovers_cell_by_cell_with_the_first_node_in_the_highest_bit()
    {
        FogOfWarUtil.SetFogDataByCell(false, false, 3, [0x80, 0, 0x01]);
        Assert.Equal([new(100, 100), new(123, 100)], Open());
        FogOfWarUtil.SetFogDataByCell(true, false, 0, [0xFF]);
        FogOfWarUtil.SetFogDataByCell(false, true, -1, null);
        FogOfWarUtil.SetFogDataByCell(false, true, 99, null);
        Assert.Equal(2, FogOfWarUtil.GetUnlockFogCount());
        // the last row of cells reaches beyond the map
        FogOfWarUtil.SetFogDataByCell(false, true, 4, null);
        Assert.Equal((2 + 300, 40600), (FogOfWarUtil.GetUnlockFogCount(), FogOfWarUtil.GetTotalFogCount()));
    }

    [Fact]
    public void A_single_node_is_drawn_next_and_what_lies_outside_stays_covered()
    {
        var blocks = FogOfWarUtil.fogBlockData!;
        Assert.Equal((new Int2(25, 26), false), (blocks.blocksPerComp, blocks.isBlockFullyUsed));
        blocks.SetDirty(Int2.Zero, new Int2(200, 208), false);
        FogOfWarUtil.SetAreaFogData(49, 28, 1);
        FogOfWarUtil.SetAreaFogData(39, 28, 1);
        Assert.Equal([new(49, 28)], FogOfWarUtil.dirtyNodeCoord);
        Assert.Equal([26], Enumerable.Range(0, 25 * 26).Where(block => blocks.IsBlockDirty(block)));
        Assert.True(FogOfWarUtil.IsUnlocked(49, 28, fog));
        Assert.False(FogOfWarUtil.IsUnlocked(240, 20, fog));
        FogOfWarUtil.SetFogFullyVisible(true);
        Assert.True(FogOfWarUtil.IsUnlocked(60, 60, fog));
    }
}
