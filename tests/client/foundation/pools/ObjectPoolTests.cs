using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class ObjectPoolTests
{
    sealed class Item : IReset, IDisposable
    {
        static int made;
        public readonly int Number = ++made;
        public bool Used = true, Disposed;
        public void Reset() => Used = false;
        public void Dispose() => Disposed = true;
    }

    struct Cell : IReset
    {
        public int Value, Kept;
        public void Reset() => Value = 0;
    }

    sealed class OtherPool : ObjectPoolT<Item, OtherPool>;

    [Fact]
    public void A_filled_pool_gives_its_latest_items_first_and_then_new_ones()
    {
        ObjectPoolT<Item> pool = new(3);
        int first = pool.Get().Number, second = pool.Get().Number, third = pool.Get().Number;
        Assert.Equal((first - 1, first - 2), (second, third));

        var made = pool.Get();
        Assert.Equal((4, 0), (pool.totalCount, pool.freeCount));
        pool.Release(made);
        Assert.False(made.Used);
        Assert.Same(made, pool.Get());
    }

    [Fact]
    public void Filling_again_to_the_same_capacity_keeps_the_free_items()
    {
        ObjectPoolT<Item> pool = new(8);
        var top = pool.Get();
        pool.Release(top);
        pool.Init(8);
        Assert.Same(top, pool.Get());
        pool.Init(16);
        Assert.Equal((16, 16), (pool.Count, pool.totalCount));

        pool.Dispose();
        pool.Release(top);
        Assert.Equal(0, pool.Count);
        Assert.NotSame(top, pool.Get());
    }

    [Theory]
    [InlineData(2, 2)]
    [InlineData(5, 5)]
    [InlineData(-1, 5)]
    public void Purging_disposes_the_latest_releases(int limit, int left)
    {
        ObjectPoolT<Item> pool = new(5);
        var latest = pool.Get();
        pool.Release(latest);
        pool.Purge(limit);
        Assert.Equal((left, left < 5), (pool.Count, latest.Disposed));
    }

    [Fact]
    public void Each_pool_type_has_one_instance_until_it_is_destroyed()
    {
        var instance = OtherPool.Instance;
        Assert.Same(instance, OtherPool.Instance);
        OtherPool.Destroy();
        Assert.NotSame(instance, OtherPool.Instance);
    }

    [Fact]
    public void Arrays_come_back_with_every_element_reset_and_empty_slots_skipped()
    {
        ObjectArrayPoolT<Cell> cells = new(64, 4);
        var array = cells.Get();
        array[63] = new Cell { Value = 7, Kept = 3 };
        cells.Release(array);
        Assert.Equal(new Cell { Kept = 3 }, cells.Get()[63]);

        ObjectArrayPoolT<Item> items = new(2, 0);
        var sparse = items.Get();
        sparse[1] = new();
        items.Release(sparse);
        Assert.False(sparse[1].Used);
        Assert.Equal(0, new ArrayWrapper<Item>().Count);
    }
}
