using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class ObjCacheTests
{
    class Shot;
    sealed class Shell : Shot;

    readonly ObjCache cache = new();

    [Fact]
    public void Objects_come_back_latest_first_from_the_pool_of_the_named_type()
    {
        Shell one = new(), two = new();
        cache.Push(one);
        cache.Push(two);
        cache.Push<Shell>(null);
        Assert.Same(two, cache.Get<Shell>());
        Assert.Same(one, cache.Get<Shell>());

        cache.Push<Shot>(one);
        Assert.NotSame(one, cache.Get<Shell>());
        Assert.Same(one, cache.Get<Shot>());
    }

    [Fact]
    public void A_type_takes_a_pool_of_its_own_only_before_its_first_use()
    {
        cache.RegisterCustomObjPool(new ObjPool<List<int>>(() => new(32), list => list.Clear()));
        var list = cache.Get<List<int>>();
        Assert.Equal(32, list.Capacity);
        list.Add(1);
        cache.Push(list);
        Assert.Empty(cache.Get<List<int>>());
        Assert.Throws<ArgumentException>(() => cache.RegisterCustomObjPool(new ObjPool<List<int>>(() => [])));
    }
}
