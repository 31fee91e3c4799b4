namespace Trelm.Benchmarks;

/// <summary>
/// Measures moving 100 objects to another parent and back, out of 20,000 with the same parent. Pools and map tiles do this in every frame.
/// </summary>
public class ManySiblings
{
    readonly Transform[] tiles = new Transform[20_000];
    Transform map = null!, pool = null!;
    int next;

    /// <summary>Makes the objects, which all have the same parent.</summary>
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

    /// <summary>Moves 100 objects from all over the list to the other parent and back.</summary>
    [Benchmark]
    public void Move()
    {
        for (var i = 0; i < 100; i++)
        {
            // This step is a prime number, so it visits all objects before one of them comes again.
            next = (next + 7919) % tiles.Length;
            var tile = tiles[next];
            tile.SetParent(pool, keepWorld: false);
            tile.SetParent(map, keepWorld: false);
        }
    }
}
