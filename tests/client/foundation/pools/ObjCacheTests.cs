using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class ObjCacheTests
{
    class Shot;
    sealed class Shell : Shot;

    readonly ObjCache cache = new();

    [Fact]
    public void Each_type_has_its_own_pool_which_returns_the_newest_object_first()
    {
        Shell first = new(), second = new();
        cache.Push(first);
        cache.Push(second);
        cache.Push<Shell>(null);    // Null is ignored.
        Assert.Same(second, cache.Get<Shell>());
        Assert.Same(first, cache.Get<Shell>());

        // The type argument selects the pool, even if the object has a derived type.
        cache.Push<Shot>(first);
        Assert.NotSame(first, cache.Get<Shell>());
        Assert.Same(first, cache.Get<Shot>());
    }

    [Fact]
    public void A_custom_pool_can_be_registered_only_before_the_first_use_of_its_type()
    {
        cache.RegisterCustomObjPool(new ObjPool<List<int>>(() => new(32), list => list.Clear()));
        var list = cache.Get<List<int>>();
        Assert.Equal(32, list.Capacity);
        // The pool clears the list when it is returned.
        list.Add(1);
        cache.Push(list);
        Assert.Empty(cache.Get<List<int>>());
        // The type already has a pool.
        Assert.Throws<ArgumentException>(() => cache.RegisterCustomObjPool(new ObjPool<List<int>>(() => [])));
    }
}
