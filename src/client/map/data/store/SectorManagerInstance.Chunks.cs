namespace Trelm.Map;

// Chunks follow the view: those near it stay, those that leave it go back to the world's pool.
public sealed partial class SectorManagerInstance
{
    /// <summary>Chunks around the view that stay.</summary>
    const int KeptAround = 2;

    const float ChunkReleaseTime = 3f;

    /// <summary>With a stronger bend, one more column comes into view.</summary>
    const float StrongBend = 10f;

    /// <summary>The chunks near the view, by their number.</summary>
    public readonly Dictionary<int, Chunk2D> chunks = new(64);

    public Vector2 chunkSize { get; private set; }

    /// <summary>Columns and rows.</summary>
    public Int2 chunksPerMap { get; private set; }

    bool isStronglyBent => world.curvedOffset > StrongBend;

    /// <summary>The corner of a chunk with the least x and z, or its middle.</summary>
    public Vector2 GetChunkPosition(int x, int y, bool pivotToCenter) =>
        worldMin + new Vector2(x, y) * chunkSize + (pivotToCenter ? chunkSize / 2f : Vector2.Zero);

    /// <summary>-1 outside the map.</summary>
    public int GetChunkIndex(int x, int y) => (uint)x < (uint)chunksPerMap.X && (uint)y < (uint)chunksPerMap.Y ? x + y * chunksPerMap.X : -1;

    /// <summary>The chunk under a point of the world.</summary>
    /// <param name="clamped">The nearest one in the map.</param>
    public Int2 GetChunkCoord(float x, float y, bool clamped)
    {
        var place = (new Vector2(x, y) - worldMin) / chunkSize;
        var coord = new Int2((int)MathF.Floor(place.X), (int)MathF.Floor(place.Y));
        return clamped ? Int2.Max(Int2.Min(coord, chunksPerMap - Int2.One), Int2.Zero) : coord;
    }

    /// <param name="autoReleaseTime">Seconds that a chunk stays after it was last seen.</param>
    public void UpdateChunk(Vector2 min, Vector2 max, float autoReleaseTime)
    {
        Int2 first = GetChunkCoord(min.X, min.Y, clamped: false), last = GetChunkCoord(max.X, max.Y, clamped: false);
        if (isStronglyBent) first -= new Int2(1, 0);
        ReleaseChunks(first - new Int2(KeptAround, KeptAround), last + new Int2(KeptAround, KeptAround), autoReleaseTime);

        var levels = world.foregroundLODLevels.Count + 1;
        first = Int2.Max(first, Int2.Zero);
        last = Int2.Min(last, chunksPerMap - Int2.One);
        for (var y = first.Y; y <= last.Y; y++)
            for (var x = first.X; x <= last.X; x++)
            {
                var index = GetChunkIndex(x, y);
                if (!chunks.TryGetValue(index, out var chunk)) chunks[index] = chunk = world.chunkPools.Get();
                // one that was sent back has forgotten its nodes
                if (!chunk.isFront)
                {
                    chunk.InitChunk(this, x, y);
                    chunk.InitChunkLOD(levels);
                }
                chunk.UpdateLOD(world.currentLODLevel);
            }
    }

    /// <summary>Takes all decorations out of the world.</summary>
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

    void LayOutChunks()
    {
        chunkSize = Hexagon.CalculateSize(world.nodesPerChunk.X, world.nodesPerChunk.Y, mapData.InnerRadius, mapData.OuterRadius);
        chunksPerMap = new((int)MathF.Ceiling(mapData.MapSize.X / chunkSize.X), (int)MathF.Ceiling(mapData.MapSize.Y / chunkSize.Y));
    }

    void ReleaseChunks(Int2 keepMin, Int2 keepMax, float autoReleaseTime)
    {
        foreach (var (index, chunk) in chunks)
        {
            var (x, y) = chunk.coord;
            if (x < keepMin.X || y < keepMin.Y || x > keepMax.X || y > keepMax.Y) chunk.Back(force: false);
            if (chunk.IsAlive(autoReleaseTime)) continue;
            world.chunkPools.Release(chunk);
            chunks.Remove(index);
        }
    }
}
