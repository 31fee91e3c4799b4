using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class ObjectPoolTests
{
    sealed class Item : IReset, IDisposable
    {
        static int createdCount;
        public readonly int Number = ++createdCount;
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
    public void A_pool_returns_its_newest_items_first_and_then_creates_more()
    {
        // The pool begins with three items, which are numbered in the order in which they were created. It returns the newest item first,
        // so the numbers descend.
        ObjectPoolT<Item> pool = new(3);
        int first = pool.Get().Number, second = pool.Get().Number, third = pool.Get().Number;
        Assert.Equal((first - 1, first - 2), (second, third));

        // The pool is empty now, so it creates a fourth item.
        var newItem = pool.Get();
        Assert.Equal((4, 0), (pool.totalCount, pool.freeCount));
        pool.Release(newItem);
        Assert.False(newItem.Used);
        Assert.Same(newItem, pool.Get());
    }

    [Fact]
    public void Initialising_a_pool_again_with_the_same_capacity_keeps_its_items()
    {
        ObjectPoolT<Item> pool = new(8);
        var released = pool.Get();
        pool.Release(released);
        pool.Init(8);
        Assert.Same(released, pool.Get());

        // Another capacity replaces all items.
        pool.Init(16);
        Assert.Equal((16, 16), (pool.Count, pool.totalCount));

        // After its end, the pool keeps no items.
        pool.Dispose();
        pool.Release(released);
        Assert.Equal(0, pool.Count);
        Assert.NotSame(released, pool.Get());
    }

    [Theory]
    [InlineData(2, 2)]
    [InlineData(5, 5)]
    [InlineData(-1, 5)]     // A negative capacity has no effect.
    public void Purging_disposes_the_items_that_were_released_last(int maxCapacity, int expectedCount)
    {
        ObjectPoolT<Item> pool = new(5);
        var latest = pool.Get();
        pool.Release(latest);
        pool.Purge(maxCapacity);
        Assert.Equal((expectedCount, expectedCount < 5), (pool.Count, latest.Disposed));
    }

    [Fact]
    public void Each_pool_class_has_one_instance_until_it_is_destroyed()
    {
        var instance = OtherPool.Instance;
        Assert.Same(instance, OtherPool.Instance);
        OtherPool.Destroy();
        Assert.NotSame(instance, OtherPool.Instance);
    }

    [Fact]
    public void Releasing_an_array_resets_all_of_its_items_and_skips_empty_slots()
    {
        // Resetting a cell clears its Value, but not the field Kept.
        ObjectArrayPoolT<Cell> cells = new(arraySize: 64, capacity: 4);
        var array = cells.Get();
        array[63] = new Cell { Value = 7, Kept = 3 };
        cells.Release(array);
        Assert.Equal(new Cell { Kept = 3 }, cells.Get()[63]);

        // Only the second slot of this array has an item. A new item is marked as used until it is reset. The capacity is the number of
        // arrays with which the pool begins. With 0, it creates the array on request.
        ObjectArrayPoolT<Item> items = new(arraySize: 2, capacity: 0);
        var arrayWithEmptySlot = items.Get();
        arrayWithEmptySlot[1] = new();
        items.Release(arrayWithEmptySlot);
        Assert.False(arrayWithEmptySlot[1].Used);
    }

    [Fact]
    public void An_array_without_a_size_is_empty() => Assert.Equal(0, new ArrayWrapper<Item>().Count);
}
