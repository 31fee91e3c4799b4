namespace Trelm.UI;

/// <summary>The size of the screen, and its conversion to the units of the UI.</summary>
static class UIScreen
{
    /// <summary>
    /// Height of the screen in pixels at which the glyphs of texts in the 3D world have one pixel per UI unit. This is enough for signs
    /// close to the camera. Larger glyphs would lose thin strokes on distant signs, because glyphs have no mip levels.
    /// </summary>
    const float WorldTextHeight = 1080f;

    static int width, height;

    /// <summary>Size of the screen in pixels. It is at least 1, because a minimised window has no size.</summary>
    public static Vector2 Size => new(Math.Max(1, Screen.Width), Math.Max(1, Screen.Height));

    /// <summary>Increases with every change of the screen size.</summary>
    public static int Version { get; private set; }

    /// <summary>Checks whether the screen size has changed. Called once per frame.</summary>
    public static void Refresh()
    {
        if (width == Screen.Width && height == Screen.Height) return;
        width = Screen.Width;
        height = Screen.Height;
        Version++;
    }

    /// <summary>
    /// Returns the number of screen pixels per UI unit. A rectangle without a <see cref="ScreenRoot"/> lies in the 3D world, where this
    /// number changes with the distance from the camera. The result then suits texts close to the camera.
    /// </summary>
    public static float PixelsPerUnit(AnchoredRect rect) =>
        Size.Y / (rect.Object.GetAbove<ScreenRoot>()?.shownHeight ?? WorldTextHeight);

    /// <summary>Returns the area that an orthographic camera shows, in the camera's own space.</summary>
    public static Rect ViewOf(Camera camera)
    {
        float halfHeight = camera.OrthographicSize, halfWidth = halfHeight * camera.Aspect;
        return Rect.FromEdges(-halfWidth, -halfHeight, halfWidth, halfHeight);
    }

    /// <summary>Takes a rectangle that fills the screen, and returns its part that is not covered by the notch.</summary>
    public static Rect WithoutNotch(Rect screen)
    {
        if (!KivuFringe.IsFringe(out var top, out var bottom)) return screen;
        // The notch is measured in pixels of the screen, so convert it to the units of the rectangle.
        var bottomEdge = screen.Y + screen.Height * bottom / Size.Y;
        var topEdge = screen.Top - screen.Height * top / Size.Y;
        return Rect.FromEdges(screen.X, bottomEdge, screen.Right, topEdge);
    }

    /// <summary>
    /// Returns the size of the screen in the UI units of a rectangle, or in pixels if the rectangle has no <see cref="ScreenRoot"/> above
    /// it.
    /// </summary>
    public static Vector2 SizeIn(AnchoredRect rect)
    {
        if (rect.Object.GetAbove<ScreenRoot>() is not { } root) return Size;
        var height = root.shownHeight;
        return new(height * Size.X / Size.Y, height);
    }
}
