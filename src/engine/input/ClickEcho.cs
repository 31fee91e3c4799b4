using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Trelm.Engine;

/// <summary>
/// Removes the duplicates of mouse clicks on X11. It reports each click twice: for the mouse itself, and for the pointer that the mouse
/// moves. The pointer's event can come late, because the window manager may handle the click first. A quick tap would be over by then and
/// count as a second one. So only the pointer's events are kept.
/// </summary>
static unsafe class ClickEcho
{
    const int InputEvent = 35, ButtonPress = 4, ButtonRelease = 5;

    /// <summary>
    /// The last real mouse button. Higher numbers are the wheel, which SDL only reads from the events of the mouse itself.
    /// </summary>
    const int LastButton = 3;

    public static void Silence() => SDL_SetX11EventHook(&IsAccepted, 0);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDL.SDLBool IsAccepted(nint data, nint happened)
    {
        var xEvent = (XEvent*)happened;
        var isClick = xEvent->Type == InputEvent && xEvent->Kind is (ButtonPress or ButtonRelease) && xEvent->Details != null;
        if (!isClick) return true;
        // The mouse is the source of its own events, and of those of the pointer that it moves.
        var isFromPointer = xEvent->Details->Device != xEvent->Details->Source;
        var isWheel = xEvent->Details->Button > LastButton;
        return isFromPointer || isWheel;
    }

    /// <summary>
    /// Two native structs in one, because their first fields are the same: the event, which has only <see cref="Details"/>, and the details
    /// that it points to, which have the other fields.
    /// </summary>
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
