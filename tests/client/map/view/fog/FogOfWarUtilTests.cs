using Trelm.Map;

namespace Trelm.Tests;

/// <summary>
/// Tests the fog of a map with 200 x 203 nodes that begins at node (40, 20) of the world. The server stores this fog in cells of 100 x 100
/// nodes, with two cells in a row.
/// </summary>
public sealed class FogOfWarUtilTests : RunTest
{
    const int Width = 200, Height = 203, CellSize = 100;
    static readonly FogOfWarComponent fog = FogOfWarUtil.fowData;

    /// <summary>Covers the whole map with fog, and sets the layout of the cells.</summary>
    public FogOfWarUtilTests()
    {
        // The pivot is the node of the world at which the map begins.
        fog.isValid = true;
        fog.pivot = new(40, 20);
        fog.size = new(Width, Height);
        fog.data = null;
        FogOfWarUtil.SetFogFullyVisible(false);

        // Despite its name, scaleX is the number of cells in a row.
        const int CellsPerRow = Width / CellSize;
        FogOfWarUtil.InitFogCellParam(
            citySizeX: Width, citySizeY: Height, cellSizeX: CellSize, cellSizeY: CellSize, scaleX: CellsPerRow);
    }

    /// <summary>Returns the uncovered nodes by their column and row on the map.</summary>
    static Int2[] UncoveredNodes() =>
        [.. Enumerable.Range(0, fog.data!.Length).Where(i => fog.data[i]).Select(i => new Int2(i % Width, i / Width))];

    [Fact]
    public void Cell_data_has_one_bit_for_each_node_starting_with_the_highest()
    {
        // Each row of the map has two cells of 100 x 100 nodes, so cell 3 begins at node (100, 100) of the map. The three bytes stand for
        // 24 nodes, of which the first and the last are uncovered.
        FogOfWarUtil.SetFogDataByCell(is_all_covered: false, is_all_clear: false, cell_id: 3, [0x80, 0, 0x01]);
        Assert.Equal([new(100, 100), new(123, 100)], UncoveredNodes());

        // A cell that is completely covered, or that does not exist, changes nothing.
        FogOfWarUtil.SetFogDataByCell(is_all_covered: true, is_all_clear: false, cell_id: 0, [0xFF]);
        FogOfWarUtil.SetFogDataByCell(is_all_covered: false, is_all_clear: true, cell_id: -1, unlock_cells: null);
        FogOfWarUtil.SetFogDataByCell(is_all_covered: false, is_all_clear: true, cell_id: 99, unlock_cells: null);
        Assert.Equal(2, FogOfWarUtil.GetUnlockFogCount());

        // The map has 203 rows of nodes. Cell 4 begins at row 200, so only three of its rows lie on the map.
        FogOfWarUtil.SetFogDataByCell(is_all_covered: false, is_all_clear: true, cell_id: 4, unlock_cells: null);
        Assert.Equal(2 + 3 * CellSize, FogOfWarUtil.GetUnlockFogCount());
        Assert.Equal(Width * Height, FogOfWarUtil.GetTotalFogCount());
    }

    [Fact]
    public void Uncovered_node_is_drawn_again_and_nodes_outside_of_the_map_stay_covered()
    {
        // The fog is drawn in blocks of 8 x 8 nodes. The map has 200 x 203 nodes, so the last row of blocks extends beyond the map.
        const int BlockSize = 8, Columns = Width / BlockSize, Rows = Height / BlockSize + 1;
        var blocks = FogOfWarUtil.fogBlockData!;
        Assert.Equal(new(Columns, Rows), blocks.blocksPerComp);
        Assert.False(blocks.isBlockFullyUsed);

        // Remove the marks of all blocks, and uncover node (49, 28) of the world. The map begins at node (40, 20) of the world, so this is
        // node (9, 8) of the map, which lies in column 1 and row 1 of the blocks.
        blocks.SetDirty(Int2.Zero, new Int2(Columns * BlockSize, Rows * BlockSize), isDirty: false);
        FogOfWarUtil.SetAreaFogData(49, 28, value: 1);
        FogOfWarUtil.SetAreaFogData(39, 28, value: 1);      // This node lies outside of the map.
        Assert.Equal([new(49, 28)], FogOfWarUtil.dirtyNodeCoord);
        Assert.Equal([1 + Columns], Enumerable.Range(0, Columns * Rows).Where(block => blocks.IsBlockDirty(block)));
        Assert.True(FogOfWarUtil.IsUnlocked(49, 28, fog));
        Assert.False(FogOfWarUtil.IsUnlocked(fog.pivot.X + Width, fog.pivot.Y, fog));

        // All nodes count as uncovered while the fog is lifted.
        FogOfWarUtil.SetFogFullyVisible(true);
        Assert.True(FogOfWarUtil.IsUnlocked(60, 60, fog));
    }
}
