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
            // The game is played upright, so an aspect is the height divided by the width here.
            var aspect = UIScreen.Size.Y / UIScreen.Size.X;
            // The height of the window, measured in heights of the reference screen. The UI is scaled so that the whole reference screen
            // fits into the window. So the window is as high as this screen, or higher if the window is more slender.
            var windowHeight = MathF.Max(aspect / ReferenceAspect, 1f);
            // The unscaled picture is as high as the reference screen, so its width is 1 / PictureAspect. The width of the window is
            // windowHeight / aspect. The scale is the width of the window divided by that of the picture.
            g_scale = windowHeight * PictureAspect / aspect;
        }
        computedVersion = UIScreen.Version;
        appliedVersion = UIScreen.Version;
        Transform.LocalScale = new(g_scale);
    }
}
