using System.Collections;
using Trelm.Foundation;

namespace Trelm.Map;

// Draws the uncovered ground into the mask, with one shape for each node or block of nodes. The work in each frame is limited. Newly
// uncovered nodes are drawn first, then the rest of the map in rings around the view.
public sealed partial class FogOfWarManager
{
    /// <summary>Limit for the work in one frame. A node or a covered block counts 1, an uncovered block 5.</summary>
    const int MAX_PROCESS_WEIGHT = 4096, OpenBlockWeight = 5;

    /// <summary>
    /// Value that marks newly uncovered nodes and whole blocks for the shader of the mask. All other nodes have the value 0.
    /// </summary>
    const float SoftShape = 0.2f;

    /// <summary>Number of nodes in a row of a block, whose bits fill one byte.</summary>
    const int NodesPerByte = 8;

    enum FogBlockLockStatus { FOG_NONE, FOG_ALLLOCK, FOG_ALLUNLOCK, FOG_NORMAL }

    int scanningOffset, processedWeight, shapeCount;
    Int2 scanningCenter;

    /// <summary>Records the commands that bring the masks up to date. Returns true if the commands have to be executed.</summary>
    bool DrawFogInstancing(FogOfWarComponent fog)
    {
        CheckTexture();
        fowProp.Clear();
        fowCB.SetTarget(fowRT);
        fowMat!.SetVector(MapShader.ViewBounds, fogBounds);
        var hasDrawn = false;
        if (FogOfWarUtil.fogBlockData is { } blocks && fog.data is not null)
        {
            Int2 min = Int2.Max(fog.pivot, viewMin), max = Int2.Min(fog.pivot + fog.size, viewMax);
            if (min.X > max.X || min.Y > max.Y) (min, max) = (fog.pivot, fog.pivot);
            (processedWeight, shapeCount) = (0, 0);
            hasDrawn = ProcessDirtyNodes(fog);
            if (refreshImmediately) hasDrawn |= ProcessBlocksInView(min - fog.pivot, max - fog.pivot, blocks, fog);
            if (scanningOffset == 0) scanningCenter = new((min.X + max.X) / 2 - fog.pivot.X, (min.Y + max.Y) / 2 - fog.pivot.Y);
            hasDrawn |= ProcessAllBlocks(blocks, fog);
            Flush();
        }
        return UpdateBlend() | hasDrawn;
    }

    /// <summary>Draws the nodes that were uncovered one by one, starting with the newest. Returns false if there were none.</summary>
    bool ProcessDirtyNodes(FogOfWarComponent fog)
    {
        var nodes = FogOfWarUtil.dirtyNodeCoord;
        if (nodes.Count == 0) return false;
        var left = nodes.Count;
        while (left > 0 && processedWeight <= MAX_PROCESS_WEIGHT)
        {
            var (x, y) = nodes[--left];
            if (!FogOfWarUtil.IsUnlocked(x, y, fog)) continue;
            processedWeight++;
            Add(x - fog.pivot.X, y - fog.pivot.Y, SoftShape, 0f);
        }
        nodes.RemoveRange(left, nodes.Count - left);
        return true;
    }

    /// <summary>
    /// Draws all blocks in view without the limit for a frame. Otherwise the player would see the fog change piece by piece.
    /// </summary>
    bool ProcessBlocksInView(Int2 min, Int2 max, FogOfWarUtil.FogBlock blocks, FogOfWarComponent fog)
    {
        var hasDrawn = false;
        Int2 first = blocks.GetBlockCoord(min.X, min.Y), last = blocks.GetBlockCoord(max.X, max.Y);
        for (var y = first.Y; y <= last.Y; y++)
            for (var x = first.X; x <= last.X; x++) hasDrawn |= ProcessBlock(x, y, blocks, fog);
        return hasDrawn;
    }

    /// <summary>
    /// Draws the blocks of the map in rings around the view, until a ring lies completely outside of the map or the limit for this frame is
    /// reached.
    /// </summary>
    bool ProcessAllBlocks(FogOfWarUtil.FogBlock blocks, FogOfWarComponent fog)
    {
        var hasDrawn = false;
        var (center, count) = (blocks.GetBlockCoord(scanningCenter.X, scanningCenter.Y), blocks.blocksPerComp);
        for (; processedWeight < MAX_PROCESS_WEIGHT; scanningOffset++)
        {
            Int2 low = center - Int2.One * scanningOffset, high = center + Int2.One * scanningOffset;
            if (low.X < 0 && low.Y < 0 && high.X >= count.X && high.Y >= count.Y) break;
            for (var x = low.X; x <= high.X; x++) hasDrawn |= ProcessInTime(x, low.Y) | ProcessInTime(x, high.Y);
            for (var y = low.Y; y <= high.Y; y++) hasDrawn |= ProcessInTime(low.X, y) | ProcessInTime(high.X, y);
            // The limit was reached within this ring, so continue with the same ring in the next frame.
            if (processedWeight > MAX_PROCESS_WEIGHT) break;
        }
        return hasDrawn;

        bool ProcessInTime(int x, int y) => processedWeight <= MAX_PROCESS_WEIGHT && ProcessBlock(x, y, blocks, fog);
    }

    bool ProcessBlock(int blockI, int blockJ, FogOfWarUtil.FogBlock blocks, FogOfWarComponent fog)
    {
        if (!blocks.IsBlockDirty(blockI, blockJ)) return false;
        blocks.SetBlockDirty(blockI, blockJ, false);
        Int2 first = blocks.GetCoord(blockI, blockJ), end = blocks.GetCoord(blockI + 1, blockJ + 1);
        switch (GetFogBlockLockStatus(blockI, blockJ, blocks, fog.data!, fog.size.X))
        {
            case FogBlockLockStatus.FOG_ALLUNLOCK:
                Add((first.X + end.X) / 2f, (first.Y + end.Y) / 2f, SoftShape, 1f);
                processedWeight += OpenBlockWeight;
                break;
            case FogBlockLockStatus.FOG_ALLLOCK:
                processedWeight++;
                break;
            default:
                // Include one more row and column, so that no gap remains between neighbouring blocks.
                for (var y = first.Y; y <= end.Y; y++)
                    for (var x = first.X; x <= end.X; x++)
                    {
                        if (!FogOfWarUtil.IsUnlocked(x + fog.pivot.X, y + fog.pivot.Y, fog)) continue;
                        Add(x, y, 0f, 0f);
                        processedWeight++;
                    }
                break;
        }
        return true;
    }

    /// <summary>
    /// Determines whether a block is covered, uncovered or mixed. To be fast, this compares whole 32-bit words, which also contain nodes of
    /// the neighbouring blocks. If those differ, the block counts as mixed, and its nodes are drawn one by one with the same result.
    /// </summary>
    static FogBlockLockStatus GetFogBlockLockStatus(int blockI, int blockJ, FogOfWarUtil.FogBlock blocks, BitArray data, int width)
    {
        if (!blocks.isBlockFullyUsed && (blockJ == blocks.blocksPerComp.Y - 1 || width % NodesPerByte != 0) || blocks.nodesPerBlock != new Int2(NodesPerByte, NodesPerByte)) return FogBlockLockStatus.FOG_NORMAL;
        var words = MiscUtil.GetBitArrayData(data);
        var (first, status) = (blockI * NodesPerByte + blockJ * NodesPerByte * width, FogBlockLockStatus.FOG_NONE);
        for (var row = 0; row < NodesPerByte; row++)
        {
            var word = words[(first + row * width) / 32];
            var found = word == -1 ? FogBlockLockStatus.FOG_ALLUNLOCK : word == 0 ? FogBlockLockStatus.FOG_ALLLOCK : FogBlockLockStatus.FOG_NORMAL;
            if (status != FogBlockLockStatus.FOG_NONE && status != found) return FogBlockLockStatus.FOG_NORMAL;
            status = found;
        }
        return status;
    }

    void Add(float x, float y, float look, float isBlock)
    {
        needBlend = true;
        World2D.InstancingTransParams[shapeCount++] = new(x, y, look, isBlock);
        if (shapeCount == World2D.MAX_INSTANCING_COUNT) Flush();
    }

    void Flush()
    {
        if (shapeCount == 0) return;
        fowProp.SetVectors(MapShader.Trans, World2D.InstancingTransParams.AsSpan(0, shapeCount));
        fowCB.DrawInstances(fowMesh, World2D.IdentityMatrices.AsSpan(0, shapeCount), fowMat!, 0, 0, fowProp);
        shapeCount = 0;
    }
}
