using System.Collections;

namespace Trelm.Map;

public static partial class FogOfWarUtil
{
    /// <summary>
    /// Remembers which blocks of nodes have to be drawn into the mask of the fog again. Nodes are counted from the first node of the map.
    /// </summary>
    public sealed class FogBlock
    {
        /// <summary>One bit for each block, which is set when the block has to be drawn again.</summary>
        BitArray flags = new(0);

        /// <summary>Number of columns and rows of nodes in a block.</summary>
        public Int2 nodesPerBlock { get; private set; }

        /// <summary>Number of columns and rows of blocks on the map.</summary>
        public Int2 blocksPerComp { get; private set; }

        /// <summary>True when whole blocks fill the map exactly.</summary>
        public bool isBlockFullyUsed { get; private set; }

        public FogBlock(int width, int height, int nodePerBlockX, int nodePerBlockY) => Init(width, height, nodePerBlockX, nodePerBlockY);

        public void Init(int width, int height, int nodePerBlockX, int nodePerBlockY)
        {
            nodesPerBlock = new(nodePerBlockX, nodePerBlockY);
            blocksPerComp = new((width + nodePerBlockX - 1) / nodePerBlockX, (height + nodePerBlockY - 1) / nodePerBlockY);
            flags = new(blocksPerComp.X * blocksPerComp.Y, defaultValue: true);
            isBlockFullyUsed = width % nodePerBlockX == 0 && height % nodePerBlockY == 0;
        }

        /// <summary>Marks all blocks, so that the whole map is drawn again.</summary>
        public void ResetFlags() => flags.SetAll(true);

        /// <summary>Returns the first node of a block.</summary>
        public Int2 GetCoord(int bx, int by) => new(bx * nodesPerBlock.X, by * nodesPerBlock.Y);

        /// <summary>Returns the column and row of the block that contains a node.</summary>
        public Int2 GetBlockCoord(int x, int y) => new(x / nodesPerBlock.X, y / nodesPerBlock.Y);

        /// <summary>Returns the index of the block that contains a node, or -1 outside of the map.</summary>
        public int GetBlockIndex(int x, int y) => BlockCoordToIndex(x / nodesPerBlock.X, y / nodesPerBlock.Y);

        /// <summary>Returns the index of a block, or -1 outside of the map.</summary>
        public int BlockCoordToIndex(int bx, int by) =>
            (uint)bx < (uint)blocksPerComp.X && (uint)by < (uint)blocksPerComp.Y ? bx + by * blocksPerComp.X : -1;

        public Int2 BlockCoordFromIndex(int bidx) => new(bidx % blocksPerComp.X, bidx / blocksPerComp.X);

        /// <summary>Marks the block that contains a node, or removes its mark.</summary>
        public void SetDirty(int x, int y, bool isDirty) => SetBlockDirty(GetBlockIndex(x, y), isDirty);

        /// <summary>
        /// Marks all blocks, or removes their marks, from the one that contains the first node up to, but not including, the one that
        /// contains the second node.
        /// </summary>
        public void SetDirty(Int2 min, Int2 max, bool isDirty)
        {
            var first = GetBlockCoord(min.X, min.Y);
            var end = GetBlockCoord(max.X, max.Y);
            for (var by = first.Y; by < end.Y; by++)
                for (var bx = first.X; bx < end.X; bx++)
                    SetBlockDirty(bx, by, isDirty);
        }

        /// <summary>Marks a block, or removes its mark. An index of -1 is ignored.</summary>
        public void SetBlockDirty(int bidx, bool isDirty)
        {
            if (bidx >= 0) flags[bidx] = isDirty;
        }

        public void SetBlockDirty(int bx, int by, bool isDirty) => SetBlockDirty(BlockCoordToIndex(bx, by), isDirty);
        public bool IsBlockDirty(int bidx) => bidx >= 0 && flags[bidx];
        public bool IsBlockDirty(int bx, int by) => IsBlockDirty(BlockCoordToIndex(bx, by));
    }
}
