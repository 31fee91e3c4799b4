using Trelm.Map;

namespace Trelm.Tests;

/// <summary>Tests the fog of a map with 200 x 203 nodes that begins at node (40, 20) of the world.</summary>
public sealed class FogOfWarUtilTests : RunTest
{
    static readonly FogOfWarComponent fog = FogOfWarUtil.fowData;

    public FogOfWarUtilTests()
    {
        fog.isValid = true;
        fog.pivot = new(40, 20);
        fog.size = new(200, 203);
        fog.data = null;
        FogOfWarUtil.SetFogFullyVisible(false);
        FogOfWarUtil.InitFogCellParam(200, 203, 100, 100, 2);
    }

    static Int2[] UncoveredNodes() =>
        [.. Enumerable.Range(0, fog.data!.Length).Where(i => fog.data[i]).Select(i => new Int2(i % 200, i / 200))];

    [Fact]
    public void Cell_data_has_one_bit_for_each_node_starting_with_the_highest()
    {
        FogOfWarUtil.SetFogDataByCell(false, false, 3, [0x80, 0, 0x01]);
        Assert.Equal([new(100, 100), new(123, 100)], UncoveredNodes());

        // A cell that is completely covered, or that does not exist, changes nothing.
        FogOfWarUtil.SetFogDataByCell(true, false, 0, [0xFF]);
        FogOfWarUtil.SetFogDataByCell(false, true, -1, null);
        FogOfWarUtil.SetFogDataByCell(false, true, 99, null);
        Assert.Equal(2, FogOfWarUtil.GetUnlockFogCount());

        // Only three rows of the last cells lie on the map.
        FogOfWarUtil.SetFogDataByCell(false, true, 4, null);
        Assert.Equal(2 + 300, FogOfWarUtil.GetUnlockFogCount());
        Assert.Equal(40600, FogOfWarUtil.GetTotalFogCount());
    }

    [Fact]
    public void Uncovered_node_is_drawn_again_and_nodes_outside_of_the_map_stay_covered()
    {
        var blocks = FogOfWarUtil.fogBlockData!;
        Assert.Equal(new(25, 26), blocks.blocksPerComp);
        Assert.False(blocks.isBlockFullyUsed);
        blocks.SetDirty(Int2.Zero, new Int2(200, 208), false);
        FogOfWarUtil.SetAreaFogData(49, 28, 1);
        FogOfWarUtil.SetAreaFogData(39, 28, 1);     // This node lies outside of the map.
        Assert.Equal([new(49, 28)], FogOfWarUtil.dirtyNodeCoord);
        Assert.Equal([26], Enumerable.Range(0, 25 * 26).Where(block => blocks.IsBlockDirty(block)));
        Assert.True(FogOfWarUtil.IsUnlocked(49, 28, fog));
        Assert.False(FogOfWarUtil.IsUnlocked(240, 20, fog));
        FogOfWarUtil.SetFogFullyVisible(true);
        Assert.True(FogOfWarUtil.IsUnlocked(60, 60, fog));
    }
}
