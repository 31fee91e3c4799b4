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
        Clock.Stepped = true;
        tween = window.Add<MoveTween>(static tween => (tween.to, tween.delay) = (new(10f, 0f, 0f), 0.5f));
        tween.onEnd.Add(() => ended++);
    }

    /// <summary>Runs one frame of this length, and returns the x position of the object.</summary>
    float After(float seconds)
    {
        GameLoop.Step(seconds);
        return window.Transform.LocalPosition.X;
    }

    [Fact]
    public void Animation_waits_ends_once_and_plays_backward_even_while_the_game_is_paused()
    {
        Clock.Scale = 0f;
        Assert.Equal([0f, 5f], [After(0.25f), After(0.75f)]);
        Assert.Equal((10f, 1, false), (After(0.75f), ended, tween.Enabled));
        tween.Play(false);
        Assert.Equal((7.5f, 1), (After(0.25f), ended));
        Assert.Equal((0f, 2), (After(1f), ended));
    }

    [Fact]
    public void Ping_pong_animation_turns_around_at_both_ends()
    {
        // The object goes 2.5 units too far at each end, and comes back by the same distance.
        (tween.delay, tween.style) = (0f, Tween.Style.PingPong);
        Assert.Equal([7.5f, 7.5f, 2.5f, 2.5f], [After(0.75f), After(0.5f), After(0.5f), After(0.5f)]);
        Assert.Equal(0, ended);
    }

    [Fact]
    public void Looping_animation_starts_again_and_a_reset_repeats_the_delay()
    {
        tween.style = Tween.Style.Loop;
        Assert.Equal([7.5f, 2.5f], [After(1.25f), After(0.5f)]);
        tween.ResetToBeginning();
        Assert.Equal([0f, 2.5f], [After(0.25f), After(0.5f)]);
    }

    [Fact]
    public void Scale_colour_and_rotation_follow_the_curve()
    {
        var picture = window.Add<Widget>();
        window.Add<ScaleTween>(static tween => tween.to = new(5f));
        window.Add<TintTween>(static tween => tween.to = Color.Black);
        window.Add<TurnTween>(static tween => tween.to = new(0f, 0f, 720f));
        // The curve reaches a quarter of the way after half of the time.
        foreach (var each in window.GetAllBelow<Tween>()) each.animationCurve = Curve.Straight((0f, 0f), (0.5f, 0.25f), (1f, 1f));
        After(0.5f);
        Assert.Equal((new Vector3(2f), 0.75f), (window.Transform.LocalScale, picture.color.R));
        Assert.Equal(180f, Rotation.ToEuler(window.Transform.LocalRotation).Z, 0.01f);
    }

    [Fact]
    public void Fade_changes_the_alpha_of_a_panel()
    {
        var panel = window.Add<WidgetPanel>();
        window.Add<FadeTween>(static fade => fade.to = 0f);
        After(0.25f);
        Assert.Equal(0.75f, panel.alpha);
    }
}
