namespace Trelm.Engine.Tests;

public class CurveTests
{
    [Theory]
    [InlineData(WrapMode.Default, -0.5f, 0f)]
    [InlineData(WrapMode.ClampForever, 2.5f, 4f)]
    [InlineData(WrapMode.Loop, 2.5f, 1f)]
    [InlineData(WrapMode.Loop, -0.5f, 3f)]
    [InlineData(WrapMode.PingPong, 2.5f, 3f)]
    [InlineData(WrapMode.PingPong, -0.5f, 1f)]
    public void Wrap_mode_determines_the_curve_outside_of_its_keys(WrapMode mode, float time, float value)
    {
        var curve = Curve.Straight((0f, 0f), (2f, 4f));
        curve.PreWrap = curve.PostWrap = mode;
        Assert.Equal(value, curve.Evaluate(time), 4);
    }

    [Fact]
    public void Slopes_of_the_keys_determine_the_curve_between_them()
    {
        Assert.Equal(0f, new Curve().Evaluate(3f));
        Assert.Equal(0.5f, Curve.EaseInOut(0f, 0f, 2f, 1f).Evaluate(1f), 4);
        Assert.Equal(0.15625f, Curve.EaseInOut(0f, 0f, 2f, 1f).Evaluate(0.5f), 4);
        var step = new Curve(new(0f, 1f, 0f, float.PositiveInfinity), new(1f, 5f));
        Assert.Equal((1f, 5f), (step.Evaluate(0.99f), step.Evaluate(1f)));
    }

    [Fact]
    public void Gradient_blends_or_steps_and_has_separate_keys_for_alpha()
    {
        var gradient = new Gradient { Colors = [new(Color.Black, 0.25f), new(Color.White, 0.75f)], Alphas = [new(0f, 0f), new(1f, 1f)] };
        Assert.Equal((0f, 0.5f, 1f), (gradient.Evaluate(0.1f).R, gradient.Evaluate(0.5f).R, gradient.Evaluate(0.9f).R));
        Assert.Equal(0.4f, gradient.Evaluate(0.4f).A, 4);
        gradient.Fixed = true;
        Assert.Equal((1f, 1f), (gradient.Evaluate(0.3f).R, gradient.Evaluate(0.3f).A));
    }
}
