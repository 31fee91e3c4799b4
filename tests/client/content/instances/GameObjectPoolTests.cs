using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

public sealed class GameObjectPoolTests : InstancePoolFixture
{
    readonly GameObject template = Template("fx");

    [Fact]
    public void Instances_come_back_newest_first_and_placed_anew()
    {
        var pool = Pool();
        GameObject first = pool.Get(null)!, second = pool.Get(null)!;
        Assert.True(first.ActiveInHierarchy);
        second.Transform.SetPlace(Vector3.One, Rotation.Euler(0f, 90f, 0f));
        second.Transform.LocalScale = new(3f);
        Release(first);
        Release(second);
        Release(second);
        Release(template);
        Assert.Equal((2, 2, false), (pool.freeCount, pool.totalCount, second.ActiveSelf));

        GameObject parent = new("parent");
        Assert.Same(second, pool.Get(parent.Transform));
        Assert.Equal((parent.Transform, Matrix.Identity), (second.Transform.Parent, second.Transform.LocalToWorld));
        Assert.Same(first, pool.Get(null, new(1f, 2f, 3f), Quaternion.Identity, new(2f)));
        Assert.Equal((new Vector3(1f, 2f, 3f), new Vector3(2f)), (first.Transform.Position, first.Transform.LocalScale));

        // parked, it outlives the parent it had
        Release(second);
        EngineObject.DestroyNow(parent);
        Assert.Same(second, pool.Get(null));
    }

    sealed class Trail : Component
    {
        public Vector3 Begin { get; private set; }
        protected internal override void OnEnabled() => Begin = Transform.Position;
    }

    [Fact]
    public void An_effect_stands_in_its_place_before_it_begins()
    {
        template.Add<Trail>();
        foreach (var place in new Vector3[] { new(1f, 2f, 3f), new(4f, 5f, 6f) })
        {
            var effect = Pool().Get(null, place, Quaternion.Identity, Vector3.One)!;
            Assert.Equal(place, effect.Get<Trail>()!.Begin);
            Release(effect);
        }
    }

    [Fact]
    public void A_few_idle_instances_beyond_the_kept_ones_go_each_frame()
    {
        var pool = Pool(maxSize: 2);
        var instances = Enumerable.Range(0, 40).Select(_ => pool.Get(null)!).ToList();
        instances.ForEach(Release);
        GameLoop.Step(14.9f);
        Assert.Equal(40, pool.totalCount);
        GameLoop.Step(1f);
        Assert.Equal(10, pool.totalCount);
        GameLoop.Step();
        Assert.Equal((2, 2), (pool.freeCount, pool.totalCount));
        Assert.Equal([false, true], [instances[0].IsAlive(), instances[^1].IsAlive()]);
    }

    [Fact]
    public void An_empty_pool_is_given_up_after_a_while_and_lets_go_of_its_template()
    {
        var pool = Pool(maxSize: 0);
        EngineObject.DestroyNow(pool.Get(null));
        Assert.Equal((0, 1), (pool.totalCount, Holds(template)));
        GameLoop.Step(ResourcesMgr.poolDeinitTime - 0.1f);
        Assert.Same(pool, GameObjectPoolMgr.Instance.GetPool(template));
        GameLoop.Step(1f);
        Assert.Null(GameObjectPoolMgr.Instance.GetPool(template));
        Assert.Equal(0, Holds(template));
    }

    [Fact]
    public void Pools_hear_of_the_end_of_what_was_never_active()
    {
        GameObject hidden = new("hidden window");
        hidden.SetActive(false);
        GameObject plain = PoolMarker.Spawn(template, hidden.Transform), shared = EffectLRUMgr.Instance.Get(template, hidden.Transform)!, own = Pool().Get(hidden.Transform)!;
        GameObjectLRUMgr.Release(shared, 0f, moveOutOfCamera: false, reparent: false);
        Release(own);
        own.Transform.SetParent(hidden.Transform);
        EngineObject.DestroyNow(hidden);
        Assert.Equal((0, 0, 0, 0), (EffectLRUMgr.Instance.totalCount, EffectLRUMgr.Instance.freeCount, Pool().totalCount, Pool().freeCount));
        Assert.Equal(1, Holds(template));       // the pool's
        Assert.True(Pool().Get(null).IsAlive());
    }

    [Theory]
    [InlineData(0.0005f, true)]
    [InlineData(0.002f, false)]
    public void A_delay_too_short_to_see_is_none(float delay, bool atOnce)
    {
        var instance = Pool().Get(null)!;
        // it counts from the release on
        GameLoop.Step(1f);
        GameObjectPoolMgr.Release(instance, delay, moveOutOfCamera: false, reparent: true);
        GameLoop.Step(0.001f);
        Assert.Equal(atOnce, !instance.ActiveSelf);
        GameLoop.Step(0.01f);
        Assert.False(instance.ActiveSelf);
    }

    [Fact]
    public void Timed_instances_return_by_themselves_and_are_not_lost()
    {
        var pool = Pool(itemActiveTime: 1f);
        for (var i = 0; i < 50; i++)
        {
            var instance = pool.Get(null)!;
            GameLoop.Step(0.99f);
            Assert.True(instance.ActiveSelf);
            GameLoop.Step(0.02f);
            Assert.False(instance.ActiveSelf);
        }
        Assert.Equal((1, 1, 0), (pool.freeCount, pool.totalCount, GameObjMarkerMgr.Instance!.AutoManagedCount));
    }

    [Fact]
    public void A_life_time_too_short_to_count_is_none() =>
        Assert.Equal(0f, Pool(itemActiveTime: 0.005f).Get(null)!.Get<IPoolMarker>()!.lifeTime);

    [Fact]
    public void Moved_out_of_sight_an_instance_stays_active()
    {
        var instance = Pool().Get(null)!;
        GameObjectPoolMgr.Release(instance, 0f, moveOutOfCamera: true, reparent: true);
        Assert.True(instance.ActiveSelf);
        Assert.Equal(ConstantDefine.kObjHidePos, instance.Transform.Position);
    }

    [Fact]
    public void One_template_serves_pools_of_every_kind()
    {
        GameObject[] instances =
        [
            EffectLRUMgr.Instance.Get(template, null)!, PoolMarker.Spawn(template, null), Pool().Get(null)!, NormalLRUMgr.Instance.Get(template, null)!,
        ];
        Assert.Equal(["LRUPoolMarker", "PoolMarker", "GameObjectPoolMarker", "LRUPoolMarker"],
            instances.Select(instance => Assert.Single(instance.Components[1..].ToArray()).GetType().Name));
        foreach (var instance in instances) instance.Get<IPoolMarker>()!.Release();
        GameLoop.Step();
        Assert.Equal([true, false, true, true], instances.Select(instance => instance.IsAlive()));
        Assert.Equal(3, Holds(template));
    }

    GameObjectPool Pool(int maxSize = 8, float itemActiveTime = -1f) => GameObjectPoolMgr.Instance.CreatePool(template, itemActiveTime, maxSize, 0);

    static void Release(GameObject instance) => GameObjectPoolMgr.Release(instance, 0f, moveOutOfCamera: false, reparent: true);
}
