using Microsoft.Extensions.ObjectPool;
using Trelm.Foundation;

namespace Trelm.Benchmarks.Foundation;

/// <summary>Compares pools for the records of a hundred shots: each record is taken, filled and released.</summary>
public class ObjCacheBenchmarks
{
    const int Shots = 100;

    public sealed class Shot : IReset, IDisposable
    {
        public Vector3 From, To;
        public float Time;
        public readonly List<int> Hits = new(8);
        public void Reset() => Hits.Clear();
        public void Dispose() { }
    }

    readonly Shot[] flying = new Shot[Shots];
    readonly ObjCache cache = new();
    readonly ObjectPoolT<Shot> pool = new(Shots);
    readonly ObjectPool<Shot> frameworkPool = new DefaultObjectPool<Shot>(new DefaultPooledObjectPolicy<Shot>(), Shots);

    [Benchmark(Baseline = true)]
    public void New()
    {
        for (var i = 0; i < Shots; i++) Fill(flying[i] = new(), i);
        Array.Clear(flying);
    }

    /// <summary>Uses the pool of the .NET framework.</summary>
    [Benchmark]
    public void FrameworkObjectPool()
    {
        for (var i = 0; i < Shots; i++) Fill(flying[i] = frameworkPool.Get(), i);
        foreach (var shot in flying)
        {
            shot.Reset();
            frameworkPool.Return(shot);
        }
    }

    /// <summary>Uses the client's pool for objects of all types.</summary>
    [Benchmark]
    public void ObjCache()
    {
        for (var i = 0; i < Shots; i++) Fill(flying[i] = cache.Get<Shot>(), i);
        foreach (var shot in flying)
        {
            shot.Reset();
            cache.Push(shot);
        }
    }

    /// <summary>Uses the client's pool for objects of a single type. This pool resets the objects itself.</summary>
    [Benchmark]
    public void ObjectPoolT()
    {
        for (var i = 0; i < Shots; i++) Fill(flying[i] = pool.Get(), i);
        foreach (var shot in flying) pool.Release(shot);
    }

    static void Fill(Shot shot, int i)
    {
        shot.Time = i;
        shot.Hits.Add(i);
    }
}
