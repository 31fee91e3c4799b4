using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Trelm.Engine;

/// <summary>
/// Turns the events of a window into input events. The left mouse button is touch 0, and the wheel together with Control makes a pinch of
/// two fingers.
/// </summary>
public sealed unsafe class WindowInput
{
    /// <summary>Number of the touch that stands for the left mouse button.</summary>
    const int MouseTouch = 0;

    readonly Window window;
    readonly WheelPinch pinch = new();

    /// <summary>The system's id of each finger on the screen, by its touch number. Free numbers have the default id.</summary>
    readonly List<SDL_FingerID> fingerIds = [];

    /// <summary>Passes all input of a window to <see cref="Input"/> from now on.</summary>
    public WindowInput(Window window)
    {
        this.window = window;
        // Receive only touches from fingers and only mouse events from the mouse. By default, each would also be reported as the other.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0"u8);
        // Let the click that brings the user back to this window also press the button under the mouse.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        DuplicateClickFilter.Install();
        window.EventReceived += HandleEvent;
    }

    /// <summary>Passes an event of the window to <see cref="Input"/>.</summary>
    void HandleEvent(in SDL_Event happened)
    {
        var type = (SDL_EventType)happened.type;
        switch (type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                var moved = FromWindow(happened.motion.x, happened.motion.y);
                Input.Feed(InputEvent.Pointer(moved));
                var isLeftButtonDown = (happened.motion.state & SDL_MouseButtonFlags.SDL_BUTTON_LMASK) != 0;
                if (isLeftButtonDown) Input.Feed(InputEvent.TouchMove(MouseTouch, moved));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when happened.button.Button == SDLButton.SDL_BUTTON_LEFT:
                // One of the simulated fingers of a pinch has the same touch number, so end the pinch first.
                pinch.End();
                Input.Feed(InputEvent.TouchDown(MouseTouch, FromWindow(happened.button.x, happened.button.y)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when happened.button.Button == SDLButton.SDL_BUTTON_LEFT:
                Input.Feed(InputEvent.TouchUp(MouseTouch, FromWindow(happened.button.x, happened.button.y)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when happened.button.Button == SDLButton.SDL_BUTTON_RIGHT:
                Input.Feed(InputEvent.KeyDown(Key.RightButton));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when happened.button.Button == SDLButton.SDL_BUTTON_RIGHT:
                Input.Feed(InputEvent.KeyUp(Key.RightButton));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                var point = FromWindow(happened.wheel.mouse_x, happened.wheel.mouse_y);
                if ((SDL_GetModState() & SDL_Keymod.SDL_KMOD_CTRL) != 0) pinch.Turn(point, happened.wheel.y);
                else
                {
                    // Update the position too, because the window may have moved under a resting mouse.
                    Input.Feed(InputEvent.Pointer(point));
                    Input.Feed(InputEvent.Scroll(happened.wheel.y));
                }
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN or SDL_EventType.SDL_EVENT_FINGER_MOTION
                or SDL_EventType.SDL_EVENT_FINGER_UP or SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                HandleFinger(type, happened.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when KeyOf(happened.key.scancode) is var key and not Key.None:
                Input.Feed(InputEvent.KeyDown(key));
                break;
            case SDL_EventType.SDL_EVENT_KEY_UP when KeyOf(happened.key.scancode) is var key and not Key.None:
                Input.Feed(InputEvent.KeyUp(key));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                Input.Feed(InputEvent.Text(Marshal.PtrToStringUTF8((nint)happened.text.text) ?? ""));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                Input.Feed(InputEvent.Composition(Marshal.PtrToStringUTF8((nint)happened.edit.text) ?? "", happened.edit.start));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST: Input.Release(); break;
        }
    }

    /// <summary>Passes an event of a finger on a touch screen to <see cref="Input"/>.</summary>
    void HandleFinger(SDL_EventType type, in SDL_TouchFingerEvent finger)
    {
        var touchId = TouchIdOf(finger.fingerID);
        switch (type)
        {
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                Input.Feed(InputEvent.TouchDown(touchId, PositionOf(finger)));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                Input.Feed(InputEvent.TouchMove(touchId, PositionOf(finger)));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                Input.Feed(InputEvent.TouchUp(touchId, PositionOf(finger)));
                // The next finger can get this number.
                fingerIds[touchId] = default;
                break;
            // The touch ends without a click, because the system uses the finger for a gesture of its own.
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                Input.Feed(InputEvent.TouchCancel(touchId));
                fingerIds[touchId] = default;
                break;
        }
    }

    /// <summary>Converts a position from window units from the top left to pixels from the bottom left.</summary>
    Vector2 FromWindow(float x, float y) => new(x * window.PixelDensity, window.Height - y * window.PixelDensity);

    /// <summary>
    /// Converts the position of a finger, which SDL gives as shares of the window from the top left, to pixels from the bottom left.
    /// </summary>
    Vector2 PositionOf(in SDL_TouchFingerEvent finger) => new(finger.x * window.Width, (1f - finger.y) * window.Height);

    /// <summary>
    /// Returns the touch number of a finger. A new finger gets the lowest free number and keeps it until it leaves the screen.
    /// </summary>
    int TouchIdOf(SDL_FingerID finger)
    {
        var number = fingerIds.IndexOf(finger);
        if (number >= 0) return number;
        // Free numbers have the default id.
        number = fingerIds.IndexOf(default);
        if (number < 0)
        {
            number = fingerIds.Count;
            fingerIds.Add(finger);
        }
        fingerIds[number] = finger;
        return number;
    }

    /// <summary>Returns the key at a position of the keyboard, or <see cref="Key.None"/> for keys that the game does not use.</summary>
    static Key KeyOf(SDL_Scancode code) => code switch
    {
        >= SDL_Scancode.SDL_SCANCODE_A and <= SDL_Scancode.SDL_SCANCODE_Z => Key.A + (code - SDL_Scancode.SDL_SCANCODE_A),
        >= SDL_Scancode.SDL_SCANCODE_1 and <= SDL_Scancode.SDL_SCANCODE_0 => Key.Digit1 + (code - SDL_Scancode.SDL_SCANCODE_1),
        >= SDL_Scancode.SDL_SCANCODE_F1 and <= SDL_Scancode.SDL_SCANCODE_F12 => Key.F1 + (code - SDL_Scancode.SDL_SCANCODE_F1),
        SDL_Scancode.SDL_SCANCODE_RETURN or SDL_Scancode.SDL_SCANCODE_KP_ENTER => Key.Return,
        SDL_Scancode.SDL_SCANCODE_ESCAPE or SDL_Scancode.SDL_SCANCODE_AC_BACK => Key.Escape,
        SDL_Scancode.SDL_SCANCODE_BACKSPACE => Key.Backspace,
        SDL_Scancode.SDL_SCANCODE_TAB => Key.Tab,
        SDL_Scancode.SDL_SCANCODE_SPACE => Key.Space,
        SDL_Scancode.SDL_SCANCODE_INSERT => Key.Insert,
        SDL_Scancode.SDL_SCANCODE_DELETE => Key.Delete,
        SDL_Scancode.SDL_SCANCODE_HOME => Key.Home,
        SDL_Scancode.SDL_SCANCODE_END => Key.End,
        SDL_Scancode.SDL_SCANCODE_PAGEUP => Key.PageUp,
        SDL_Scancode.SDL_SCANCODE_PAGEDOWN => Key.PageDown,
        SDL_Scancode.SDL_SCANCODE_LEFT => Key.Left,
        SDL_Scancode.SDL_SCANCODE_RIGHT => Key.Right,
        SDL_Scancode.SDL_SCANCODE_UP => Key.Up,
        SDL_Scancode.SDL_SCANCODE_DOWN => Key.Down,
        SDL_Scancode.SDL_SCANCODE_LCTRL or SDL_Scancode.SDL_SCANCODE_RCTRL => Key.Control,
        SDL_Scancode.SDL_SCANCODE_LSHIFT or SDL_Scancode.SDL_SCANCODE_RSHIFT => Key.Shift,
        SDL_Scancode.SDL_SCANCODE_LALT or SDL_Scancode.SDL_SCANCODE_RALT => Key.Alt,
        SDL_Scancode.SDL_SCANCODE_GRAVE => Key.BackQuote,
        _ => Key.None,
    };
}
