using Trelm.Content;
using Trelm.Foundation;

namespace Trelm.Tests;

public sealed class EffectBudgetTests : InstancePoolFixture
{
    readonly GameObject a = Template("a"), b = Template("b");

    static ListT<EffectCtrlMgr.IEffectProxy> Live => EffectCtrlMgr.Instance.categories[1].effects;

    [Theory]
    [InlineData(0f, 50)]
    [InlineData(0.5f, 175)]
    [InlineData(1f, 300)]
    public void Limits_follow_the_quality_level_and_the_frame_rate(float status, int most)
    {
        SetBudget(refuses: true, least: 0.5f, most: 1f);
        Assert.Equal(most, EffectCtrlMgr.Instance.categories[1].GetMaxCount(status));
        QualityCtrlMgr.Instance.SetFeatureLevel(FeatureType.Particles, FeatureLevel.High);
        Assert.Equal(500, EffectCtrlMgr.Instance.categories[1].limitationMax);
    }

    [Fact]
    public void A_full_category_refuses()
    {
        SetBudget(refuses: true, least: 0.02f, most: 0.02f);
        var first = Spawn(a);
        for (var i = 1; i < 6; i++) Assert.NotNull(Spawn(a));
        Assert.Null(Spawn(a));
        EngineObject.DestroyNow(first);
        Assert.NotNull(Spawn(a));
        Assert.Equal(6, Live.Count);
        EffectCtrlMgr.Instance.qualityStatus = 0f;
        Assert.Null(Spawn(a));
        Assert.Equal(2, Live.Count);
        Assert.NotNull(EffectLRUMgr.Instance.Get(a, null));     // without a life time it does not count
    }

    [Fact]
    public void Effects_from_a_pool_of_their_own_count_while_they_live()
    {
        SetBudget(refuses: true, least: 0.01f, most: 0.01f);
        var pool = GameObjectPoolMgr.Instance.CreatePool(a, 1f, 8, 1);
        for (var i = 0; i < 3; i++) Assert.NotNull(pool.Get(null));
        Assert.Null(pool.Get(null));
        GameLoop.Step(1.1f);
        Assert.Equal(0, Live.Count);
        Assert.NotNull(pool.Get(null));
    }

    [Theory]
    [InlineData(30, 1f / 30f, 1f)]
    [InlineData(30, 1f / 25.5f, 0.5f)]
    [InlineData(60, 1f / 30f, 0f)]
    [InlineData(-1, 1f / 25.5f, 0.5f)]      // 30 where nothing is aimed at
    public void A_device_that_is_too_slow_shows_fewer_effects(int target, float frame, float status)
    {
        App.TargetFrameRate = target;
        PerformanceTracker.Create();
        PerformanceTracker.Instance!.Init(null);
        PerformanceTracker.Instance.StartTracker("MAIN", 0f, 1f, true);
        for (var time = 0f; time < 3.2f; time += frame) GameLoop.Step(frame);
        Assert.Equal(status, EffectCtrlMgr.Instance.qualityStatus, 0.01f);
    }

    [Fact]
    public void A_full_category_starts_its_oldest_again_or_lets_it_go()
    {
        SetBudget(refuses: false, least: 0.01f, most: 0.01f);
        GameObject first = Spawn(a)!, second = Spawn(b)!, third = Spawn(b)!;
        GameLoop.Step(0.6f);
        first.Transform.Position = Vector3.One;
        Assert.Same(first, Spawn(a));
        Assert.Equal((3, Vector3.Zero), (Live.Count, first.Transform.Position));
        Assert.Same(first.Get<IPoolMarker>(), Live.Tail!.value);

        // the oldest is of another template now
        var fourth = Spawn(a)!;
        Assert.Equal((false, 3), (second.ActiveSelf, Live.Count));
        Assert.NotSame(first, fourth);

        GameLoop.Step(0.6f);
        Assert.Equal((true, false), (first.ActiveSelf, third.ActiveSelf));
        GameLoop.Step(0.6f);
        Assert.Equal((false, 0, 0), (first.ActiveSelf, Live.Count, GameObjMarkerMgr.Instance!.AutoManagedCount));
    }

    [Fact]
    public void Effects_that_were_counted_before_a_new_start_do_no_harm()
    {
        SetBudget(refuses: false, least: 1f, most: 1f);
        var old = Spawn(a)!;
        SetBudget(refuses: false, least: 1f, most: 1f);
        Spawn(b);
        old.Get<IPoolMarker>()!.Release();
        Assert.Equal(1, Live.Count);
        Assert.Same(b, Live.Head!.value.GetPrefab());
    }

    static GameObject? Spawn(GameObject template) => EffectLRUMgr.Instance.Get(template, null, 1, 1f);
}
