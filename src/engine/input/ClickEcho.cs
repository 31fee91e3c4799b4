using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Trelm.Engine;

/// <summary>
/// Lets X11 tell each click once. It does so twice, for the mouse and for the pointer that the mouse moves, and only the second waits
/// while a window manager looks at the click: a quick tap would be over by then and count again.
/// </summary>
static unsafe class ClickEcho
{
    const int InputEvent = 35, ButtonPress = 4, ButtonRelease = 5;

    /// <summary>Those behind it are the wheel, which is heard from the mouse alone.</summary>
    const int LastButton = 3;

    public static void Silence() => SDL_SetX11EventHook(&IsHeard, 0);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDL.SDLBool IsHeard(nint data, nint happened)
    {
        var told = (XEvent*)happened;
        if (told->Type != InputEvent || told->Kind is not (ButtonPress or ButtonRelease) || told->Details == null) return true;
        return told->Details->Device != told->Details->Source || told->Details->Button > LastButton;
    }

    /// <summary>An input event as it arrives, and its details, which begin alike.</summary>
    [StructLayout(LayoutKind.Explicit)]
    struct XEvent
    {
        [FieldOffset(0)] public int Type;
        [FieldOffset(36)] public int Kind;
        [FieldOffset(48)] public XEvent* Details;
        [FieldOffset(48)] public int Device;
        [FieldOffset(52)] public int Source;
        [FieldOffset(56)] public int Button;
    }
}
