using Trelm.UI;

namespace Trelm.Tests;

public sealed class AnimatedValueTests : RunTest
{
    [Fact]
    public void Values_that_a_clip_animates_are_applied_in_the_same_frame()
    {
        var shown = new GameObject("shown");
        var (picture, text) = (shown.Add<UIImage>(), shown.Add<TextMesh>());
        shown.Add<AnimatedAlpha>();
        shown.Add<AnimatedGradient>();
        shown.Add<UIImageAnimatedFillAmount>();
        shown.Add<TextMeshColorCtrl>();
        shown.Add<Animation>(static animation => animation.DefaultClip = new()
        {
            Name = "show",
            Length = 1f,
            Tracks =
            [
                Rise("AnimatedAlpha.alpha", 1), Rise("AnimatedGradient.gradientTop", 4),
                Rise("UIImageAnimatedFillAmount.mfillAmount", 1), Rise("TextMeshColorCtrl.colorCtrl", 4),
            ],
        });

        // All values rise from 0 to 1 within a second.
        GameLoop.Step(0.5f);
        Assert.Equal((0.5f, 0.5f, 0.5f, 0.5f), (picture.alpha, picture.gradientTop.R, picture.fillAmount, text.Color.R));

        // Animates all components of a field, such as the four of a colour, from 0 to 1 within a second.
        static ClipTrack Rise(string field, int componentCount) =>
            new() { Member = field, Curves = [.. Enumerable.Repeat(Curve.Straight((0f, 0f), (1f, 1f)), componentCount)] };
    }

    [Fact]
    public void Trail_of_a_hit_point_bar_shrinks_slowly_to_the_new_value()
    {
        var bar = new GameObject("bar").Add<UIImage>();
        var lost = new GameObject("lost").Add<UIImage>();
        lost.Object.Add<HpTrail>(trail => trail.targetHp = bar);
        GameLoop.Step(0.1f);

        // The bar loses half of its length at once. The trail follows, and shrinks by half of the whole bar per second.
        bar.fillAmount = 0.5f;
        var seen = new List<float>();
        for (var i = 0; i < 3; i++)
        {
            GameLoop.Step(0.5f);
            seen.Add(lost.fillAmount);
        }
        Assert.Equal([0.75f, 0.5f, 0.5f], seen);
    }
}
