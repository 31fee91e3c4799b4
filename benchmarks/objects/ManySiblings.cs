namespace Trelm.Benchmarks;

/// <summary>
/// Measures moving 100 objects to another parent and back, out of 20,000 with the same parent. Pools and map tiles do this in every frame.
/// </summary>
public class ManySiblings
{
    readonly Transform[] tiles = new Transform[20_000];
    Transform map = null!, pool = null!;
    int next;

    [GlobalSetup]
    public void Fill()
    {
        (map, pool) = (new GameObject("map").Transform, new GameObject("pool").Transform);
        for (var i = 0; i < tiles.Length; i++)
        {
            tiles[i] = new GameObject("tile").Transform;
            tiles[i].SetParent(map);
        }
    }

    [GlobalCleanup]
    public void Clear() => Scenes.Clear();

    [Benchmark]
    public void Move()
    {
        for (var i = 0; i < 100; i++)
        {
            var tile = tiles[next = (next + 7919) % tiles.Length];
            tile.SetParent(pool, keepWorld: false);
            tile.SetParent(map, keepWorld: false);
        }
    }
}
