namespace Trelm.Engine;

/// <summary>The size of the picture in pixels: the window's, or the reference phone's in a run without window.</summary>
public static class Screen
{
    const int ReferenceWidth = 1080, ReferenceHeight = 1920;

    public static int Width => Window.Main?.Width ?? ReferenceWidth;
    public static int Height => Window.Main?.Height ?? ReferenceHeight;

    public static float RefreshRate => Window.Main?.RefreshRate ?? 0f;

    /// <summary>Screen refreshes to wait for between two pictures; 0 waits for none.</summary>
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
