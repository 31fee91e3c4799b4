using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

public sealed class EffectBudgetTests : InstancePoolFixture
{
    readonly GameObject a = Template("a"), b = Template("b");

    /// <summary>The effects that count towards the limit of category 1, the oldest first.</summary>
    static ListT<EffectCtrlMgr.IEffectProxy> CountedEffects => EffectCtrlMgr.Instance.categories[1].effects;

    [Theory]
    [InlineData(0f, 50)]
    [InlineData(0.5f, 175)]
    [InlineData(1f, 300)]
    public void The_limits_depend_on_the_quality_level_and_the_frame_rate(float status, int maxCount)
    {
        // The status tells whether the frame rate is high enough, from 0 (too low) to 1 (high enough). At the quality level Low, the limits
        // are 0.5 * 100 effects for the status 0, and 1 * 300 for the status 1. A status of 0.5 gives the mean of both.
        SetEffectLimits(rejectsNewEffects: true, minWeight: 0.5f, maxWeight: 1f);
        Assert.Equal(maxCount, EffectCtrlMgr.Instance.categories[1].GetMaxCount(status));

        // The level High allows 500 effects for the status 1 instead of 300. This limit is also multiplied by the weight 1.
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Particles, FeatureLevel.High);
        Assert.Equal(500, EffectCtrlMgr.Instance.categories[1].limitationMax);
    }

    [Fact]
    public void A_full_category_rejects_new_effects()
    {
        // A category with the weight 1 may have 100 effects on a slow device, and 300 on a fast one. With the weight 0.02, these limits are
        // 2 and 6. At first, the device counts as fast.
        SetEffectLimits(rejectsNewEffects: true, minWeight: 0.02f, maxWeight: 0.02f);
        var first = Spawn(a);
        for (var i = 1; i < 6; i++) Assert.NotNull(Spawn(a));
        Assert.Null(Spawn(a));

        // When an effect is destroyed, there is room for another one.
        EngineObject.DestroyNow(first);
        Assert.NotNull(Spawn(a));
        Assert.Equal(6, CountedEffects.Count);

        // The status 0 stands for a slow device. The next request ends the four effects that are now too many.
        EffectCtrlMgr.Instance.qualityStatus = 0f;
        Assert.Null(Spawn(a));
        Assert.Equal(2, CountedEffects.Count);

        // Spawn() gives its effects a life time, but this call does not. An effect without a life time does not count.
        Assert.NotNull(EffectLRUMgr.Instance.Get(a, parent: null));
    }

    [Fact]
    public void Effects_from_a_pool_for_one_template_count_until_they_end()
    {
        // On a fast device, a category with the weight 1 may have 300 effects. This one may have 0.01 * 300 = 3.
        SetEffectLimits(rejectsNewEffects: true, minWeight: 0.01f, maxWeight: 0.01f);
        var pool = GameObjectPoolMgr.Instance.CreatePool(a, itemActiveTime: 1f, maxSize: 8, categoryId: 1);
        for (var i = 0; i < 3; i++) Assert.NotNull(pool.Get(parent: null));
        Assert.Null(pool.Get(parent: null));
        // After one second, all three have ended.
        GameLoop.Step(1.1f);
        Assert.Equal(0, CountedEffects.Count);
        Assert.NotNull(pool.Get(parent: null));
    }

    /// <summary>
    /// The status goes from 0 (the device is too slow) to 1 (it is fast enough). It is 0 up to 0.8 times the target frame rate, and 1 from
    /// 0.9 times on. For a target of 30, these are 24 and 27 frames per second, and 25.5 is halfway between them.
    /// </summary>
    [Theory]
    [InlineData(30, 1f / 30f, 1f)]
    [InlineData(30, 1f / 25.5f, 0.5f)]
    [InlineData(60, 1f / 30f, 0f)]
    [InlineData(-1, 1f / 25.5f, 0.5f)]      // Without a target frame rate, 30 is used.
    public void Effects_are_limited_more_strictly_if_the_frame_rate_is_too_low(int targetFrameRate, float frameTime, float status)
    {
        // The performance tracker measures the frame rate.
        App.TargetFrameRate = targetFrameRate;
        PerformanceTracker.Create();
        PerformanceTracker.Instance!.Init(null);
        PerformanceTracker.Instance.StartTracker("MAIN", sampleInterval: 0f, autoReportThreshold: 1f, mainTracker: true);
        // The status is updated every three seconds.
        for (var time = 0f; time < 3.2f; time += frameTime) GameLoop.Step(frameTime);
        Assert.Equal(status, EffectCtrlMgr.Instance.qualityStatus, 0.01f);
    }

    [Fact]
    public void A_full_category_restarts_its_oldest_effect_or_ends_it()
    {
        // On a fast device, a category with the weight 1 may have 300 effects. This one may have 0.01 * 300 = 3.
        SetEffectLimits(rejectsNewEffects: false, minWeight: 0.01f, maxWeight: 0.01f);
        // Each effect lives for one second.
        GameObject first = Spawn(a)!, second = Spawn(b)!, third = Spawn(b)!;
        GameLoop.Step(0.6f);
        first.Transform.Position = Vector3.One;
        // The oldest effect has the same template as the new one, so it is restarted at the origin, and is now the newest.
        Assert.Same(first, Spawn(a));
        Assert.Equal((3, Vector3.Zero), (CountedEffects.Count, first.Transform.Position));
        Assert.Same(first.Get<IPoolMarker>(), CountedEffects.Tail!.value);

        // The second effect is the oldest one now. It was made from the template b, and the new effect needs the template a. So the second
        // effect is ended instead of restarted.
        var fourth = Spawn(a)!;
        Assert.Equal((false, 3), (second.ActiveSelf, CountedEffects.Count));
        Assert.NotSame(first, fourth);

        // After 1.2 seconds, the third effect has ended. The first one was restarted after 0.6 seconds, so it continues.
        GameLoop.Step(0.6f);
        Assert.Equal((true, false), (first.ActiveSelf, third.ActiveSelf));

        // After 1.8 seconds, all effects have ended.
        GameLoop.Step(0.6f);
        Assert.Equal((false, 0, 0), (first.ActiveSelf, CountedEffects.Count, GameObjMarkerMgr.Instance!.AutoManagedCount));
    }

    [Fact]
    public void Effects_of_the_old_categories_are_not_counted_in_the_new_ones()
    {
        SetEffectLimits(rejectsNewEffects: false, minWeight: 1f, maxWeight: 1f);
        var old = Spawn(a)!;
        // This replaces the category, although it has the same ID. Only the effect that is spawned afterwards counts, so the end of the old
        // effect does not change the number.
        SetEffectLimits(rejectsNewEffects: false, minWeight: 1f, maxWeight: 1f);
        Spawn(b);
        old.Get<IPoolMarker>()!.Release();
        Assert.Equal(1, CountedEffects.Count);
        Assert.Same(b, CountedEffects.Head!.value.GetPrefab());
    }

    /// <summary>Spawns an effect of category 1 that lives for one second. Returns null if it is rejected.</summary>
    static GameObject? Spawn(GameObject template) => EffectLRUMgr.Instance.Get(template, parent: null, categoryId: 1, lifeTime: 1f);
}
