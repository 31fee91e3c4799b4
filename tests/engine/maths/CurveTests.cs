namespace Trelm.Engine.Tests;

public class CurveTests
{
    [Theory]
    [InlineData(WrapMode.Default, -0.5f, 0f)]       // The first value.
    [InlineData(WrapMode.ClampForever, 2.5f, 4f)]   // The last value.
    [InlineData(WrapMode.Loop, 2.5f, 1f)]           // The same as at 0.5.
    [InlineData(WrapMode.Loop, -0.5f, 3f)]          // The same as at 1.5.
    [InlineData(WrapMode.PingPong, 2.5f, 3f)]       // The same as at 1.5.
    [InlineData(WrapMode.PingPong, -0.5f, 1f)]      // The same as at 0.5.
    public void Wrap_mode_determines_the_curve_outside_of_its_keys(WrapMode mode, float time, float value)
    {
        // The value is twice the time, from 0 to 2 seconds.
        var curve = Curve.Straight((0f, 0f), (2f, 4f));
        curve.PreWrap = curve.PostWrap = mode;
        Assert.Equal(value, curve.Evaluate(time), 4);
    }

    [Fact]
    public void Slopes_of_the_keys_determine_the_curve_between_them()
    {
        Assert.Equal(0f, new Curve().Evaluate(3f));
        // With flat ends, the value is 3t² - 2t³, where t is the share of the time that has passed.
        Assert.Equal(0.5f, Curve.EaseInOut(0f, 0f, 2f, 1f).Evaluate(1f), 4);
        Assert.Equal(3f / 16f - 2f / 64f, Curve.EaseInOut(0f, 0f, 2f, 1f).Evaluate(0.5f), 4);
        // An infinite slope makes the curve keep its value until the next key.
        var step = new Curve(new(Time: 0f, Value: 1f, OutTangent: float.PositiveInfinity), new(Time: 1f, Value: 5f));
        Assert.Equal((1f, 5f), (step.Evaluate(0.99f), step.Evaluate(1f)));
    }

    [Fact]
    public void Gradient_blends_or_steps_and_has_separate_keys_for_alpha()
    {
        var gradient = new Gradient { Colors = [new(Color.Black, 0.25f), new(Color.White, 0.75f)], Alphas = [new(0f, 0f), new(1f, 1f)] };
        Assert.Equal((0f, 0.5f, 1f), (gradient.Evaluate(0.1f).R, gradient.Evaluate(0.5f).R, gradient.Evaluate(0.9f).R));
        Assert.Equal(0.4f, gradient.Evaluate(0.4f).A, 4);
        // With steps, each key determines the range before it. So the white key at 0.75 already applies at 0.3.
        gradient.Fixed = true;
        Assert.Equal((1f, 1f), (gradient.Evaluate(0.3f).R, gradient.Evaluate(0.3f).A));
    }
}
