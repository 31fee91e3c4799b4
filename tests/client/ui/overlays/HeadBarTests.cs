using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the features that all signs have in common: scale, drawing order, panels and the colours of the bars.</summary>
public sealed class HeadBarTests : SignFixture
{
    /// <summary>Between the heights 10 and 20, the scale grows from 1 to 3.</summary>
    [Theory]
    [InlineData(0f, 1f)]
    [InlineData(10f, 1f)]
    [InlineData(12.5f, 1.5f)]
    [InlineData(20f, 3f)]
    [InlineData(500f, 3f)]
    public void Objects_are_scaled_with_the_height_of_the_camera(float height, float scale)
    {
        Manager.m_MinimapIconZoomScaleInfos.Add(
            new() { PrefabKey = "sign", LowHeight = 10, HighHeight = 20, LowScale = 1f, HighScale = 3f });
        Manager.Init();
        // The object "early" is added before the camera moves, and the object "late" afterwards.
        Transform early = new GameObject("early").Transform, late = new GameObject("late").Transform;
        Manager.AddZoomScaleData("sign", early);
        View.Transform.Position = new(0f, height, 0f);
        GameLoop.Step();
        Assert.Null(Manager.AddZoomScaleData("unknown", late));
        var added = Manager.AddZoomScaleData("sign", late);
        Assert.Equal((new Vector3(scale), new Vector3(scale)), (early.LocalScale, late.LocalScale));

        // An object that was removed keeps its scale, although the camera is now at a height with another scale.
        Manager.RemoveZoomScaleData("sign", added);
        View.Transform.Position = new(0f, 15.5f, 0f);
        GameLoop.Step();
        Assert.Equal(new(scale), late.LocalScale);
    }

    [Fact]
    public void Sign_nearer_to_the_camera_is_drawn_in_front()
    {
        var sign = new GameObject("sign");
        var moving = sign.Add<UIImage>();
        var still = new GameObject("still").Add<UIImage>(static image => image.depth = 5);
        var depths = sign.Add<HeadBarDepth>(added => added.infos = [new() { obj = moving, depth = 3 }, new() { obj = still }]);
        // The camera looks along the negative x axis, so a sign with a greater x coordinate is nearer to it. The whole part of this
        // coordinate is added to the depth of the first widget, which is 3. A widget with a greater depth is drawn in front.
        sign.Transform.LocalPosition = new(-0.7f, 0f, 0f);
        Manager.AddUpdate(depths, needUpdate: true);
        Assert.Equal(3 + 0, moving.depth);
        sign.Transform.LocalPosition = new(2.9f, 0f, 0f);
        GameLoop.Step();
        // The second widget has no depth in the list of the sign, so it keeps its own depth.
        Assert.Equal((3 + 2, 5), (moving.depth, still.depth));

        // The sign is no longer updated.
        Manager.RemoveUpdate(depths);
        sign.Transform.LocalPosition = new(20f, 0f, 0f);
        GameLoop.Step();
        Assert.Equal(3 + 2, moving.depth);

        // The first widget is no label, and there is no third one.
        Assert.Null(depths.Get<UILabel>(0));
        Assert.Null(depths.Get<UIImage>(2));
        var messages = Errors.Select(static error => error.Trim('-', '>', '\n'));
        Assert.Equal(["HeadBarDepth Get Index:0 Error!", "HeadBarDepth Get Index:2 Error!"], messages);
    }

    [Fact]
    public void New_panel_is_created_only_when_all_others_are_full()
    {
        // Each panel holds two signs, so a second panel is needed for the third sign. With customScale, the panels also write normals,
        // because the shaders need them to scale the widgets.
        TroopSigns.Init(inDepth: 4, inMaxCount: 2, inStartingRenderQueue: 3200, customScale: true);
        var first = TroopSigns.GetTransform();
        for (var i = 0; i < 2; i++) new GameObject($"sign {i}").Transform.SetParent(TroopSigns.GetTransform());
        var second = TroopSigns.GetTransform();
        // The panels are named by their numbers.
        Assert.Equal(("0", "1"), (first.Name, second.Name));
        var panel = second.Get<WidgetPanel>()!;
        Assert.Equal((4, 3200, true), (panel.depth, panel.fixedQueue, panel.writesNormals));
        // The shader's depth test always passes, so that no figure hides a sign.
        const float AlwaysPasses = 8f;
        Assert.Equal(AlwaysPasses, panel.MatBatchImageLabel!.GetFloat("_ZTest"));

        // When a sign is removed, its panel has room for the next one.
        EngineObject.DestroyNow(first.Child(0).Object);
        Assert.Same(first, TroopSigns.GetTransform());
    }

    [Fact]
    public void Colour_of_a_bar_is_set_only_when_it_changes()
    {
        // A bar has its first colour above a share of 0.6, its second one above 0.2, and otherwise its third one.
        var bar = new GameObject("bar").Add<UIImage>();
        var hitPoints = new HPBase();
        hitPoints.SetHpColor(0.61f, bar);
        Assert.Equal(BattleConst.ColHeadBarWell, bar.color);
        hitPoints.SetHpColor(0.6f, bar);
        Assert.Equal(BattleConst.ColHeadBarInjury, bar.color);
        hitPoints.SetHpColor(0.2f, bar);
        Assert.Equal(BattleConst.ColHeadBarAgony, bar.color);

        // A share of 0.1 belongs to the same colour as 0.2, so the bar is not changed until the last colour is forgotten.
        bar.color = Color.Blue;
        hitPoints.SetHpColor(0.1f, bar);
        Assert.Equal(Color.Blue, bar.color);
        hitPoints.InitHpColor();
        hitPoints.SetHpColor(0.1f, bar);
        Assert.Equal(BattleConst.ColHeadBarAgony, bar.color);
    }
}
