using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Trelm.Engine;

/// <summary>
/// Removes the duplicates of mouse clicks on X11, the window system of many Linux desktops. X11 reports each click twice: for the mouse
/// itself, and for the pointer that the mouse moves. The second event can come so late that a quick tap is already over, and would count as
/// another tap. So only the events of the pointer are kept.
/// </summary>
static unsafe class DuplicateClickFilter
{
    /// <summary>Values by which X11 marks the events of input devices, and among these the clicks.</summary>
    const int InputEvent = 35, ButtonPress = 4, ButtonRelease = 5;

    /// <summary>
    /// The last real mouse button. Higher numbers are the wheel, which SDL only reads from the events of the mouse itself.
    /// </summary>
    const int LastButton = 3;

    /// <summary>Filters all X11 events from now on. On other systems, this has no effect.</summary>
    public static void Install() => SDL_SetX11EventHook(&IsAccepted, 0);

    /// <summary>Called by SDL for each X11 event. Returns false for an event that SDL has to ignore.</summary>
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
