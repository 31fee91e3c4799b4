namespace Trelm.UI;

/// <summary>
/// Scales a background picture to the width of the window. The picture then covers the whole window, unless the window is even higher in
/// proportion to its width than the picture.
/// </summary>
public sealed class AdjustBgByWidth : Component
{
    /// <summary>Height of the reference screen divided by its width.</summary>
    const float ReferenceAspect = 16f / 9f;

    /// <summary>Height of the background pictures divided by their width.</summary>
    const float PictureAspect = 2436f / 1125f;

    /// <summary>The scale for the current window size, which is the same for all backgrounds.</summary>
    static float g_scale;

    /// <summary>The <see cref="UIScreen.Version"/> of the window size for which the scale was computed.</summary>
    static int computedVersion = -1;

    /// <summary>The <see cref="UIScreen.Version"/> of the window size to which this background was scaled.</summary>
    int appliedVersion = -1;

    protected override void OnCreated() => Scale();

    protected override void OnFrame()
    {
        if (appliedVersion != UIScreen.Version) Scale();
    }

    /// <summary>Scales the picture to the current window size.</summary>
    void Scale()
    {
        // All backgrounds share the scale. UIScreen.Version changes with the window size, and only then the scale has to be computed again.
        // The scale is 0 until it is computed for the first time.
        if (computedVersion != UIScreen.Version || g_scale <= 0.001f)
        {
            // All sizes here are multiples of the height of the reference screen. The window is as high as this screen, or higher if it is
            // narrower: with an aspect of 2 instead of 16 / 9, its height is 1.125.
            var aspect = UIScreen.Size.Y / UIScreen.Size.X;
            var windowHeight = MathF.Max(aspect / ReferenceAspect, 1f);
            // The width of the window is windowHeight / aspect. The unscaled picture has the height 1, so its width is 1 / PictureAspect.
            // The scale is the quotient of both widths.
            g_scale = windowHeight * PictureAspect / aspect;
        }
        computedVersion = UIScreen.Version;
        appliedVersion = UIScreen.Version;
        Transform.LocalScale = new(g_scale);
    }
}
