using SDL;
using static SDL.SDL3;

namespace Trelm.Engine.Tests;

public class WindowInputTests : DrawingTest
{
    static WindowInput? input;

    public WindowInputTests() => input ??= new(Window.Main!);

    /// <summary>Queues an event, as if it came from the window.</summary>
    static unsafe void Push(SDL_EventType type, SDL_Event happened)
    {
        happened.type = (uint)type;
        SDL_PushEvent(&happened);
    }

    static SDL_Event Button(SDLButton button, float x, float y) => new() { button = new() { button = (byte)button, x = x, y = y } };

    /// <summary>Returns an event of a finger. Its position is in shares of the window from 0 to 1.</summary>
    static SDL_Event Finger(ulong id, float x) => new() { tfinger = new() { fingerID = (SDL_FingerID)id, x = x, y = 0.5f } };

    /// <summary>Runs a frame with the queued events, and returns its touches.</summary>
    static List<Touch> Step()
    {
        Window.Main!.PumpEvents();
        GameLoop.Step();
        return [.. Enumerable.Range(0, Input.TouchCount).Select(Input.GetTouch)];
    }

    [Fact]
    public void Left_mouse_button_is_reported_as_a_touch_in_pixels_from_the_bottom_left()
    {
        Push(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, Button(SDLButton.SDL_BUTTON_LEFT, 10f, 16f));
        Assert.Equal([new(0, TouchPhase.Began, new(10f, Height - 16f), default)], Step());
        var motion = new SDL_MouseMotionEvent { x = 14f, y = 16f, state = SDL_MouseButtonFlags.SDL_BUTTON_LMASK };
        Push(SDL_EventType.SDL_EVENT_MOUSE_MOTION, new() { motion = motion });
        Assert.Equal([new(0, TouchPhase.Moved, new(14f, Height - 16f), new(4f, 0f))], Step());
        Push(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, Button(SDLButton.SDL_BUTTON_LEFT, 14f, 16f));
        Assert.Equal(TouchPhase.Ended, Step()[0].Phase);
        Assert.Empty(Step());
    }

    [Fact]
    public void Each_finger_gets_the_lowest_free_touch_number()
    {
        // The system has numbers of its own for the fingers: 77, 78 and 79.
        Push(SDL_EventType.SDL_EVENT_FINGER_DOWN, Finger(77, 0.25f));
        Push(SDL_EventType.SDL_EVENT_FINGER_DOWN, Finger(78, 0.75f));
        Assert.Equal([(0, Width * 0.25f), (1, Width * 0.75f)], Step().Select(touch => (touch.Id, touch.Position.X)));
        // The first finger leaves the screen, so the next one gets its number 0.
        Push(SDL_EventType.SDL_EVENT_FINGER_UP, Finger(77, 0.25f));
        Step();
        Push(SDL_EventType.SDL_EVENT_FINGER_DOWN, Finger(79, 0.5f));
        Assert.Equal([(0, Width * 0.5f), (1, Width * 0.75f)], Step().Select(touch => (touch.Id, touch.Position.X)).Order());
        Push(SDL_EventType.SDL_EVENT_FINGER_UP, Finger(78, 0.75f));
        Push(SDL_EventType.SDL_EVENT_FINGER_UP, Finger(79, 0.5f));
        Step();
        Assert.Empty(Step());
    }

    [Fact]
    public void Touch_that_the_system_cancels_ends_and_frees_its_number()
    {
        Push(SDL_EventType.SDL_EVENT_FINGER_DOWN, Finger(77, 0.25f));
        Step();
        Push(SDL_EventType.SDL_EVENT_FINGER_CANCELED, Finger(77, 0.25f));
        Assert.Equal([(0, TouchPhase.Canceled)], Step().Select(touch => (touch.Id, touch.Phase)));
        Push(SDL_EventType.SDL_EVENT_FINGER_DOWN, Finger(78, 0.25f));
        Assert.Equal([(0, TouchPhase.Began)], Step().Select(touch => (touch.Id, touch.Phase)));
        Push(SDL_EventType.SDL_EVENT_FINGER_UP, Finger(78, 0.25f));
        Step();
        Assert.Empty(Step());
    }

    [Fact]
    public void Wheel_events_also_update_the_position_of_the_mouse()
    {
        Push(SDL_EventType.SDL_EVENT_MOUSE_WHEEL, new() { wheel = new() { y = 2f, mouse_x = 64f, mouse_y = 40f } });
        Step();
        Assert.Equal((new Vector2(64f, Height - 40f), 2f), (Input.Pointer, Input.ScrollWheel));
    }

    [Fact]
    public void Wheel_with_Control_simulates_a_pinch_around_the_mouse()
    {
        SDL_SetModState(SDL_Keymod.SDL_KMOD_LCTRL);
        Push(SDL_EventType.SDL_EVENT_MOUSE_WHEEL, new() { wheel = new() { y = 1f, mouse_x = 64f, mouse_y = 48f } });
        // Two simulated fingers touch the screen at both sides of the mouse, and move apart in the next frame.
        var began = Step();
        var spread = Step();
        SDL_SetModState(SDL_Keymod.SDL_KMOD_NONE);
        Assert.Equal(2, began.Count);
        Assert.Equal(64f, (spread[0].Position.X + spread[1].Position.X) / 2f, 3);
        Assert.True(spread[1].Position.X - spread[0].Position.X > began[1].Position.X - began[0].Position.X);
        // The simulated fingers leave the screen a moment after the last turn of the wheel.
        var end = Clock.RealTime + 5f;
        var last = spread;
        while (Input.TouchCount > 0 && Clock.RealTime < end)
            if (Step() is [_, ..] touches) last = touches;
        Assert.Equal(0, Input.TouchCount);
        // The touches are cancelled, so they do not click on anything.
        Assert.All(last, static touch => Assert.Equal(TouchPhase.Canceled, touch.Phase));
    }
}
