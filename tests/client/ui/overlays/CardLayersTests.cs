using Trelm.UI;

namespace Trelm.Tests;

public sealed class CardLayersTests : RunTest
{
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

    static Vector3 PlaceOf(GameObject layer)
    {
        var place = layer.Transform.LocalPosition;
        return new(MathF.Round(place.X, 3), MathF.Round(place.Y, 3), MathF.Round(place.Z, 3));
    }

    [Fact]
    public void Layers_follow_a_drag_and_a_spread_within_their_borders_and_spring_back()
    {
        GameObject near = Layer(5f), far = Layer(0f), bare = Layer(1f);
        var card = new GameObject("card").Add<Card3DCameraMove>(made =>
        {
            (made.motionMode, made.targetList) = (Card3DLayers.MotionMode.Position, [near, far, bare]);
            (made.borderListX, made.borderListY, made.borderListZ) = ([10f, 1f], [10f, 10f], [4f, 0.5f]);
        });

        Input.Feed(InputEvent.TouchDown(0, new(100f, 100f)));
        Step(0f);
        card.SetPressState(true);
        Input.Feed(InputEvent.TouchMove(0, new(200f, 50f)));
        Step(0.2f);
        Assert.Equal((new Vector3(7f, 1f, 0f), new Vector3(1f, 1f, 0f)), (PlaceOf(near), PlaceOf(far)));

        // two fingers: spread they bring the layers nearer, closed they change nothing
        Input.Feed(InputEvent.TouchDown(1, new(200f, 150f)));
        Step(0f);
        card.SetPressState(false);
        card.SetPressState(true);
        Input.Feed(InputEvent.TouchMove(1, new(200f, 100f)));
        Step(0.2f);
        Assert.Equal(0f, PlaceOf(near).Z);
        Input.Feed(InputEvent.TouchMove(1, new(200f, 200f)));
        Step(0.2f);
        Assert.Equal((-2.5f, -0.5f), (PlaceOf(near).Z, PlaceOf(far).Z));

        card.SetPressState(false);
        Step(0.5f);
        Assert.Equal(-1.25f, PlaceOf(near).Z);
        card.ResetTrans();
        Assert.Equal(0f, PlaceOf(near).Z);
        near.Transform.LocalPosition = new(7f, 0f, 0f);
        // a frame that lasts longer than the way back ends at rest
        Step(3f);
        Assert.Equal((new Vector3(5f, 0f, 0f), Vector3.Zero, Vector3.UnitX), (PlaceOf(near), PlaceOf(far), PlaceOf(bare)));
    }

    [Theory]
    [InlineData(Card3DGyroAcceleration.MotionAxial.x, Card3DGyroAcceleration.MotionAxial.None, 1f, 0f, 0f)]
    [InlineData(Card3DGyroAcceleration.MotionAxial.x, Card3DGyroAcceleration.MotionAxial.z, 1f, 0f, -1f)]
    [InlineData(Card3DGyroAcceleration.MotionAxial.All, Card3DGyroAcceleration.MotionAxial.All, 1f, -1f, 1f)]
    [InlineData(Card3DGyroAcceleration.MotionAxial.y, Card3DGyroAcceleration.MotionAxial.y, 0f, 0f, 0f)]
    [InlineData(Card3DGyroAcceleration.MotionAxial.None, Card3DGyroAcceleration.MotionAxial.All, 0f, 0f, 0f)]
    public void The_gyroscope_moves_the_axes_of_its_pair(Card3DGyroAcceleration.MotionAxial first, Card3DGyroAcceleration.MotionAxial second, float x, float y, float z)
    {
        Gyroscope.Simulated = static () => (Quaternion.Identity, Vector3.One);
        var layer = Layer(0f);
        new GameObject("card").Add<Card3DGyroAcceleration>(made =>
        {
            (made.motionMode, made.motionAxial1, made.motionAxial2) = (Card3DLayers.MotionMode.Position, first, second);
            (made.targetList, made.speedList, made.borderList) = ([layer], [5f], [10f]);
            made.setUp = new() { sensitivity = 1f, maxXspeed = 1f, maxYspeed = 1f };
        });
        Step(1f);
        Assert.Equal(new Vector3(x, y, z), PlaceOf(layer));
    }

    [Fact]
    public void Layers_may_turn_instead()
    {
        Gyroscope.Simulated = static () => (Quaternion.Identity, Vector3.UnitY);
        var layer = Layer(0f);
        new GameObject("card").Add<Card3DGyroAcceleration>(made =>
            (made.targetList, made.speedList, made.borderList, made.setUp) = ([layer], [50f], [30f], new() { sensitivity = 1f, maxYspeed = 1f }));
        Step(1f);
        Assert.Equal((Vector3.Zero, 10f), (PlaceOf(layer), MathF.Round(layer.Transform.Euler.X, 3)));
    }

    [Fact]
    public void A_still_device_lets_the_layers_glide_back()
    {
        var rate = Vector3.UnitY;
        Gyroscope.Simulated = () => (Quaternion.Identity, rate);
        var layer = Layer(0f);
        new GameObject("card").Add<Card3DGyroAcceleration>(made =>
        {
            (made.motionMode, made.targetList, made.speedList, made.borderList) = (Card3DLayers.MotionMode.Position, [layer, Layer(3f)], [50f], [10f]);
            (made.setUp, made.traceBackSpeed, made.stayTime) = (new() { sensitivity = 10f, maxYspeed = 1f }, Curve.Constant(2f), 1f);
        });
        Assert.Equal(["The Count of GameObjects and Their Speed Should be Identical!"], Errors);
        Step(0.1f, 2);
        Assert.Equal(10f, PlaceOf(layer).X);
        rate = Vector3.Zero;
        Step(0.25f, 6);
        Assert.InRange(PlaceOf(layer).X, 2f, 8f);
        Step(0.25f, 20);
        Assert.InRange(PlaceOf(layer).X, 0f, 0.4f);
    }
}
