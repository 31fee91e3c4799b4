using Trelm.Foundation;

namespace Trelm.Benchmarks.Foundation;

/// <summary>
/// Compares collections for 4,000 flying bullets: in each frame all bullets are updated, and one in ten lands and is replaced.
/// </summary>
public class AdvancedListBenchmarks
{
    const int Bullets = 4000;

    sealed class Bullet
    {
        public int Index, Ticks;
    }

    sealed class BulletList() : AdvancedList<Bullet>(Bullets)
    {
        protected override void SetItemIndex(Bullet item, int idx) => item.Index = idx;
        protected override int GetItemIndex(Bullet item) => item.Index;

        protected override void SyncItemIndexRange(int start, int end)
        {
            for (var i = start; i < end; i++) buffer[i]!.Index = i;
        }
    }

    readonly BulletList advanced = new();
    readonly List<Bullet> list = new(Bullets);
    readonly HashSet<Bullet> set = new(Bullets);
    readonly List<Bullet> landed = new(Bullets);

    /// <summary>Adds the same number of bullets to each collection. They land at different times.</summary>
    [GlobalSetup]
    public void SetUp()
    {
        for (var i = 0; i < Bullets; i++)
        {
            Bullet bullet = new() { Ticks = i };
            advanced.Add(bullet);
            list.Add(new() { Ticks = i });
            set.Add(new() { Ticks = i });
        }
    }

    /// <summary>Removes each landed bullet by searching the whole list.</summary>
    [Benchmark(Baseline = true)]
    public void List()
    {
        landed.Clear();
        foreach (var bullet in list)
            if (++bullet.Ticks % 10 == 0) landed.Add(bullet);
        foreach (var bullet in landed) list.Remove(bullet);
        list.AddRange(landed);
    }

    /// <summary>Removes each landed bullet by its hash code.</summary>
    [Benchmark]
    public void HashSet()
    {
        landed.Clear();
        foreach (var bullet in set)
            if (++bullet.Ticks % 10 == 0) landed.Add(bullet);
        foreach (var bullet in landed) set.Remove(bullet);
        foreach (var bullet in landed) set.Add(bullet);
    }

    /// <summary>Removes each landed bullet by the index that it knows itself. The list does this at the end of the loop.</summary>
    [Benchmark]
    public void AdvancedList()
    {
        landed.Clear();
        foreach (var bullet in advanced)
        {
            if (++bullet!.Ticks % 10 != 0) continue;
            landed.Add(bullet);
            advanced.RemoveDelay(bullet);
        }
        advanced.FinishRemoveDelay();
        foreach (var bullet in landed) advanced.Add(bullet);
    }
}
