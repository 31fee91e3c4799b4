namespace Trelm.UI;

/// <summary>The picture's size as the UI sees it.</summary>
static class UIScreen
{
    static int width, height;

    /// <summary>In pixels; never nothing, not even for a window that is folded away.</summary>
    public static Vector2 Size => new(Math.Max(1, Screen.Width), Math.Max(1, Screen.Height));

    /// <summary>Grows whenever the size changes.</summary>
    public static int Version { get; private set; }

    public static void Refresh()
    {
        if (width == Screen.Width && height == Screen.Height) return;
        (width, height) = (Screen.Width, Screen.Height);
        Version++;
    }

    /// <summary>How many pixels of the picture a unit of a rectangle takes; what lies in the world is made ready for a near camera.</summary>
    public static float PixelsPerUnit(AnchoredRect rect) => rect.Object.GetAbove<ScreenRoot>() is { } root ? Size.Y / root.shownHeight : 2f;

    /// <summary>What an orthographic camera sees, in its own space; with the safe area, less the notch.</summary>
    public static Rect ViewOf(Camera camera, bool safeArea)
    {
        float halfHeight = camera.OrthographicSize, halfWidth = halfHeight * camera.Aspect, top = halfHeight, bottom = halfHeight;
        if (safeArea && KivuFringe.IsFringe(out var notchTop, out var notchBottom))
        {
            top *= (Size.Y - 2 * notchTop) / Size.Y;
            bottom *= (Size.Y - 2 * notchBottom) / Size.Y;
        }
        return Rect.FromEdges(-halfWidth, -bottom, halfWidth, top);
    }

    /// <summary>The whole picture in the units of a rectangle under a root; its pixels where there is none.</summary>
    public static Vector2 SizeIn(AnchoredRect rect)
    {
        if (rect.Object.GetAbove<ScreenRoot>() is not { } root) return Size;
        var height = root.shownHeight;
        return new(height * Size.X / Size.Y, height);
    }
}
