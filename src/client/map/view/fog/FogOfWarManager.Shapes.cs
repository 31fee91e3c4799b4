using System.Collections;
using Trelm.Foundation;

namespace Trelm.Map;

// Draws the uncovered ground into the mask, with one shape for each node or block of nodes. The work in each frame is limited. Newly
// uncovered nodes are drawn first, then the rest of the map in rings around the view.
public sealed partial class FogOfWarManager
{
    /// <summary>
    /// Limit for the work in one frame. A node or a covered block counts 1, and an uncovered block <see cref="OpenBlockWeight"/>.
    /// </summary>
    const int MAX_PROCESS_WEIGHT = 4096;

    /// <summary>How much a completely uncovered block counts towards <see cref="MAX_PROCESS_WEIGHT"/>.</summary>
    const int OpenBlockWeight = 5;

    /// <summary>
    /// Style number of the shapes for whole blocks, and for nodes that were uncovered one by one. The current shader ignores this number,
    /// so any value would do.
    /// </summary>
    const float SoftShape = 0.2f;

    /// <summary>Style of the shapes for a block that is drawn node by node. The current shader does not use this number.</summary>
    const float PlainShape = 0f;

    /// <summary>Number of nodes in a row of a block, whose bits fill one byte.</summary>
    const int NodesPerByte = 8;

    /// <summary>State of a block of nodes: not known, completely covered, completely uncovered, or mixed.</summary>
    enum FogBlockLockStatus { FOG_NONE, FOG_ALLLOCK, FOG_ALLUNLOCK, FOG_NORMAL }

    /// <summary>
    /// Number of the ring around <see cref="scanningCenter"/> that is drawn next. The map is complete after the last ring, until
    /// <see cref="CheckFogRefresh"/> sets this number back to 0.
    /// </summary>
    int scanningOffset;

    /// <summary>Work that was done in this frame, measured as <see cref="MAX_PROCESS_WEIGHT"/> describes.</summary>
    int processedWeight;

    /// <summary>Number of shapes that wait to be drawn together.</summary>
    int shapeCount;

    /// <summary>
    /// The node around which the map is drawn, ring by ring. It was in the centre of the view when the first ring was drawn.
    /// </summary>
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
            // The part of the map that is in view. When the view lies outside of the map, use the first node instead, because the scan
            // below needs a node to begin at.
            var min = Int2.Max(fog.pivot, viewMin);
            var max = Int2.Min(fog.pivot + fog.size, viewMax);
            var isMapInView = min.X <= max.X && min.Y <= max.Y;
            if (!isMapInView)
            {
                min = fog.pivot;
                max = fog.pivot;
            }

            // The work in each frame is limited, and processedWeight counts it. First come nodes that were uncovered one by one.
            processedWeight = 0;
            shapeCount = 0;
            hasDrawn = ProcessDirtyNodes(fog);
            // If the change has to be visible at once, draw everything in view, without a limit.
            if (refreshImmediately) hasDrawn |= ProcessBlocksInView(min - fog.pivot, max - fog.pivot, blocks, fog);
            // Then scan the whole map for changed blocks, ring by ring from the middle of the view outwards. This can take several frames,
            // so the number of the current ring (scanningOffset) and the middle are kept.
            var isScanStarting = scanningOffset == 0;
            if (isScanStarting) scanningCenter = new((min.X + max.X) / 2 - fog.pivot.X, (min.Y + max.Y) / 2 - fog.pivot.Y);
            hasDrawn |= ProcessAllBlocks(blocks, fog);
            DrawShapes();
        }
        var hasBlended = UpdateBlend();
        return hasBlended || hasDrawn;
    }

    /// <summary>Draws the nodes that were uncovered one by one, starting with the newest. Returns false if there were none.</summary>
    bool ProcessDirtyNodes(FogOfWarComponent fog)
    {
        var nodes = FogOfWarUtil.dirtyNodeCoord;
        if (nodes.Count == 0) return false;
        var remainingCount = nodes.Count;
        while (remainingCount > 0 && processedWeight <= MAX_PROCESS_WEIGHT)
        {
            remainingCount--;
            var (x, y) = nodes[remainingCount];
            // The list also contains nodes that were covered again.
            if (!FogOfWarUtil.IsUnlocked(x, y, fog)) continue;
            processedWeight++;
            AddShape(x - fog.pivot.X, y - fog.pivot.Y, SoftShape, isBlock: false);
        }
        nodes.RemoveRange(remainingCount, nodes.Count - remainingCount);
        return true;
    }

    /// <summary>
    /// Draws all changed blocks in view without the limit for a frame. Otherwise the player would see the fog change piece by piece.
    /// Returns false if no block has changed.
    /// </summary>
    /// <param name="min">First node in view, counted from the first node of the map.</param>
    /// <param name="max">Last node in view.</param>
    bool ProcessBlocksInView(Int2 min, Int2 max, FogOfWarUtil.FogBlock blocks, FogOfWarComponent fog)
    {
        var hasDrawn = false;
        var first = blocks.GetBlockCoord(min.X, min.Y);
        var last = blocks.GetBlockCoord(max.X, max.Y);
        for (var y = first.Y; y <= last.Y; y++)
            for (var x = first.X; x <= last.X; x++)
                hasDrawn |= ProcessBlock(x, y, blocks, fog);
        return hasDrawn;
    }

    /// <summary>
    /// Draws the changed blocks of the map in rings around the view, until a ring lies completely outside of the map or the limit for this
    /// frame is reached. Returns false if no block has changed.
    /// </summary>
    bool ProcessAllBlocks(FogOfWarUtil.FogBlock blocks, FogOfWarComponent fog)
    {
        var hasDrawn = false;
        var center = blocks.GetBlockCoord(scanningCenter.X, scanningCenter.Y);
        var blockCount = blocks.blocksPerComp;
        // Begin another ring only while the work in this frame is below its limit.
        while (processedWeight < MAX_PROCESS_WEIGHT)
        {
            var ringMin = center - Int2.One * scanningOffset;
            var ringMax = center + Int2.One * scanningOffset;
            var isRingOutside = ringMin.X < 0 && ringMin.Y < 0 && ringMax.X >= blockCount.X && ringMax.Y >= blockCount.Y;
            if (isRingOutside) break;
            // The corners of the ring are visited several times. This has no effect, because a block counts as unchanged once it is drawn.
            for (var x = ringMin.X; x <= ringMax.X; x++)
            {
                hasDrawn |= ProcessWithinLimit(x, ringMin.Y);
                hasDrawn |= ProcessWithinLimit(x, ringMax.Y);
            }
            for (var y = ringMin.Y; y <= ringMax.Y; y++)
            {
                hasDrawn |= ProcessWithinLimit(ringMin.X, y);
                hasDrawn |= ProcessWithinLimit(ringMax.X, y);
            }

            // If blocks of this ring were skipped, continue with the same ring in the next frame.
            if (IsLimitExceeded()) break;
            scanningOffset++;
        }
        return hasDrawn;

        // Skips the block once the limit is exceeded.
        bool ProcessWithinLimit(int x, int y) => !IsLimitExceeded() && ProcessBlock(x, y, blocks, fog);
        bool IsLimitExceeded() => processedWeight > MAX_PROCESS_WEIGHT;
    }

    /// <summary>
    /// Draws a block of nodes if it has changed: as a single shape if it is completely uncovered, otherwise node by node. The work is added
    /// to <see cref="processedWeight"/>, which is limited in each frame. Returns false if the block has not changed.
    /// </summary>
    /// <param name="blockI">Column of the block.</param>
    /// <param name="blockJ">Row of the block.</param>
    bool ProcessBlock(int blockI, int blockJ, FogOfWarUtil.FogBlock blocks, FogOfWarComponent fog)
    {
        if (!blocks.IsBlockDirty(blockI, blockJ)) return false;
        blocks.SetBlockDirty(blockI, blockJ, isDirty: false);
        var first = blocks.GetCoord(blockI, blockJ);
        var end = blocks.GetCoord(blockI + 1, blockJ + 1);
        switch (GetFogBlockLockStatus(blockI, blockJ, blocks, fog.data!, fog.size.X))
        {
            case FogBlockLockStatus.FOG_ALLUNLOCK:
                AddShape((first.X + end.X) / 2f, (first.Y + end.Y) / 2f, SoftShape, isBlock: true);
                processedWeight += OpenBlockWeight;
                break;
            case FogBlockLockStatus.FOG_ALLLOCK:
                // The mask is covered from the start, so there is nothing to draw.
                processedWeight++;
                break;
            default:
                // Include one more row and column, so that no gap remains between neighbouring blocks.
                for (var y = first.Y; y <= end.Y; y++)
                    for (var x = first.X; x <= end.X; x++)
                    {
                        if (!FogOfWarUtil.IsUnlocked(x + fog.pivot.X, y + fog.pivot.Y, fog)) continue;
                        AddShape(x, y, PlainShape, isBlock: false);
                        processedWeight++;
                    }
                break;
        }
        return true;
    }

    /// <summary>
    /// Determines whether a block is covered, uncovered or mixed. A block that cannot be checked quickly counts as mixed, too: its nodes
    /// are then drawn one by one, which gives the same picture.
    /// </summary>
    /// <param name="blockI">Column of the block.</param>
    /// <param name="blockJ">Row of the block.</param>
    /// <param name="data">One bit for each node, row by row, which is set when the node is uncovered.</param>
    /// <param name="width">Width of the map in nodes.</param>
    static FogBlockLockStatus GetFogBlockLockStatus(int blockI, int blockJ, FogOfWarUtil.FogBlock blocks, BitArray data, int width)
    {
        if (!CanCheckQuickly(blockJ, blocks, width)) return FogBlockLockStatus.FOG_NORMAL;

        // PERF: The data consists of words with the bits of 32 nodes. Compare whole words instead of the 8 nodes that a row of the block
        // has in a word. If the other 24 nodes differ from those, the block counts as mixed.
        const int AllUncovered = -1, AllCovered = 0;
        var words = MiscUtil.GetBitArrayData(data);
        // A block has 8 x 8 nodes here (NodesPerByte), because CanCheckQuickly() accepts no other size.
        var firstNode = blockI * NodesPerByte + blockJ * NodesPerByte * width;
        var blockStatus = FogBlockLockStatus.FOG_NONE;
        for (var row = 0; row < NodesPerByte; row++)
        {
            var rowStatus = words[(firstNode + row * width) / 32] switch
            {
                AllUncovered => FogBlockLockStatus.FOG_ALLUNLOCK,
                AllCovered => FogBlockLockStatus.FOG_ALLLOCK,
                _ => FogBlockLockStatus.FOG_NORMAL,
            };
            if (blockStatus != FogBlockLockStatus.FOG_NONE && blockStatus != rowStatus) return FogBlockLockStatus.FOG_NORMAL;
            blockStatus = rowStatus;
        }
        return blockStatus;
    }

    /// <summary>
    /// Returns true when each row of a block is exactly one byte of the data, which <see cref="GetFogBlockLockStatus"/> needs.
    /// </summary>
    /// <param name="blockJ">Row of the block.</param>
    /// <param name="width">Width of the map in nodes.</param>
    static bool CanCheckQuickly(int blockJ, FogOfWarUtil.FogBlock blocks, int width)
    {
        if (blocks.nodesPerBlock != new Int2(NodesPerByte, NodesPerByte)) return false;
        // This is true for a map that consists of whole blocks.
        if (blocks.isBlockFullyUsed) return true;
        // If the map is 100 nodes wide, for example, the second row of nodes begins in the middle of a byte.
        if (width % NodesPerByte != 0) return false;
        // The last row of blocks extends beyond the map.
        return blockJ != blocks.blocksPerComp.Y - 1;
    }

    /// <summary>Adds a shape for a node or for a block. The shapes are drawn together when there are enough of them.</summary>
    /// <param name="x">Column of the shape's centre, counted in nodes from the first node of the map, also for a block.</param>
    /// <param name="y">Row of the shape's centre, counted in the same way.</param>
    /// <param name="style"><see cref="SoftShape"/> or <see cref="PlainShape"/>.</param>
    void AddShape(float x, float y, float style, bool isBlock)
    {
        // The mask changes, so a cross-fade has to start.
        needBlend = true;
        // By the last value, the shader chooses between the size of a block and that of a node.
        World2D.InstancingTransParams[shapeCount] = new(x, y, style, isBlock ? 1f : 0f);
        shapeCount++;
        if (shapeCount == World2D.MAX_INSTANCING_COUNT) DrawShapes();
    }

    /// <summary>Records the command that draws the shapes from <see cref="AddShape"/> into the mask of uncovered ground.</summary>
    void DrawShapes()
    {
        if (shapeCount == 0) return;
        fowProp.SetVectors(MapShader.Trans, World2D.InstancingTransParams.AsSpan(0, shapeCount));
        fowCB.DrawInstances(fowMesh, World2D.IdentityMatrices.AsSpan(0, shapeCount), fowMat!, subMesh: 0, pass: 0, fowProp);
        shapeCount = 0;
    }
}
