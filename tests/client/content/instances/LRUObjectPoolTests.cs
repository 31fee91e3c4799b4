using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

public sealed class LRUObjectPoolTests : InstancePoolFixture
{
    readonly EffectLRUMgr pool = EffectLRUMgr.Instance;

    [Fact]
    public void Free_instances_of_a_template_lie_together_and_the_newest_is_taken()
    {
        GameObject a = Template("a"), b = Template("b");
        GameObject a1 = Get(a), b1 = Get(b), a2 = Get(a);
        b1.Transform.Position = Vector3.One;
        Release(a1, b1, a2);
        Assert.Equal([a1, a2, b1], Free());
        EngineObject.DestroyNow(a2);
        Assert.Equal((2, 2, 1), (pool.freeCount, pool.totalCount, Holds(a)));
        Assert.Same(b1, Get(b));
        Assert.Equal(Vector3.Zero, b1.Transform.Position);
        Assert.Same(a1, Get(a));
        Assert.Empty(pool.Items);
    }

    [Theory]
    [InlineData(false, 64)]
    [InlineData(true, 63)]
    public void The_surplus_of_idle_instances_goes_a_few_at_a_time(bool unloadAll, int left)
    {
        // the four shared pools divide the frame's budget
        _ = (UILRUMgr.Instance, NormalLRUMgr.Instance, ForegroundLRUMgr.Instance);
        var template = Template("a");
        Release([.. Enumerable.Range(0, 70).Select(_ => Get(template))]);
        ResourcesMgr.unloadAllCache = unloadAll;
        GameLoop.Step(14.9f);
        Assert.Equal(70, pool.totalCount);
        GameLoop.Step(1f);
        Assert.Equal((left, left, left), (pool.freeCount, pool.totalCount, Holds(template)));
    }

    [Fact]
    public void A_thousand_timed_effects_leave_nothing_behind()
    {
        SetBudget(refuses: false, least: 0.1f, most: 0.1f);
        GameObject[] templates = [Template("a"), Template("b"), Template("c")];
        var most = 0;
        for (var i = 0; i < 1000; i++)
        {
            Assert.NotNull(pool.Get(templates[i * 7 % 3], null, 1, 0.5f));
            if (i % 3 == 0) GameLoop.Step();
            most = Math.Max(most, pool.totalCount - pool.freeCount);
        }
        Assert.InRange(most, 25, 30);
        GameLoop.Step(1f);
        Assert.Equal((pool.totalCount, 0, 0), (pool.freeCount, GameObjMarkerMgr.Instance!.AutoManagedCount, EffectCtrlMgr.Instance.categories[1].effects.Count));
        Assert.InRange(pool.totalCount, 25, 90);
    }

    [Fact]
    public void Effects_that_come_and_go_make_no_garbage()
    {
        SetBudget(refuses: false, least: 0.1f, most: 0.1f);
        var template = Template("a");
        template.Add<ParticleSystem>();
        PerformanceTracker.Create();
        PerformanceTracker.Instance!.Init(null);
        PerformanceTracker.Instance.StartTracker("MAIN", 0f, 1f, true);
        Play(300);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Play(300);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Play(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                for (var spawn = 0; spawn < 3; spawn++) pool.Get(template, null, 1, 0.4f);
                PerformanceTracker.Instance!.AddTag("Spawn", true);
                GameLoop.Step(0.03f);
            }
        }
    }

    GameObject Get(GameObject template) => pool.Get(template, null)!;

    static void Release(params GameObject[] instances)
    {
        foreach (var instance in instances) GameObjectLRUMgr.Release(instance, 0f, moveOutOfCamera: false, reparent: true);
    }

    List<GameObject> Free()
    {
        List<GameObject> free = [];
        for (var node = pool.freeItems.Head; node is not null; node = node.next) free.Add(node.value.Object);
        return free;
    }
}
