using System.Collections;

namespace Trelm.Map;

public static partial class FogOfWarUtil
{
    /// <summary>Which blocks of a map's fog must be drawn anew. Nodes count from the map's first one.</summary>
    public sealed class FogBlock
    {
        BitArray flags = new(0);

        /// <summary>The size of a block in nodes, and how many blocks there are.</summary>
        public Int2 nodesPerBlock { get; private set; }

        /// <inheritdoc cref="nodesPerBlock"/>
        public Int2 blocksPerComp { get; private set; }

        /// <summary>The map ends where its blocks do.</summary>
        public bool isBlockFullyUsed { get; private set; }

        public FogBlock(int width, int height, int nodePerBlockX, int nodePerBlockY) => Init(width, height, nodePerBlockX, nodePerBlockY);

        public void Init(int width, int height, int nodePerBlockX, int nodePerBlockY)
        {
            nodesPerBlock = new(nodePerBlockX, nodePerBlockY);
            blocksPerComp = new((width + nodePerBlockX - 1) / nodePerBlockX, (height + nodePerBlockY - 1) / nodePerBlockY);
            flags = new(blocksPerComp.X * blocksPerComp.Y, true);
            isBlockFullyUsed = width % nodePerBlockX == 0 && height % nodePerBlockY == 0;
        }

        public void ResetFlags() => flags.SetAll(true);

        /// <summary>The block's first node.</summary>
        public Int2 GetCoord(int bx, int by) => new(bx * nodesPerBlock.X, by * nodesPerBlock.Y);

        public Int2 GetBlockCoord(int x, int y) => new(x / nodesPerBlock.X, y / nodesPerBlock.Y);

        /// <summary>The block that has a node; -1 outside.</summary>
        public int GetBlockIndex(int x, int y) => BlockCoordToIndex(x / nodesPerBlock.X, y / nodesPerBlock.Y);

        /// <summary>-1 outside.</summary>
        public int BlockCoordToIndex(int bx, int by) => (uint)bx < (uint)blocksPerComp.X && (uint)by < (uint)blocksPerComp.Y ? bx + by * blocksPerComp.X : -1;

        public Int2 BlockCoordFromIndex(int bidx) => new(bidx % blocksPerComp.X, bidx / blocksPerComp.X);

        public void SetDirty(int x, int y, bool isDirty) => SetBlockDirty(GetBlockIndex(x, y), isDirty);

        /// <summary>All blocks from that of one node up to, but not including, that of another.</summary>
        public void SetDirty(Int2 min, Int2 max, bool isDirty)
        {
            Int2 first = GetBlockCoord(min.X, min.Y), end = GetBlockCoord(max.X, max.Y);
            for (var by = first.Y; by < end.Y; by++)
                for (var bx = first.X; bx < end.X; bx++) SetBlockDirty(bx, by, isDirty);
        }

        public void SetBlockDirty(int bidx, bool isDirty)
        {
            if (bidx >= 0) flags[bidx] = isDirty;
        }

        public void SetBlockDirty(int bx, int by, bool isDirty) => SetBlockDirty(BlockCoordToIndex(bx, by), isDirty);
        public bool IsBlockDirty(int bidx) => bidx >= 0 && flags[bidx];
        public bool IsBlockDirty(int bx, int by) => IsBlockDirty(BlockCoordToIndex(bx, by));
    }
}
