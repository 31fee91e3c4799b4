using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Trelm.Engine;

/// <summary>
/// The native window with the OpenGL context that draws into it. Without a display, an off-screen surface takes the place of the window.
/// </summary>
public sealed unsafe class Window : IDisposable
{
    internal delegate void EventHandler(in SDL_Event happened);

    /// <summary>Values of SDL for the profile and the flags of an OpenGL context.</summary>
    const int CoreProfile = 1, DebugContext = 1, ForwardCompatible = 2;

    SDL_GLContextState* context;

    /// <summary>
    /// Opens the window and creates its OpenGL context. Throws a <see cref="HostException"/> if the machine has no display or no suitable
    /// driver.
    /// </summary>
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

        if (!offScreen)
        {
            SDL_Rect space = default;
            SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &space);
            (width, height) = FitInto(space, width, height);
        }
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
        // Begin with the default of Screen.SwapInterval: frames don't wait for the screen.
        SDL_GL_SetSwapInterval(0);
        // SDL keeps the screen on by default. Apply the setting of the program instead.
        KeepsAwake = App.SleepTimeout == App.NeverSleep;
        Measure();
    }

    /// <summary>The open window, or null in a run without one.</summary>
    public static Window? Main { get; private set; }

    /// <summary>Raised for every event from the operating system. The input classes handle touches, keys and texts.</summary>
    internal event EventHandler? EventReceived;

    /// <summary>Raised when the size in pixels has changed.</summary>
    public event Action? Resized;

    /// <summary>The window of SDL.</summary>
    internal SDL_Window* Handle { get; private set; }

    public bool IsOffScreen { get; }

    /// <summary>Width of the picture in pixels. On a high-resolution screen, this is more than the width in window units.</summary>
    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>Number of pixels per window unit. SDL reports mouse positions and window sizes in window units.</summary>
    public float PixelDensity => SDL_GetWindowPixelDensity(Handle);

    /// <summary>Refreshes of the screen per second, or 0 if the system doesn't report this.</summary>
    public float RefreshRate
    {
        get
        {
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(Handle));
            return mode == null ? 0f : mode->refresh_rate;
        }
    }

    /// <summary>True if the user or the system has asked the program to end.</summary>
    public bool CloseRequested { get; private set; }

    public bool HasFocus { get; private set; } = true;

    /// <summary>True if the window is minimised, hidden or covered, so that drawing has no purpose.</summary>
    public bool IsHidden
    {
        get
        {
            const SDL_WindowFlags hidden =
                SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_OCCLUDED;
            return (SDL_GetWindowFlags(Handle) & hidden) != 0;
        }
    }

    /// <summary>Number of screen refreshes that each frame waits for. 0 shows frames without waiting.</summary>
    public int SwapInterval
    {
        set => SDL_GL_SetSwapInterval(value);
    }

    /// <summary>True to keep the screen on, even if the user doesn't touch the device.</summary>
    public bool KeepsAwake
    {
        set
        {
            if (value) SDL_DisableScreenSaver();
            else SDL_EnableScreenSaver();
        }
    }

    /// <summary>The text that the user copied last in any program.</summary>
    public string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    /// <summary>Opens the window of the program.</summary>
    /// <param name="debug">True to let the driver check every OpenGL call and log the errors.</param>
    public static Window Open(string title, int width, int height, bool debug = false) =>
        Create(title, width, height, offScreen: false, debug);

    /// <summary>
    /// Opens an off-screen surface instead of a window, for runs without a display. Tests can push events into SDL's event queue as usual.
    /// </summary>
    public static Window OpenOffScreen(int width, int height, bool debug = false) => Create("", width, height, offScreen: true, debug);

    /// <summary>Changes the size of the picture, which is given in pixels.</summary>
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
            EventReceived?.Invoke(in happened);
        }
    }

    /// <summary>Shows the finished picture on the screen.</summary>
    public void Present() => SDL_GL_SwapWindow(Handle);

    /// <summary>Makes the calling thread the one that can draw. Only one thread can have the OpenGL context at a time.</summary>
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

    /// <summary>True if a window is open and a thread has its OpenGL context.</summary>
    internal static bool CanDraw { get; private set; }

    /// <summary>
    /// Returns the address of an OpenGL function by its name. Benchmarks replace this, to skip functions that are only fast on a graphics
    /// card.
    /// </summary>
    internal static Func<string, nint> Function { get; set; } = static name => SDL_GL_GetProcAddress(name);

    /// <summary>Closes the window.</summary>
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

    /// <summary>Creates the window of SDL.</summary>
    static SDL_Window* CreateNative(string title, int width, int height) => SDL_CreateWindow(title, width, height,
        SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);

    /// <summary>
    /// Returns the size for a new window: the wanted size, or a smaller one with the same proportions if the screen has too little space.
    /// If the space is 0 by 0 because the system does not report it, returns the wanted size.
    /// </summary>
    internal static (int Width, int Height) FitInto(SDL_Rect space, int width, int height)
    {
        // The title bar needs some of the height, and SDL only knows how much when the window is open.
        const int titleBarHeight = 48;
        var scale = MathF.Min(1f, MathF.Min(space.w / (float)width, (space.h - titleBarHeight) / (float)height));
        return scale > 0f ? ((int)(width * scale), (int)(height * scale)) : (width, height);
    }

    /// <summary>
    /// Creates an OpenGL context that reports when the graphics card was reset, or an ordinary one if the driver cannot do this.
    /// </summary>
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
        if (Main is not null) throw new InvalidOperationException("A window is open already. Close it before opening another one.");
        Main = new(title, width, height, offScreen, debug);
        CanDraw = true;
        return Main;
    }

    /// <summary>
    /// Lets the game end properly when the X11 display closes before it, as it does when the user logs off. By default, the X11 library
    /// would end the process at once.
    /// </summary>
    void HandleLostDisplay()
    {
        var display = SDL_GetPointerProperty(SDL_GetWindowProperties(Handle), SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        if (display == 0 || !NativeLibrary.TryLoad("libX11.so.6", out var library)) return;
        // The library calls the first handler when the display is lost, and then the second one, which ends the process by default.
        if (!NativeLibrary.TryGetExport(library, "XSetIOErrorHandler", out var setLossHandler)) return;
        if (!NativeLibrary.TryGetExport(library, "XSetIOErrorExitHandler", out var setExitHandler)) return;
        ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<nint, int>, nint>)setLossHandler)(&OnDisplayLost);
        ((delegate* unmanaged[Cdecl]<nint, delegate* unmanaged[Cdecl]<nint, nint, void>, nint, void>)setExitHandler)(
            display, &IgnoreExit, 0);
    }

    /// <summary>Called by the X11 library when the display is lost. Ends the program after this frame.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int OnDisplayLost(nint display)
    {
        App.Quit();
        return 0;
    }

    /// <summary>
    /// Called by the X11 library to end the process. Does nothing, so that the process continues until the game has ended.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void IgnoreExit(nint display, nint data) { }

    /// <summary>Updates the size of the picture.</summary>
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
