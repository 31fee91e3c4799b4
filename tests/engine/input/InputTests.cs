namespace Trelm.Engine.Tests;

public class InputTests : RunTest
{
    [Fact]
    public void Tap_within_one_frame_begins_and_ends_in_successive_frames()
    {
        Input.Feed(InputEvent.TouchDown(0, new(10f, 10f)));
        Input.Feed(InputEvent.TouchMove(0, new(12f, 10f)));
        Input.Feed(InputEvent.TouchUp(0, new(13f, 10f)));
        Input.Feed(InputEvent.TouchDown(0, new(50f, 50f)));
        Assert.Equal(0, Input.TouchCount);
        // The events take effect in the next frames: first the tap, and then the new touch at another place.
        var phases = new List<(TouchPhase, float)>();
        for (var i = 0; i < 5; i++)
        {
            GameLoop.Step();
            phases.Add((Input.GetTouch(0).Phase, Input.GetTouch(0).Position.X));
        }
        Assert.Equal(
            [
                (TouchPhase.Began, 10f),
                (TouchPhase.Ended, 13f),
                (TouchPhase.Began, 50f),
                (TouchPhase.Stationary, 50f),
                (TouchPhase.Stationary, 50f),
            ],
            phases);
    }

    [Fact]
    public void Text_and_keys_that_are_typed_within_one_frame_keep_their_order()
    {
        var line = "";
        void Type(string text) => line += text;
        Input.TextEntered += Type;
        // "<" stands for Backspace.
        foreach (var key in "ab<c<de") Input.Feed(key == '<' ? InputEvent.KeyDown(Key.Backspace) : InputEvent.Text(key.ToString()));
        // The text after each Backspace waits for the next frame, so the letters arrive in three frames.
        for (var frame = 0; frame < 3; frame++)
        {
            GameLoop.Step();
            foreach (var _ in Input.PressedKeys) line = line[..^1];
        }
        Input.TextEntered -= Type;
        Assert.Equal("ade", line);
    }

    [Fact]
    public void Event_is_not_repeated_when_its_handler_throws_an_exception()
    {
        var callCount = 0;
        void Fail(string text)
        {
            callCount++;
            throw new InvalidOperationException("broken on purpose");
        }
        Input.TextEntered += Fail;
        Input.Feed(InputEvent.Text("a"));
        Input.Feed(InputEvent.Scroll(1f));
        // The event after the faulty one still takes effect.
        GameLoop.Step();
        Assert.Equal(1f, Input.ScrollWheel);
        GameLoop.Step();
        Input.TextEntered -= Fail;
        Assert.Equal(1, callCount);
    }

    [Fact]
    public void Key_presses_and_wheel_movements_last_for_one_frame()
    {
        Input.Feed(InputEvent.KeyDown(Key.Escape));
        Input.Feed(InputEvent.Scroll(1f));
        Input.Feed(InputEvent.Scroll(1f));
        GameLoop.Step();
        Assert.True(Input.BackPressed && Input.IsDown(Key.Escape));
        Assert.Equal(2f, Input.ScrollWheel);
        // The system repeats the event while the key is held. The repeats count as typing, but not as a new press.
        Input.Feed(InputEvent.KeyDown(Key.Escape));
        GameLoop.Step();
        Assert.True(Input.PressedKeys.Contains(Key.Escape) && !Input.BackPressed);
        Input.Feed(InputEvent.KeyUp(Key.Escape));
        GameLoop.Step();
        Assert.False(Input.BackPressed);
        // A key still counts as down in the frame in which it is released.
        Assert.True(Input.WasReleased(Key.Escape) && Input.IsDown(Key.Escape));
        Assert.Equal(0f, Input.ScrollWheel);
        GameLoop.Step();
        Assert.False(Input.IsDown(Key.Escape));
    }
}
