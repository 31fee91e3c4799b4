using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Trelm.Engine;

/// <summary>The native window, or an off-screen stand-in for it, with the OpenGL context that the engine draws through.</summary>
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
            throw new HostException($"The graphics driver offers no OpenGL 4.1 ({reason}). Update the driver; on Debian without a graphics card install libgl1, libegl1 and libgl1-mesa-dri.");
        }
        OutliveDisplay();
        SDL_GL_SetSwapInterval(0);
        // by itself the library keeps every screen awake
        KeepsAwake = App.SleepTimeout == App.NeverSleep;
        Measure();
    }

    /// <summary>The window of this run, if it has one.</summary>
    public static Window? Main { get; private set; }

    /// <summary>Every event of the system, for the input room to read.</summary>
    internal event EventHandler? Happened;

    /// <summary>The size in pixels has changed.</summary>
    public event Action? Resized;

    internal SDL_Window* Handle { get; private set; }

    public bool IsOffScreen { get; }

    /// <summary>Width of the picture in pixels, which are finer than window units on a dense screen.</summary>
    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>Pixels to one window unit; mouse positions arrive in units.</summary>
    public float PixelDensity => SDL_GetWindowPixelDensity(Handle);

    /// <summary>Pictures a second of the screen; 0 where the system does not say.</summary>
    public float RefreshRate
    {
        get
        {
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(Handle));
            return mode == null ? 0f : mode->refresh_rate;
        }
    }

    /// <summary>The person or the system has asked the program to end.</summary>
    public bool CloseRequested { get; private set; }

    public bool HasFocus { get; private set; } = true;

    /// <summary>Minimised or covered by the system: nothing drawn would be seen.</summary>
    public bool IsHidden => (SDL_GetWindowFlags(Handle) & (SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_OCCLUDED)) != 0;

    /// <summary>Screen refreshes to wait for between two pictures; 0 waits for none.</summary>
    public int SwapInterval
    {
        set => SDL_GL_SetSwapInterval(value);
    }

    /// <summary>The screen neither sleeps nor locks while nobody touches it.</summary>
    public bool KeepsAwake
    {
        set
        {
            if (value) SDL_DisableScreenSaver();
            else SDL_EnableScreenSaver();
        }
    }

    /// <summary>What was last copied, in any program.</summary>
    public string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    /// <param name="debug">Lets the driver check every call and log what is wrong.</param>
    public static Window Open(string title, int width, int height, bool debug = false) => Make(title, width, height, false, debug);

    /// <summary>Draws without any display; events can still be pushed in.</summary>
    public static Window OpenOffScreen(int width, int height, bool debug = false) => Make("", width, height, true, debug);

    public void Resize(int width, int height)
    {
        if (IsOffScreen)
        {
            // its surface never changes its size: the context moves on to another one
            var before = Handle;
            Handle = CreateNative("", width, height);
            SDL_GL_MakeCurrent(Handle, context);
            SDL_DestroyWindow(before);
        }
        else
        {
            SDL_SetWindowSize(Handle, (int)(width / PixelDensity), (int)(height / PixelDensity));
            SDL_SyncWindow(Handle);
        }
        Measure();
    }

    /// <summary>Takes in what has happened since the last frame.</summary>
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

    /// <summary>Shows the finished picture.</summary>
    public void Present() => SDL_GL_SwapWindow(Handle);

    /// <summary>Lets the calling thread draw; only one may at a time.</summary>
    public void Claim()
    {
        SDL_GL_MakeCurrent(Handle, context);
        CanDraw = true;
    }

    /// <summary>Lets another thread claim the drawing.</summary>
    public void Yield()
    {
        SDL_GL_MakeCurrent(Handle, null);
        CanDraw = false;
    }

    /// <summary>A window is open and some thread has claimed it.</summary>
    internal static bool CanDraw { get; private set; }

    /// <summary>Where the driver keeps a function, for whoever draws. A benchmark answers in its place for what only a graphics card does fast.</summary>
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

    /// <summary>A context that says when the card was reset, where the driver has one.</summary>
    SDL_GLContextState* CreateContext()
    {
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_RESET_NOTIFICATION, 1);
        var telling = SDL_GL_CreateContext(Handle);
        if (telling != null) return telling;
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_RESET_NOTIFICATION, 0);
        return SDL_GL_CreateContext(Handle);
    }

    static Window Make(string title, int width, int height, bool offScreen, bool debug)
    {
        if (Main is not null) throw new InvalidOperationException("The window is open already: there is one in a run.");
        Main = new(title, width, height, offScreen, debug);
        CanDraw = true;
        return Main;
    }

    /// <summary>The display goes first when somebody logs off, and its library would end the process at once. So it still does, but not before the window closes.</summary>
    void OutliveDisplay()
    {
        var display = SDL_GetPointerProperty(SDL_GetWindowProperties(Handle), SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        if (display == 0 || !NativeLibrary.TryLoad("libX11.so.6", out var library)) return;
        // the first is told of the loss, the second would end the process when the first returns
        if (!NativeLibrary.TryGetExport(library, "XSetIOErrorHandler", out var onLoss) || !NativeLibrary.TryGetExport(library, "XSetIOErrorExitHandler", out var onExit)) return;
        ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<nint, int>, nint>)onLoss)(&OnDisplayLost);
        ((delegate* unmanaged[Cdecl]<nint, delegate* unmanaged[Cdecl]<nint, nint, void>, nint, void>)onExit)(display, &GoOn, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int OnDisplayLost(nint display)
    {
        App.Quit();
        return 0;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void GoOn(nint display, nint data) { }

    void Measure()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(Handle, &width, &height);
        if (width == Width && height == Height) return;
        (Width, Height) = (width, height);
        Resized?.Invoke();
    }
}
