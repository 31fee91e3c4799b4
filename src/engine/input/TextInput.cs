using SDL;
using static SDL.SDL3;

namespace Trelm.Engine;

/// <summary>
/// Switches text input on and off. Only while it is on can the on-screen keyboard of a phone and the suggestions of an input method appear.
/// </summary>
public static unsafe class TextInput
{
    static TextInput() => App.RunEnded += Stop;

    public static bool IsActive { get; private set; }

    /// <summary>Switches text input on for a text field.</summary>
    /// <param name="area">
    /// Area of the text field in pixels from the bottom left. The suggestions of an input method do not cover it.
    /// </param>
    public static void Start(Rect area)
    {
        IsActive = true;
        if (Window.Main is not { } window) return;
        var density = window.PixelDensity;
        // SDL counts in window units from the top left.
        var windowArea = new SDL_Rect
        {
            x = (int)(area.X / density),
            y = (int)((window.Height - area.Top) / density),
            w = (int)(area.Width / density),
            h = (int)(area.Height / density),
        };
        SDL_SetTextInputArea(window.Handle, &windowArea, cursor: 0);
        SDL_StartTextInput(window.Handle);
    }

    public static void Stop()
    {
        IsActive = false;
        if (Window.Main is { } window) SDL_StopTextInput(window.Handle);
    }
}
