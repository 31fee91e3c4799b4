using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

public sealed class LRUObjectPoolTests : InstancePoolFixture
{
    readonly EffectLRUMgr pool = EffectLRUMgr.Instance;

    [Fact]
    public void Unused_instances_are_grouped_by_their_template_and_taken_again()
    {
        GameObject a = Template("a"), b = Template("b");
        GameObject a1 = Get(a), b1 = Get(b), a2 = Get(a);
        b1.Transform.Position = Vector3.One;
        Release(a1, b1, a2);
        // Unused instances of the same template are next to each other.
        Assert.Equal([a1, a2, b1], GetUnusedInstances());

        // A destroyed instance leaves the pool, and releases its reference to the template.
        EngineObject.DestroyNow(a2);
        Assert.Equal((2, 2, 1), (pool.freeCount, pool.totalCount, GetReferenceCount(a)));

        // The pool returns the instances that are left, and resets their positions.
        Assert.Same(b1, Get(b));
        Assert.Equal(Vector3.Zero, b1.Transform.Position);
        Assert.Same(a1, Get(a));
        Assert.Empty(pool.Items);       // Only templates with unused instances are listed here.
    }

    [Theory]
    [InlineData(false, 64)]     // The pool keeps 64 unused instances.
    [InlineData(true, 63)]      // The pool keeps none, but destroys only 7 of the 70 instances in one frame.
    public void Unused_instances_beyond_the_kept_ones_are_destroyed_over_several_frames(bool unloadAll, int expectedCount)
    {
        // Create the other three shared pools, too. In each frame, 30 instances may be destroyed, so each of the four pools may destroy 7.
        _ = (UILRUMgr.Instance, NormalLRUMgr.Instance, ForegroundLRUMgr.Instance);
        var template = Template("a");
        Release([.. Enumerable.Range(0, 70).Select(_ => Get(template))]);
        ResourcesMgr.unloadAllCache = unloadAll;
        // Unused instances are destroyed after 15 seconds.
        GameLoop.Step(14.9f);
        Assert.Equal(70, pool.totalCount);
        GameLoop.Step(1f);
        Assert.Equal((expectedCount, expectedCount, expectedCount), (pool.freeCount, pool.totalCount, GetReferenceCount(template)));
    }

    [Fact]
    public void After_a_thousand_effects_all_instances_are_unused_again()
    {
        // On a fast device, a category with the weight 1 may have 300 effects. This one may have 0.1 * 300 = 30.
        SetEffectLimits(rejectsNewEffects: false, minWeight: 0.1f, maxWeight: 0.1f);
        GameObject[] templates = [Template("a"), Template("b"), Template("c")];
        var maxUsedCount = 0;
        for (var i = 0; i < 1000; i++)
        {
            Assert.NotNull(pool.Get(templates[i % 3], parent: null, categoryId: 1, lifeTime: 0.5f));
            if (i % 3 == 0) GameLoop.Step();
            maxUsedCount = Math.Max(maxUsedCount, pool.totalCount - pool.freeCount);
        }
        // Three effects begin in each frame and live for 15 frames. Without a limit, there would be 45 at the same time, so the limit of 30
        // is reached or almost reached.
        Assert.InRange(maxUsedCount, 25, 30);

        // All effects have ended after half a second.
        GameLoop.Step(1f);
        Assert.Equal(pool.totalCount, pool.freeCount);
        Assert.Equal(0, GameObjMarkerMgr.Instance!.AutoManagedCount);
        Assert.Equal(0, EffectCtrlMgr.Instance.categories[1].effects.Count);

        // Instances are used again, so each of the three templates has at most 30. At least 25 instances were in use at the same time, and
        // all of them still exist.
        Assert.InRange(pool.totalCount, 25, 3 * 30);
    }

    [Fact]
    public void Spawning_and_releasing_effects_allocates_no_memory()
    {
        // On a fast device, a category with the weight 1 may have 300 effects. This one may have 0.1 * 300 = 30.
        SetEffectLimits(rejectsNewEffects: false, minWeight: 0.1f, maxWeight: 0.1f);
        var template = Template("a");
        template.Add<ParticleSystem>();
        PerformanceTracker.Create();
        PerformanceTracker.Instance!.Init(null);
        PerformanceTracker.Instance.StartTracker("MAIN", sampleInterval: 0f, autoReportThreshold: 1f, mainTracker: true);
        // The first frames fill the pools and enlarge the lists, so measure only the following ones.
        Play(300);
        var allocatedBefore = GC.GetAllocatedBytesForCurrentThread();
        Play(300);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - allocatedBefore);

        // Spawns three effects in each frame. After ten frames (0.3 seconds), the limit of 30 effects is reached. None of them has ended
        // yet, so each further effect replaces the oldest one.
        void Play(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                for (var spawn = 0; spawn < 3; spawn++) pool.Get(template, parent: null, categoryId: 1, lifeTime: 0.4f);
                // The game reports each spawned effect to the performance tracker, which must not allocate memory either.
                PerformanceTracker.Instance!.AddTag("Spawn", autoRemoveOnNextFrame: true);
                GameLoop.Step(0.03f);
            }
        }
    }

    /// <summary>Spawns an instance without a life time.</summary>
    GameObject Get(GameObject template) => pool.Get(template, parent: null)!;

    static void Release(params GameObject[] instances)
    {
        foreach (var instance in instances) GameObjectLRUMgr.Release(instance, delay: 0f, moveOutOfCamera: false, reparent: true);
    }

    /// <summary>Returns the unused instances in the order of the pool's list.</summary>
    List<GameObject> GetUnusedInstances()
    {
        List<GameObject> free = [];
        for (var node = pool.freeItems.Head; node is not null; node = node.next) free.Add(node.value.Object);
        return free;
    }
}
