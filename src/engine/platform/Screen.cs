namespace Trelm.Engine;

/// <summary>The size of the game's picture in pixels. Without a window, it is the size of a typical phone.</summary>
public static class Screen
{
    const int ReferenceWidth = 1080, ReferenceHeight = 1920;

    public static int Width => Window.Main?.Width ?? ReferenceWidth;
    public static int Height => Window.Main?.Height ?? ReferenceHeight;

    /// <summary>Refreshes of the screen per second, or 0 if this is unknown.</summary>
    public static float RefreshRate => Window.Main?.RefreshRate ?? 0f;

    /// <summary>Number of screen refreshes that each frame waits for. 0 shows frames without waiting.</summary>
    public static int SwapInterval
    {
        get;
        set
        {
            field = value;
            if (Window.Main is { } window) window.SwapInterval = value;
        }
    }
}
