using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Tests;

public sealed class HeadBarTests : SignFixture
{
    [Theory]
    [InlineData(0f, 1f)]
    [InlineData(10f, 1f)]
    [InlineData(12.5f, 1.5f)]
    [InlineData(20f, 3f)]
    [InlineData(500f, 3f)]
    public void Objects_are_scaled_by_the_cameras_height(float height, float scale)
    {
        Manager.m_MinimapIconZoomScaleInfos.Add(new() { PrefabKey = "sign", LowHeight = 10, HighHeight = 20, LowScale = 1f, HighScale = 3f });
        Manager.Init();
        var (early, late) = (new GameObject("early").Transform, new GameObject("late").Transform);
        Manager.AddZoomScaleData("sign", early);
        View.Transform.Position = new(0f, height, 0f);
        GameLoop.Step();
        Assert.Null(Manager.AddZoomScaleData("unknown", late));
        var added = Manager.AddZoomScaleData("sign", late);
        Assert.Equal((new Vector3(scale), new Vector3(scale)), (early.LocalScale, late.LocalScale));

        Manager.RemoveZoomScaleData("sign", added);
        View.Transform.Position = new(0f, 15.5f, 0f);
        GameLoop.Step();
        Assert.Equal(new(scale), late.LocalScale);
    }

    [Fact]
    public void What_stands_nearer_lies_in_front()
    {
        var sign = new GameObject("sign");
        var (moving, still) = (sign.Add<UIImage>(), new GameObject("still").Add<UIImage>(image => image.depth = 5));
        var depths = sign.Add<HeadBarDepth>(depths => depths.infos = [new() { obj = moving, depth = 3 }, new() { obj = still }]);
        sign.Transform.LocalPosition = new(-0.7f, 0f, 0f);
        Manager.AddUpdate(depths, needUpdate: true);
        Assert.Equal(3, moving.depth);
        sign.Transform.LocalPosition = new(2.9f, 0f, 0f);
        GameLoop.Step();
        Assert.Equal((5, 5), (moving.depth, still.depth));
        Manager.RemoveUpdate(depths);
        sign.Transform.LocalPosition = new(20f, 0f, 0f);
        GameLoop.Step();
        Assert.Equal(5, moving.depth);

        Assert.Null(depths.Get<UILabel>(0));
        Assert.Null(depths.Get<UIImage>(2));
        Assert.Equal(["HeadBarDepth Get Index:0 Error!", "HeadBarDepth Get Index:2 Error!"], Errors.Select(error => error.Trim('-', '>', '\n')));
    }

    [Fact]
    public void A_full_panel_gets_another_and_is_used_again_once_there_is_room()
    {
        Troops.Init(4, 2, 3200, true);
        var first = Troops.GetTransform();
        for (var i = 0; i < 2; i++) new GameObject($"sign {i}").Transform.SetParent(Troops.GetTransform());
        var second = Troops.GetTransform();
        Assert.Equal(("0", "1"), (first.Name, second.Name));
        Assert.Equal((4, 3200, true), (second.Get<WidgetPanel>()!.depth, second.Get<WidgetPanel>()!.fixedQueue, second.Get<WidgetPanel>()!.writesNormals));
        // no figure hides what hangs there
        Assert.Equal(8f, second.Get<WidgetPanel>()!.MatBatchImageLabel!.GetFloat("_ZTest"));
        EngineObject.DestroyNow(first.Child(0).Object);
        Assert.Same(first, Troops.GetTransform());
    }

    [Fact]
    public void A_bar_is_painted_only_when_its_state_changes()
    {
        var (bar, paint) = (new GameObject("bar").Add<UIImage>(), new HPBase());
        foreach (var (share, color) in new[] { (0.61f, BattleConst.ColHeadBarWell), (0.6f, BattleConst.ColHeadBarInjury), (0.2f, BattleConst.ColHeadBarAgony) })
        {
            paint.SetHpColor(share, bar);
            Assert.Equal(color, bar.color);
        }
        bar.color = Color.Blue;
        paint.SetHpColor(0.1f, bar);
        Assert.Equal(Color.Blue, bar.color);
        paint.InitHpColor();
        paint.SetHpColor(0.1f, bar);
        Assert.Equal(BattleConst.ColHeadBarAgony, bar.color);
    }
}
