using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

public class PressResponseTests : DrawingTest
{
    readonly GameObject button = new("button");

    [Fact]
    public void A_glow_shows_while_the_button_is_pressed_and_leaves_other_handlers_alone()
    {
        var heard = 0;
        UIEventListener.Get(button).onPress += (_, _) => heard++;
        var glow = new GameObject("glow");
        var response = button.Add<UIBtnPressObjActiveCtrl>(response => response.targetGo = glow);
        var picture = glow.Add<UIImage>();
        button.Add<UIBtnPressHighlightCtrl>(response => (response.targetPic, response.pressPicName, response.normalPicName) = (picture, "down", "up"));
        GameLoop.Step();
        Assert.False(glow.ActiveSelf);
        MethodCalls.Notify(button, "OnPress", true);
        Assert.Equal((true, "down"), (glow.ActiveSelf, picture.spriteName));
        MethodCalls.Notify(button, "OnPress", false);
        Assert.Equal((false, "up"), (glow.ActiveSelf, picture.spriteName));

        EngineObject.DestroyNow(response);
        MethodCalls.Notify(button, "OnPress", true);
        Assert.Equal((3, false), (heard, glow.ActiveSelf));
    }

    [Theory]
    [InlineData(1.2f, 100f, 50f)]       // a larger button keeps its hit area, once released it is that of its own scale
    [InlineData(0.5f, 200f, 50f)]       // shrinking never shrinks it
    public void A_pressed_button_never_loses_hit_area(float scale, float whilePressed, float released)
    {
        UIEventListener.Get(button);
        var picture = button.Add<AtlasPicture>(picture => picture.SetSize(40, 100));
        picture.AddCollider();
        button.Add<UIBtnPressScaleCtrl>(press => (press.targetTrans, press.targetScale) = (button.Transform, scale));
        GameLoop.Step();
        // its anchors, or a longer text, have made it wider since
        picture.width = 100;
        MethodCalls.Notify(button, "OnPress", true);
        Assert.Equal((scale, whilePressed), (button.Transform.LocalScale.X, button.Get<BoxCollider>()!.Size.X));
        button.Get<UIBtnPressScaleCtrl>()!.SetBtnScaleCtrlState(true, 2f);
        MethodCalls.Notify(button, "OnPress", false);
        Assert.Equal((2f, released), (button.Transform.LocalScale.X, button.Get<BoxCollider>()!.Size.X));
    }

    [Fact]
    public void A_button_that_is_held_clicks_faster_and_faster()
    {
        var clicks = new List<float>();
        var start = Clock.GameTime;
        UIEventListener.Get(button).onClick = _ => clicks.Add(Clock.GameTime - start);
        button.Add<LongPressedButton>(static held => held.InitialThreshold = 0.4f);
        MethodCalls.Notify(button, "OnPress", true);
        for (var i = 0; i < 100; i++) GameLoop.Step(0.01f);
        MethodCalls.Notify(button, "OnPress", false);
        var count = clicks.Count;
        GameLoop.Step(1f);
        Assert.Equal(count, clicks.Count);
        // 0.4 seconds until the first, then 0.4 × 0.6, then 0.24 × 0.76
        Assert.Equal([0.41f, 0.66f, 0.85f], clicks.Take(3), (a, b) => MathF.Abs(a - b) < 0.015f);

        // but not one that is switched off under the finger
        MethodCalls.Notify(button, "OnPress", true);
        button.Add<PushButton>().isEnabled = false;
        GameLoop.Step(1f);
        Assert.Equal(count, clicks.Count);
    }

    [Theory]
    [InlineData(3, 1, 4, "02 02 02 03 - -", -159f)]
    [InlineData(7, 2, 3, "01 01 06 - - -", -106f)]
    [InlineData(0, 0, 0, "- - - - - -", 53f)]
    [InlineData(99, 1, 6, "01 01 01 01 01 05", -265f)]
    public void Stars_show_the_rank(int full, int steps, int count, string shown, float firstX)
    {
        var stars = button.Add<UIStarObjCtrl>();
        stars.stars = [.. Enumerable.Range(0, 6).Select(i => new GameObject("star").Add<UIImage>())];
        stars.SetStars(full, steps);
        stars.RepositionCenter();
        Assert.Equal((count, shown, firstX), (stars.starNum, string.Join(' ', stars.stars.Select(star => star.Enabled ? star.spriteName[^2..] : "-")), stars.stars[0].Transform.LocalPosition.X));
        stars.RepositionLeft();
        Assert.Equal([50f, 156f], stars.stars.Take(2).Select(static star => star.Transform.LocalPosition.X));
    }
}
