namespace Trelm.Map;

// Small decorations, such as trees, are shown in groups: each chunk shows those of a rectangle of nodes. Chunks are created in view and
// return to the world's pool when the view moves away.
public sealed partial class SectorManagerInstance
{
    /// <summary>Number of chunks that are kept beyond the view, in each direction.</summary>
    const int KeptAround = 2;

    /// <summary>
    /// In the first seconds of the world, hidden chunks are kept. They return to the pool from this <see cref="World2D.currentTime"/> on.
    /// </summary>
    const float ReleaseStartTime = 3f;

    /// <summary>
    /// If <see cref="World2D.curvedOffset"/> is greater than this, one more column of chunks is shown at the top of the screen, where the
    /// curvature makes more ground visible.
    /// </summary>
    const float StrongCurvature = 10f;

    /// <summary>The existing chunks, by their index in the map.</summary>
    public readonly Dictionary<int, Chunk2D> chunks = new(64);

    /// <summary>Size of a chunk on the ground.</summary>
    public Vector2 chunkSize { get; private set; }

    /// <summary>Number of chunk columns and rows in the map.</summary>
    public Int2 chunksPerMap { get; private set; }

    /// <summary>
    /// True when chunks are shown one column farther ahead. The camera looks along the x axis, so this column is at the top of the screen.
    /// A strong curvature lowers distant ground, so that more of it is visible there.
    /// </summary>
    bool showsColumnAhead => world.curvedOffset > StrongCurvature;

    /// <summary>
    /// Returns the position of a chunk in the world: its centre if <paramref name="pivotToCenter"/> is set, otherwise its corner with the
    /// lowest x and z.
    /// </summary>
    public Vector2 GetChunkPosition(int x, int y, bool pivotToCenter) =>
        worldMin + new Vector2(x, y) * chunkSize + (pivotToCenter ? chunkSize / 2f : Vector2.Zero);

    /// <summary>Returns the index of a chunk, or -1 outside the map.</summary>
    public int GetChunkIndex(int x, int y)
    {
        var isInMap = (uint)x < (uint)chunksPerMap.X && (uint)y < (uint)chunksPerMap.Y;
        return isInMap ? x + y * chunksPerMap.X : -1;
    }

    /// <summary>Returns the chunk at a position in the world.</summary>
    /// <param name="clamped">True to return the nearest chunk of the map when the position is outside the map.</param>
    public Int2 GetChunkCoord(float x, float y, bool clamped)
    {
        var positionInChunks = (new Vector2(x, y) - worldMin) / chunkSize;
        var coord = new Int2((int)MathF.Floor(positionInChunks.X), (int)MathF.Floor(positionInChunks.Y));
        return clamped ? Int2.Max(Int2.Min(coord, chunksPerMap - Int2.One), Int2.Zero) : coord;
    }

    /// <summary>
    /// Shows the chunks in view with the decorations for the current level of detail. Chunks that are too far away from the view are
    /// hidden and return to the pool.
    /// </summary>
    /// <param name="min">Corner of the view with the lowest x and z, in the world.</param>
    /// <param name="max">Corner of the view with the highest x and z, in the world.</param>
    /// <param name="autoReleaseTime">
    /// Hidden chunks return to the pool as soon as <see cref="World2D.currentTime"/> has reached this value.
    /// </param>
    public void UpdateChunk(Vector2 min, Vector2 max, float autoReleaseTime)
    {
        var first = GetChunkCoord(min.X, min.Y, clamped: false);
        var last = GetChunkCoord(max.X, max.Y, clamped: false);
        // The camera looks along the negative x axis, so the column ahead of the view has a lower x.
        if (showsColumnAhead) first -= new Int2(1, 0);
        var margin = new Int2(KeptAround, KeptAround);
        ReleaseChunks(first - margin, last + margin, autoReleaseTime);

        // Besides the levels of detail in the settings, there is an additional one for decorations that are always visible.
        var levelCount = world.foregroundLODLevels.Count + 1;
        first = Int2.Max(first, Int2.Zero);
        last = Int2.Min(last, chunksPerMap - Int2.One);
        for (var y = first.Y; y <= last.Y; y++)
            for (var x = first.X; x <= last.X; x++)
            {
                var index = GetChunkIndex(x, y);
                if (!chunks.TryGetValue(index, out var chunk))
                {
                    chunk = world.chunkPools.Get();
                    chunks[index] = chunk;
                }
                // The chunk is new, or was hidden and has cleared its nodes, so it has to read them again.
                if (!chunk.isFront)
                {
                    chunk.InitChunk(this, x, y);
                    chunk.InitChunkLOD(levelCount);
                }
                chunk.UpdateLOD(world.currentLODLevel);
            }
    }

    /// <summary>Removes all decorations of the map from the world.</summary>
    public void CleanForegrounds()
    {
        foreach (var chunk in chunks.Values)
        {
            chunk.Dispose();
            world.chunkPools.Release(chunk);
        }
        chunks.Clear();
        mapData.HideAllForegrounds();
    }

    /// <summary>Calculates the size and the number of chunks for the map.</summary>
    void LayOutChunks()
    {
        chunkSize = Hexagon.CalculateSize(world.nodesPerChunk.X, world.nodesPerChunk.Y, mapData.InnerRadius, mapData.OuterRadius);
        var sizeInChunks = mapData.MapSize / chunkSize;
        chunksPerMap = new((int)MathF.Ceiling(sizeInChunks.X), (int)MathF.Ceiling(sizeInChunks.Y));
    }

    /// <summary>Hides the chunks outside of a range, and returns them to the pool.</summary>
    /// <param name="autoReleaseTime">
    /// Hidden chunks return to the pool only when <see cref="World2D.currentTime"/> has reached this value.
    /// </param>
    void ReleaseChunks(Int2 keepMin, Int2 keepMax, float autoReleaseTime)
    {
        foreach (var (index, chunk) in chunks)
        {
            var (x, y) = chunk.coord;
            var isNearView = x >= keepMin.X && y >= keepMin.Y && x <= keepMax.X && y <= keepMax.Y;
            // Back() hides the chunk. Decorations that a neighbouring chunk also shows stay visible (force: false).
            if (!isNearView) chunk.Back(force: false);
            // Keep chunks that are shown. Hidden chunks are kept, too, until World2D.currentTime has reached autoReleaseTime. Later, they
            // are released at once.
            if (chunk.IsAlive(autoReleaseTime)) continue;
            world.chunkPools.Release(chunk);
            // A dictionary allows removing entries during the loop.
            chunks.Remove(index);
        }
    }
}
