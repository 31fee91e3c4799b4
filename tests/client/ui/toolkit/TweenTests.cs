using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests animations with one that moves an object by 10 units in one second, after a delay of half a second.</summary>
public sealed class TweenTests : RunTest
{
    readonly GameObject window = new("window");
    readonly MoveTween tween;
    int ended;

    public TweenTests()
    {
        // Let the real time pass only with the frames.
        Clock.Stepped = true;
        tween = window.Add<MoveTween>(static tween => (tween.to, tween.delay) = (new(10f, 0f, 0f), 0.5f));
        tween.onEnd.Add(() => ended++);
    }

    /// <summary>Runs one frame of this length, and returns the x position of the object.</summary>
    float PositionAfter(float seconds)
    {
        GameLoop.Step(seconds);
        return window.Transform.LocalPosition.X;
    }

    [Fact]
    public void Animation_waits_ends_once_and_plays_backward_even_while_the_game_is_paused()
    {
        Clock.Scale = 0f;
        // The delay takes half a second. Then the object moves by 10 units within one second.
        Assert.Equal([0f, 5f], [PositionAfter(0.25f), PositionAfter(0.75f)]);
        Assert.Equal((10f, 1, false), (PositionAfter(0.75f), ended, tween.Enabled));

        // The object moves back within one second. There is no delay this time.
        tween.Play(forward: false);
        Assert.Equal((7.5f, 1), (PositionAfter(0.25f), ended));
        Assert.Equal((0f, 2), (PositionAfter(1f), ended));
    }

    [Fact]
    public void Ping_pong_animation_turns_around_at_both_ends()
    {
        // The object moves from 0 to 10 within one second, and back. In a frame in which it turns around, it would go 2.5 units too far, so
        // it comes back by this distance.
        (tween.delay, tween.style) = (0f, Tween.Style.PingPong);
        Assert.Equal([7.5f, 7.5f], [PositionAfter(0.75f), PositionAfter(0.5f)]);
        Assert.Equal([2.5f, 2.5f], [PositionAfter(0.5f), PositionAfter(0.5f)]);
        Assert.Equal(0, ended);
    }

    [Fact]
    public void Looping_animation_starts_again_and_a_reset_repeats_the_delay()
    {
        // After a delay of half a second, the object moves from 0 to 10 within one second, again and again.
        tween.style = Tween.Style.Loop;
        Assert.Equal([7.5f, 2.5f], [PositionAfter(1.25f), PositionAfter(0.5f)]);
        tween.ResetToBeginning();
        Assert.Equal([0f, 2.5f], [PositionAfter(0.25f), PositionAfter(0.5f)]);
    }

    [Fact]
    public void Scale_colour_and_rotation_follow_the_curve()
    {
        var picture = window.Add<Widget>();
        window.Add<ScaleTween>(static tween => tween.to = new(5f));
        window.Add<TintTween>(static tween => tween.to = Color.Black);
        window.Add<TurnTween>(static tween => tween.to = new(0f, 0f, 720f));

        // The curve reaches a quarter of the way after half of the time. So all values have changed by a quarter. The scale goes from 1 to
        // 5, the colour from white to black, and the rotation from 0 to 720 degrees.
        foreach (var each in window.GetAllBelow<Tween>()) each.animationCurve = Curve.Straight((0f, 0f), (0.5f, 0.25f), (1f, 1f));
        PositionAfter(0.5f);
        Assert.Equal((new Vector3(1f + (5f - 1f) / 4f), 1f - 1f / 4f), (window.Transform.LocalScale, picture.color.R));
        Assert.Equal(720f / 4f, Rotation.ToEuler(window.Transform.LocalRotation).Z, 0.01f);
    }

    [Fact]
    public void Fade_changes_the_alpha_of_a_panel()
    {
        var panel = window.Add<WidgetPanel>();
        window.Add<FadeTween>(static fade => fade.to = 0f);
        // The alpha goes from 1 to 0 within one second.
        PositionAfter(0.25f);
        Assert.Equal(0.75f, panel.alpha);
    }
}
