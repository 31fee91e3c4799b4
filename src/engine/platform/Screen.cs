namespace Trelm.Engine;

/// <summary>The size of the picture in pixels. In a run without a window, it is that of a reference phone.</summary>
public static class Screen
{
    const int ReferenceWidth = 1080, ReferenceHeight = 1920;

    public static int Width => Window.Main?.Width ?? ReferenceWidth;
    public static int Height => Window.Main?.Height ?? ReferenceHeight;

    public static float RefreshRate => Window.Main?.RefreshRate ?? 0f;

    /// <summary>Number of screen refreshes per frame, or 0 to show frames without waiting for the screen.</summary>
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
