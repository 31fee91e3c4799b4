using Trelm.UI;

namespace Trelm.Tests;

public sealed class TweenTests : RunTest
{
    readonly GameObject window = new("window");
    readonly MoveTween tween;
    int ended;

    public TweenTests()
    {
        Clock.Stepped = true;
        tween = window.Add<MoveTween>(static tween => (tween.to, tween.delay) = (new(10f, 0f, 0f), 0.5f));
        tween.onEnd.Add(() => ended++);
    }

    float After(float seconds)
    {
        GameLoop.Step(seconds);
        return window.Transform.LocalPosition.X;
    }

    [Fact]
    public void It_waits_arrives_tells_and_comes_back_also_in_a_pause()
    {
        Clock.Scale = 0f;
        Assert.Equal([0f, 5f], [After(0.25f), After(0.75f)]);
        Assert.Equal((10f, 1, false), (After(0.75f), ended, tween.Enabled));
        tween.Play(false);
        Assert.Equal((7.5f, 1), (After(0.25f), ended));
        Assert.Equal((0f, 2), (After(1f), ended));
    }

    [Fact]
    public void It_may_swing_for_ever()
    {
        (tween.delay, tween.style) = (0f, Tween.Style.PingPong);
        Assert.Equal([7.5f, 7.5f, 2.5f, 2.5f], [After(0.75f), After(0.5f), After(0.5f), After(0.5f)]);
        Assert.Equal(0, ended);
    }

    [Fact]
    public void It_may_begin_again_and_again_and_waits_anew_when_it_is_put_back()
    {
        tween.style = Tween.Style.Loop;
        Assert.Equal([7.5f, 2.5f], [After(1.25f), After(0.5f)]);
        tween.ResetToBeginning();
        Assert.Equal([0f, 2.5f], [After(0.25f), After(0.5f)]);
    }

    [Fact]
    public void Size_colour_and_angle_follow_the_curve()
    {
        var picture = window.Add<Widget>();
        window.Add<ScaleTween>(static tween => tween.to = new(5f));
        window.Add<TintTween>(static tween => tween.to = Color.Black);
        window.Add<TurnTween>(static tween => tween.to = new(0f, 0f, 720f));
        // a quarter of the way after half of the time
        foreach (var each in window.GetAllBelow<Tween>()) each.animationCurve = Curve.Straight((0f, 0f), (0.5f, 0.25f), (1f, 1f));
        After(0.5f);
        Assert.Equal((new Vector3(2f), 0.75f), (window.Transform.LocalScale, picture.color.R));
        Assert.Equal(180f, Rotation.ToEuler(window.Transform.LocalRotation).Z, 0.01f);
    }

    [Fact]
    public void A_panel_fades_with_all_below_it()
    {
        var panel = window.Add<WidgetPanel>();
        window.Add<FadeTween>(static fade => fade.to = 0f);
        After(0.25f);
        Assert.Equal(0.75f, panel.alpha);
    }
}
