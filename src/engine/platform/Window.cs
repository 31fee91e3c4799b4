using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Trelm.Engine;

/// <summary>The native window, or an off-screen surface in its place, with the OpenGL context that the engine draws with.</summary>
public sealed unsafe class Window : IDisposable
{
    internal delegate void EventHandler(in SDL_Event happened);

    const int CoreProfile = 1, DebugContext = 1, ForwardCompatible = 2;

    SDL_GLContextState* context;

    Window(string title, int width, int height, bool offScreen, bool debug)
    {
        IsOffScreen = offScreen;
        if (offScreen) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO | SDL_InitFlags.SDL_INIT_EVENTS))
            throw new HostException($"No display was found ({SDL_GetError()}). Start with --offscreen to run without a window.");

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 4);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 1);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, CoreProfile);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, ForwardCompatible | (debug ? DebugContext : 0));
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 24);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DOUBLEBUFFER, 1);

        Handle = CreateNative(title, width, height);
        context = Handle == null ? null : CreateContext();
        if (context == null)
        {
            var reason = SDL_GetError();
            Dispose();
            throw new HostException($"The graphics driver offers no OpenGL 4.1 ({reason}). "
                + "Update the driver; on Debian without a graphics card install libgl1, libegl1 and libgl1-mesa-dri.");
        }
        HandleLostDisplay();
        SDL_GL_SetSwapInterval(0);
        // SDL keeps the screen on by default. Apply the setting of the program instead.
        KeepsAwake = App.SleepTimeout == App.NeverSleep;
        Measure();
    }

    /// <summary>The open window, or null in a run without one.</summary>
    public static Window? Main { get; private set; }

    /// <summary>Raised for every event of the system. The input classes read them.</summary>
    internal event EventHandler? Happened;

    /// <summary>Raised when the size in pixels has changed.</summary>
    public event Action? Resized;

    internal SDL_Window* Handle { get; private set; }

    public bool IsOffScreen { get; }

    /// <summary>Width of the picture in pixels. On a dense screen, one window unit has more than one pixel.</summary>
    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>Number of pixels per window unit. SDL reports mouse positions in window units.</summary>
    public float PixelDensity => SDL_GetWindowPixelDensity(Handle);

    /// <summary>Refreshes of the screen per second, or 0 when the system does not say.</summary>
    public float RefreshRate
    {
        get
        {
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(Handle));
            return mode == null ? 0f : mode->refresh_rate;
        }
    }

    /// <summary>True when the user or the system has asked the program to end.</summary>
    public bool CloseRequested { get; private set; }

    public bool HasFocus { get; private set; } = true;

    /// <summary>True when the window is minimised, hidden or covered, so that nobody would see what is drawn.</summary>
    public bool IsHidden
    {
        get
        {
            const SDL_WindowFlags hidden =
                SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_OCCLUDED;
            return (SDL_GetWindowFlags(Handle) & hidden) != 0;
        }
    }

    /// <summary>Number of screen refreshes per frame, or 0 to show frames without waiting for the screen.</summary>
    public int SwapInterval
    {
        set => SDL_GL_SetSwapInterval(value);
    }

    /// <summary>True to keep the screen on and unlocked while nobody uses the device.</summary>
    public bool KeepsAwake
    {
        set
        {
            if (value) SDL_DisableScreenSaver();
            else SDL_EnableScreenSaver();
        }
    }

    /// <summary>The text that was copied last, in any program.</summary>
    public string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    /// <param name="debug">True to let the driver check every OpenGL call and log the errors.</param>
    public static Window Open(string title, int width, int height, bool debug = false) => Create(title, width, height, false, debug);

    /// <summary>Opens an off-screen surface, which needs no display. Tests can still push events into the event queue of SDL.</summary>
    public static Window OpenOffScreen(int width, int height, bool debug = false) => Create("", width, height, true, debug);

    public void Resize(int width, int height)
    {
        if (IsOffScreen)
        {
            // An off-screen surface cannot change its size, so create another one and move the context to it.
            var oldSurface = Handle;
            Handle = CreateNative("", width, height);
            SDL_GL_MakeCurrent(Handle, context);
            SDL_DestroyWindow(oldSurface);
        }
        else
        {
            SDL_SetWindowSize(Handle, (int)(width / PixelDensity), (int)(height / PixelDensity));
            SDL_SyncWindow(Handle);
        }
        Measure();
    }

    /// <summary>Handles all events since the last frame.</summary>
    public void PumpEvents()
    {
        SDL_Event happened;
        while (SDL_PollEvent(&happened))
        {
            switch ((SDL_EventType)happened.type)
            {
                case SDL_EventType.SDL_EVENT_QUIT: CloseRequested = true; break;
                case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED: Measure(); break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED: HasFocus = true; break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST: HasFocus = false; break;
            }
            Happened?.Invoke(in happened);
        }
    }

    /// <summary>Shows the finished picture on the screen.</summary>
    public void Present() => SDL_GL_SwapWindow(Handle);

    /// <summary>Gives the OpenGL context to the calling thread, which can then draw. Only one thread can have it at a time.</summary>
    public void Claim()
    {
        SDL_GL_MakeCurrent(Handle, context);
        CanDraw = true;
    }

    /// <summary>Releases the OpenGL context, so that another thread can claim it.</summary>
    public void Yield()
    {
        SDL_GL_MakeCurrent(Handle, null);
        CanDraw = false;
    }

    /// <summary>True when a window is open and some thread has its OpenGL context.</summary>
    internal static bool CanDraw { get; private set; }

    /// <summary>
    /// Returns the address of an OpenGL function by its name. Benchmarks replace functions that only a graphics card runs fast.
    /// </summary>
    internal static Func<string, nint> Function { get; set; } = static name => SDL_GL_GetProcAddress(name);

    public void Dispose()
    {
        if (Main == this) Main = null;
        CanDraw = false;
        if (context != null) SDL_GL_DestroyContext(context);
        if (Handle != null) SDL_DestroyWindow(Handle);
        context = null;
        Handle = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    static SDL_Window* CreateNative(string title, int width, int height) => SDL_CreateWindow(title, width, height,
        SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);

    /// <summary>Creates an OpenGL context. If the driver supports it, the context reports resets of the graphics card.</summary>
    SDL_GLContextState* CreateContext()
    {
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_RESET_NOTIFICATION, 1);
        var contextWithReports = SDL_GL_CreateContext(Handle);
        if (contextWithReports != null) return contextWithReports;
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_RESET_NOTIFICATION, 0);
        return SDL_GL_CreateContext(Handle);
    }

    static Window Create(string title, int width, int height, bool offScreen, bool debug)
    {
        if (Main is not null) throw new InvalidOperationException("The window is open already: there is one in a run.");
        Main = new(title, width, height, offScreen, debug);
        CanDraw = true;
        return Main;
    }

    /// <summary>
    /// Lets the game quit in order when the X11 display disappears first, as it does when the user logs off. By default, the X11 library
    /// would then end the process at once. Now it does so only when the window closes.
    /// </summary>
    void HandleLostDisplay()
    {
        var display = SDL_GetPointerProperty(SDL_GetWindowProperties(Handle), SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        if (display == 0 || !NativeLibrary.TryLoad("libX11.so.6", out var library)) return;
        // The library calls the first handler when the display is lost. When it returns, the second one is called, which by default ends
        // the process.
        if (!NativeLibrary.TryGetExport(library, "XSetIOErrorHandler", out var setLossHandler)) return;
        if (!NativeLibrary.TryGetExport(library, "XSetIOErrorExitHandler", out var setExitHandler)) return;
        ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<nint, int>, nint>)setLossHandler)(&OnDisplayLost);
        ((delegate* unmanaged[Cdecl]<nint, delegate* unmanaged[Cdecl]<nint, nint, void>, nint, void>)setExitHandler)(
            display, &IgnoreExit, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int OnDisplayLost(nint display)
    {
        App.Quit();
        return 0;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void IgnoreExit(nint display, nint data) { }

    void Measure()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(Handle, &width, &height);
        if (width == Width && height == Height) return;
        Width = width;
        Height = height;
        Resized?.Invoke();
    }
}
