using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

public sealed class GameObjectPoolTests : InstancePoolFixture
{
    readonly GameObject template = Template("fx");

    [Fact]
    public void The_newest_unused_instance_is_taken_first_and_its_position_is_reset()
    {
        var pool = Pool();
        GameObject first = pool.Get(parent: null)!, second = pool.Get(parent: null)!;
        Assert.True(first.ActiveInHierarchy);
        second.Transform.SetPlace(Vector3.One, Rotation.Euler(0f, 90f, 0f));
        second.Transform.LocalScale = new(3f);
        Release(first);
        Release(second);
        // A second release is ignored, and so is an object that does not come from a pool.
        Release(second);
        Release(template);
        Assert.Equal((2, 2, false), (pool.freeCount, pool.totalCount, second.ActiveSelf));

        // The second instance was released last, so it is taken first. Its old position, rotation and scale are reset.
        GameObject parent = new("parent");
        Assert.Same(second, pool.Get(parent.Transform));
        Assert.Equal((parent.Transform, Matrix.Identity), (second.Transform.Parent, second.Transform.LocalToWorld));
        Assert.Same(first, pool.Get(parent: null, new(1f, 2f, 3f), Quaternion.Identity, new(2f)));
        Assert.Equal((new Vector3(1f, 2f, 3f), new Vector3(2f)), (first.Transform.Position, first.Transform.LocalScale));

        // An unused instance leaves its parent, so it still exists when the parent is destroyed.
        Release(second);
        EngineObject.DestroyNow(parent);
        Assert.Same(second, pool.Get(parent: null));
    }

    /// <summary>Stores its position when it is enabled, as effects do.</summary>
    sealed class Trail : Component
    {
        public Vector3 Begin { get; private set; }
        protected internal override void OnEnabled() => Begin = Transform.Position;
    }

    [Fact]
    public void An_effect_is_at_its_position_before_it_is_enabled()
    {
        // The component stores its position when it is enabled. The second effect uses the instance of the first one again.
        template.Add<Trail>();
        foreach (var place in new Vector3[] { new(1f, 2f, 3f), new(4f, 5f, 6f) })
        {
            var effect = Pool().Get(parent: null, place, Quaternion.Identity, Vector3.One)!;
            Assert.Equal(place, effect.Get<Trail>()!.Begin);
            Release(effect);
        }
    }

    [Fact]
    public void Unused_instances_beyond_the_kept_ones_are_destroyed_over_several_frames()
    {
        const int KeptCount = 2;
        var pool = Pool(maxSize: KeptCount);
        var instances = Enumerable.Range(0, 40).Select(_ => pool.Get(parent: null)!).ToList();
        instances.ForEach(Release);

        // Unused instances are destroyed after 15 seconds, but at most 30 of them in each frame.
        GameLoop.Step(14.9f);
        Assert.Equal(40, pool.totalCount);
        GameLoop.Step(1f);
        Assert.Equal(40 - 30, pool.totalCount);
        GameLoop.Step();
        Assert.Equal((KeptCount, KeptCount), (pool.freeCount, pool.totalCount));

        // The instances that were released last are kept.
        Assert.Equal([false, true], [instances[0].IsAlive(), instances[^1].IsAlive()]);
    }

    [Fact]
    public void An_empty_pool_is_removed_after_a_while_and_releases_its_template()
    {
        var pool = Pool(maxSize: 0);
        EngineObject.DestroyNow(pool.Get(parent: null));
        // The pool has no instances, but still a reference to the template.
        Assert.Equal((0, 1), (pool.totalCount, GetReferenceCount(template)));
        GameLoop.Step(ResourcesMgr.poolDeinitTime - 0.1f);
        Assert.Same(pool, GameObjectPoolMgr.Instance.GetPool(template));
        GameLoop.Step(1f);
        Assert.Null(GameObjectPoolMgr.Instance.GetPool(template));
        Assert.Equal(0, GetReferenceCount(template));
    }

    [Fact]
    public void Pools_stop_counting_destroyed_instances_even_if_they_were_never_active()
    {
        GameObject hidden = new("hidden window");
        hidden.SetActive(false);
        // Create an instance without a pool, one from a pool for all templates, and one from the pool of this template.
        PoolMarker.Spawn(template, hidden.Transform);
        var fromSharedPool = EffectLRUMgr.Instance.Get(template, hidden.Transform)!;
        var fromOwnPool = Pool().Get(hidden.Transform)!;
        // Both instances from pools are unused, but stay below the hidden window and are destroyed together with it.
        GameObjectLRUMgr.Release(fromSharedPool, delay: 0f, moveOutOfCamera: false, reparent: false);
        Release(fromOwnPool);
        fromOwnPool.Transform.SetParent(hidden.Transform);
        EngineObject.DestroyNow(hidden);
        Assert.Equal((0, 0), (EffectLRUMgr.Instance.totalCount, EffectLRUMgr.Instance.freeCount));
        Assert.Equal((0, 0), (Pool().totalCount, Pool().freeCount));
        Assert.Equal(1, GetReferenceCount(template));       // Only the pool has a reference.
        Assert.True(Pool().Get(parent: null).IsAlive());
    }

    /// <summary>The first frame after the release takes 0.001 seconds, so the shorter delay is over then.</summary>
    [Theory]
    [InlineData(0.0005f, true)]
    [InlineData(0.002f, false)]
    public void An_instance_stays_active_until_the_delay_of_its_release_is_over(float delay, bool isOverAfterFirstFrame)
    {
        var instance = Pool().Get(parent: null)!;
        // The delay starts with the release, so the second before it does not count.
        GameLoop.Step(1f);
        GameObjectPoolMgr.Release(instance, delay, moveOutOfCamera: false, reparent: true);
        GameLoop.Step(0.001f);
        Assert.Equal(isOverAfterFirstFrame, !instance.ActiveSelf);
        GameLoop.Step(0.01f);
        Assert.False(instance.ActiveSelf);
    }

    [Fact]
    public void Instances_return_to_their_pool_when_their_life_time_ends()
    {
        var pool = Pool(itemActiveTime: 1f);
        for (var i = 0; i < 50; i++)
        {
            var instance = pool.Get(parent: null)!;
            GameLoop.Step(0.99f);
            Assert.True(instance.ActiveSelf);
            GameLoop.Step(0.02f);
            Assert.False(instance.ActiveSelf);
        }
        // The pool has used the same instance in all rounds, and no instance still waits for the end of its life time.
        Assert.Equal((1, 1, 0), (pool.freeCount, pool.totalCount, GameObjMarkerMgr.Instance!.AutoManagedCount));
    }

    /// <summary>Life times below 0.01 seconds are stored as 0, which stands for an unlimited one.</summary>
    [Fact]
    public void A_very_short_life_time_counts_as_unlimited() =>
        Assert.Equal(0f, Pool(itemActiveTime: 0.005f).Get(null)!.Get<IPoolMarker>()!.lifeTime);

    [Fact]
    public void An_instance_that_is_moved_out_of_view_stays_active()
    {
        var instance = Pool().Get(parent: null)!;
        GameObjectPoolMgr.Release(instance, delay: 0f, moveOutOfCamera: true, reparent: true);
        Assert.True(instance.ActiveSelf);
        Assert.Equal(ConstantDefine.kObjHidePos, instance.Transform.Position);
    }

    [Fact]
    public void All_kinds_of_pools_can_use_the_same_template()
    {
        GameObject[] instances =
        [
            EffectLRUMgr.Instance.Get(template, parent: null)!,
            PoolMarker.Spawn(template, parent: null),
            Pool().Get(parent: null)!,
            NormalLRUMgr.Instance.Get(template, parent: null)!,
        ];
        // Apart from its Transform, each instance has only one component, which depends on its pool. PoolMarker stands for no pool.
        Assert.Equal(["LRUPoolMarker", "PoolMarker", "GameObjectPoolMarker", "LRUPoolMarker"],
            instances.Select(instance => Assert.Single(instance.Components[1..].ToArray()).GetType().Name));
        foreach (var instance in instances) instance.Get<IPoolMarker>()!.Release();
        GameLoop.Step();
        // Only the instance without a pool is destroyed, and releases its reference to the template. One reference is left for each pool.
        Assert.Equal([true, false, true, true], instances.Select(instance => instance.IsAlive()));
        Assert.Equal(3, GetReferenceCount(template));
    }

    /// <summary>Returns the pool of the template, and creates it on the first call.</summary>
    GameObjectPool Pool(int maxSize = 8, float itemActiveTime = -1f) =>
        GameObjectPoolMgr.Instance.CreatePool(template, itemActiveTime, maxSize, categoryId: 0);

    static void Release(GameObject instance) => GameObjectPoolMgr.Release(instance, delay: 0f, moveOutOfCamera: false, reparent: true);
}
