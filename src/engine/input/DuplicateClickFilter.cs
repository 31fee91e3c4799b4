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

    /// <summary>Number of the last real mouse button. Higher numbers are the directions of the wheel.</summary>
    const int LastButton = 3;

    /// <summary>Filters all X11 events from now on. On other systems, this has no effect.</summary>
    public static void Install() => SDL_SetX11EventHook(&IsAccepted, 0);

    /// <summary>Called by SDL for each X11 event. Returns false for an event that SDL has to ignore.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDL.SDLBool IsAccepted(nint data, nint happened)
    {
        var xEvent = (XEvent*)happened;
        var isClick = xEvent->Type == InputEvent && xEvent->Kind is (ButtonPress or ButtonRelease) && xEvent->Click != null;
        if (!isClick) return true;
        // X11 reports each click twice: once for the mouse, and once for the pointer that the mouse moves. Keep the event of the pointer,
        // and drop that of the mouse, whose device and source are the same.
        var isFromPointer = xEvent->Click->Device != xEvent->Click->Source;
        // SDL reads the wheel from the events of the mouse, so keep all events of the wheel.
        var isWheel = xEvent->Click->Button > LastButton;
        return isFromPointer || isWheel;
    }

    /// <summary>An event of X11. The fields that are not needed are left out.</summary>
    [StructLayout(LayoutKind.Explicit)]
    struct XEvent
    {
        [FieldOffset(0)] public int Type;

        /// <summary>For an event of an input device, what the device has done.</summary>
        [FieldOffset(36)] public int Kind;

        /// <summary>For a click, its details.</summary>
        [FieldOffset(48)] public XClick* Click;
    }

    /// <summary>The details of a click: the device that reports it, the device that caused it, and the number of the button.</summary>
    [StructLayout(LayoutKind.Explicit)]
    struct XClick
    {
        [FieldOffset(48)] public int Device;
        [FieldOffset(52)] public int Source;
        [FieldOffset(56)] public int Button;
    }
}
