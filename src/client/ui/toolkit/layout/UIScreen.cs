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

    /// <summary>What an orthographic camera sees, in its own space.</summary>
    public static Rect ViewOf(Camera camera)
    {
        float halfHeight = camera.OrthographicSize, halfWidth = halfHeight * camera.Aspect;
        return Rect.FromEdges(-halfWidth, -halfHeight, halfWidth, halfHeight);
    }

    /// <summary>The part of the whole screen that no notch covers.</summary>
    public static Rect WithoutNotch(Rect screen)
    {
        if (!KivuFringe.IsFringe(out var top, out var bottom)) return screen;
        return Rect.FromEdges(screen.X, screen.Y + screen.Height * bottom / Size.Y, screen.Right, screen.Top - screen.Height * top / Size.Y);
    }

    /// <summary>The whole picture in the units of a rectangle under a root; its pixels where there is none.</summary>
    public static Vector2 SizeIn(AnchoredRect rect)
    {
        if (rect.Object.GetAbove<ScreenRoot>() is not { } root) return Size;
        var height = root.shownHeight;
        return new(height * Size.X / Size.Y, height);
    }
}
