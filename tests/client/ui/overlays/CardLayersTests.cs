using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests cards whose layers move by different distances, so that the card seems to have depth.</summary>
public sealed class CardLayersTests : RunTest
{
    /// <summary>In each frame, a layer moves by the rotation rate of the device, times the speed of the layer, times this factor.</summary>
    const float TurnStep = 0.2f;

    /// <summary>Creates a layer whose rest position has this x coordinate.</summary>
    static GameObject Layer(float x)
    {
        var layer = new GameObject("layer");
        layer.Transform.LocalPosition = new(x, 0f, 0f);
        return layer;
    }

    static void Step(float delta, int frames = 1)
    {
        for (var i = 0; i < frames; i++) GameLoop.Step(delta);
    }

    /// <summary>Returns the position of a layer, rounded to thousandths.</summary>
    static Vector3 PlaceOf(GameObject layer)
    {
        var position = layer.Transform.LocalPosition;
        return new(MathF.Round(position.X, 3), MathF.Round(position.Y, 3), MathF.Round(position.Z, 3));
    }

    [Fact]
    public void Layers_follow_the_fingers_within_their_limits_and_spring_back()
    {
        // The lists of the largest distances ("border") have no entry for the last layer, so this layer may not move at all.
        GameObject near = Layer(5f), far = Layer(0f), still = Layer(1f);
        var card = new GameObject("card").Add<Card3DCameraMove>(added =>
        {
            added.motionMode = Card3DLayers.MotionMode.Position;
            added.targetList = [near, far, still];
            added.borderListX = [10f, 1f];
            added.borderListY = [10f, 10f];
            added.borderListZ = [4f, 0.5f];
        });

        // The finger moves 100 pixels to the right and 50 down, so the layers move to the right and up. Each pixel moves a layer by 0.02.
        // The second layer moves by at most 1 in x. After 0.2 seconds, the layers have reached their targets.
        Input.Feed(InputEvent.TouchDown(0, new(100f, 100f)));
        Step(0f);
        card.SetPressState(true);
        Input.Feed(InputEvent.TouchMove(0, new(200f, 50f)));
        Step(0.2f);
        Assert.Equal(new Vector3(5f + 100 * 0.02f, 50 * 0.02f, 0f), PlaceOf(near));
        Assert.Equal(new Vector3(1f, 50 * 0.02f, 0f), PlaceOf(far));

        // Two fingers that spread bring the layers nearer, which is towards a lower z. Fingers that close change nothing.
        Input.Feed(InputEvent.TouchDown(1, new(200f, 150f)));
        Step(0f);
        // SetPressState() counts the fingers, so call it again for the second one.
        card.SetPressState(false);
        card.SetPressState(true);
        Input.Feed(InputEvent.TouchMove(1, new(200f, 100f)));
        Step(0.2f);
        Assert.Equal(0f, PlaceOf(near).Z);
        // The fingers were 100 pixels apart at first, and now they are 150. A layer moves by 0.0002 times the growth of the squared
        // distance. The second layer moves by at most 0.5 in z.
        const float Spread = (150f * 150f - 100f * 100f) * 0.0002f;
        Input.Feed(InputEvent.TouchMove(1, new(200f, 200f)));
        Step(0.2f);
        Assert.Equal((-Spread, -0.5f), (PlaceOf(near).Z, PlaceOf(far).Z));

        // In half a second, the layers spring back half of the way.
        card.SetPressState(false);
        Step(0.5f);
        Assert.Equal(-Spread / 2f, PlaceOf(near).Z);
        card.ResetTrans();
        Assert.Equal(0f, PlaceOf(near).Z);

        // In a very long frame, the layers return to their rest positions, and do not move beyond them.
        near.Transform.LocalPosition = new(7f, 0f, 0f);
        Step(3f);
        Assert.Equal((new Vector3(5f, 0f, 0f), Vector3.Zero, Vector3.UnitX), (PlaceOf(near), PlaceOf(far), PlaceOf(still)));
    }

    /// <summary>
    /// The device turns about all axes at the same rate. A layer then moves by 1 along each selected axis: to a higher x, but to a lower y
    /// and z. Only if all axes are selected, it moves to a higher z.
    /// </summary>
    [Theory]
    [InlineData(Card3DGyroAcceleration.MotionAxial.x, Card3DGyroAcceleration.MotionAxial.None, 1f, 0f, 0f)]
    [InlineData(Card3DGyroAcceleration.MotionAxial.x, Card3DGyroAcceleration.MotionAxial.z, 1f, 0f, -1f)]
    [InlineData(Card3DGyroAcceleration.MotionAxial.All, Card3DGyroAcceleration.MotionAxial.All, 1f, -1f, 1f)]
    // These combinations select no axis: the same axis twice, and All only once.
    [InlineData(Card3DGyroAcceleration.MotionAxial.y, Card3DGyroAcceleration.MotionAxial.y, 0f, 0f, 0f)]
    [InlineData(Card3DGyroAcceleration.MotionAxial.None, Card3DGyroAcceleration.MotionAxial.All, 0f, 0f, 0f)]
    public void Two_settings_select_the_axes_that_the_gyroscope_moves(
        Card3DGyroAcceleration.MotionAxial first, Card3DGyroAcceleration.MotionAxial second, float x, float y, float z)
    {
        Gyroscope.Simulated = static () => (Quaternion.Identity, Rate: Vector3.One);
        var layer = Layer(0f);
        new GameObject("card").Add<Card3DGyroAcceleration>(added =>
        {
            added.motionMode = Card3DLayers.MotionMode.Position;
            added.motionAxial1 = first;
            added.motionAxial2 = second;
            added.targetList = [layer];
            // With this speed, a layer moves by 1 for a rotation rate of 1.
            added.speedList = [1f / TurnStep];
            added.borderList = [10f];
            added.setUp = new() { sensitivity = 1f, maxXspeed = 1f, maxYspeed = 1f };
        });
        Step(1f);
        Assert.Equal(new Vector3(x, y, z), PlaceOf(layer));
    }

    [Fact]
    public void Layers_can_rotate_instead_of_moving()
    {
        // The device turns about the y axis, with a rotation rate of 1.
        const float Speed = 50f;
        Gyroscope.Simulated = static () => (Quaternion.Identity, Rate: Vector3.UnitY);
        var layer = Layer(0f);
        // The layers of this card rotate, because the test sets no other motion mode.
        new GameObject("card").Add<Card3DGyroAcceleration>(added =>
        {
            added.targetList = [layer];
            added.speedList = [Speed];
            added.borderList = [30f];
            added.setUp = new() { sensitivity = 1f, maxYspeed = 1f };
        });
        // When the device turns about the y axis, the x value of the layer's target changes. A layer that moves would use this value as a
        // position, but this one uses it as the angle about the x axis, in degrees. In each frame, it changes by the rotation rate of the
        // device (1), times the speed of the layer, times the constant factor TurnStep.
        const float ChangePerFrame = 1f * Speed * TurnStep;
        Step(1f);
        Assert.Equal((Vector3.Zero, ChangePerFrame), (PlaceOf(layer), MathF.Round(layer.Transform.Euler.X, 3)));
    }

    [Fact]
    public void Layers_move_back_when_the_device_is_held_still()
    {
        var rate = Vector3.UnitY;
        Gyroscope.Simulated = () => (Quaternion.Identity, rate);
        var layer = Layer(0f);
        new GameObject("card").Add<Card3DGyroAcceleration>(added =>
        {
            added.motionMode = Card3DLayers.MotionMode.Position;
            added.targetList = [layer, Layer(3f)];
            added.speedList = [50f];
            added.borderList = [10f];
            added.setUp = new() { sensitivity = 10f, maxYspeed = 1f };
            added.traceBackSpeed = Curve.Constant(2f);
            added.stayTime = 1f;
        });
        // The card has two layers, but only one speed.
        Assert.Equal(["The Count of GameObjects and Their Speed Should be Identical!"], Errors);

        // The device turns, and the layer moves to the largest distance that is allowed.
        Step(0.1f, 2);
        Assert.Equal(10f, PlaceOf(layer).X);

        // The device is still. After a second (stayTime), the layer begins to move back. It is on its way after 1.5 seconds, and has almost
        // arrived five seconds later.
        rate = Vector3.Zero;
        Step(0.25f, 6);
        Assert.InRange(PlaceOf(layer).X, 2f, 8f);
        Step(0.25f, 20);
        Assert.InRange(PlaceOf(layer).X, 0f, 0.4f);
    }
}
