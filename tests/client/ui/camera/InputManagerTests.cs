using Trelm.Map;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Touches: what scripts read of them, zooming with two fingers, and buttons that are held down.</summary>
public sealed class InputManagerTests : RunTest
{
    /// <summary>Runs a frame in which these input events arrive.</summary>
    static void Feed(params InputEvent[] events)
    {
        foreach (var inputEvent in events) Input.Feed(inputEvent);
        GameLoop.Step();
    }

    [Fact]
    public void Touch_state_distinguishes_one_finger_from_several()
    {
        const int NoFinger = 0, NewFinger = 1, MovingOrResting = 2, Lifted = 3, SeveralFingers = 4;
        Assert.Equal(NoFinger, InputManager.GetTouchState());
        Feed(InputEvent.TouchDown(1, new(100f, 100f)));
        Assert.Equal((NewFinger, new Vector3(100f, 100f, 0f)), (InputManager.GetTouchState(), InputManager.GetTouchPos()));
        Feed();
        Assert.Equal(MovingOrResting, InputManager.GetTouchState());

        // A second finger moves 100 pixels away from the first one. Each pixel counts as a zoom of 0.001, and the focus of the zoom is in
        // the middle between the fingers.
        Feed(InputEvent.TouchDown(2, new(200f, 100f)));
        Feed(InputEvent.TouchMove(2, new(300f, 100f)));
        Assert.Equal((SeveralFingers, new Vector3(200f, 100f, 0f)), (InputManager.GetTouchState(), InputManager.GetZoomFocus()));
        Assert.Equal(100 * 0.001f, InputManager.GetZoomAmount(), 0.0001f);

        // Both fingers are lifted. In the frame after that, no finger is left.
        Feed(InputEvent.TouchUp(1, new(100f, 100f)), InputEvent.TouchUp(2, new(300f, 100f)));
        Feed();
        Assert.Equal((NoFinger, 0f), (InputManager.GetTouchState(), InputManager.GetZoomAmount()));

        // In the frame in which a single finger is lifted, it has a state of its own.
        Feed(InputEvent.TouchDown(1, default));
        Feed(InputEvent.TouchUp(1, default));
        Assert.Equal(Lifted, InputManager.GetTouchState());
    }

    [Fact]
    public void Pinch_zooms_in_steps_and_lifting_a_finger_does_not_zoom()
    {
        var camera = new GameObject("camera").Add<Camera>(camera => camera.IsMain = true);
        camera.Transform.Position = new(0f, 50f, 0f);
        new GameObject("zoom").Add<CameraZoomConfig>(static zoom =>
        {
            zoom.cameraMinHeight = 10f;
            zoom.cameraMaxHeight = 100f;
        });
        camera.Object.Add<CameraController>();
        Feed(InputEvent.TouchDown(1, new(100f, 100f)), InputEvent.TouchDown(2, new(200f, 100f)));

        // The fingers move 20 pixels apart, and then 31. The camera zooms only when the distance has changed by more than 30 pixels. Each
        // pixel then lowers it by 0.01.
        Feed(InputEvent.TouchMove(2, new(200f + 20f, 100f)));
        Assert.Equal(50f, camera.Transform.Position.Y);
        Feed(InputEvent.TouchMove(2, new(200f + 31f, 100f)));
        Assert.Equal(50f - 31 * 0.01f, camera.Transform.Position.Y, 0.001f);

        // The second finger is lifted, which must not move the camera.
        var heightAfterPinch = camera.Transform.Position.Y;
        Feed(InputEvent.TouchUp(2, new(231f, 100f)));
        Feed();
        Feed();
        Assert.Equal(new(0f, heightAfterPinch, 0f), camera.Transform.Position);

        // The remaining finger drags the view to the right, so the camera moves to the left. This is towards a lower z, because the camera
        // of the game looks along the negative x axis.
        Feed(InputEvent.TouchMove(1, new(150f, 100f)));
        Assert.True(camera.Transform.Position.Z < 0f);
    }

    [Fact]
    public void Held_button_repeats_its_click_faster_and_faster()
    {
        Clock.Stepped = true;
        var button = new GameObject("button");
        var clicks = new List<float>();
        UIEventListener.Get(button).onClick += _ => clicks.Add(Clock.GameTime);
        button.Add<LongPressedButton>();
        // The first interval is 0.3 seconds long. Each interval is then multiplied by 1 minus its length, so the next ones are 0.21, 0.17
        // and 0.14 seconds long. The button is held for 0.75 seconds, so there is time for three clicks. No click follows after the
        // release.
        MethodCalls.Notify(button, "OnPress", true);
        for (var i = 0; i < 75; i++) GameLoop.Step(0.01f);
        MethodCalls.Notify(button, "OnPress", false);
        for (var i = 0; i < 50; i++) GameLoop.Step(0.01f);
        Assert.Equal(3, clicks.Count);
        Assert.True(clicks[2] - clicks[1] < clicks[1] - clicks[0]);
    }
}
