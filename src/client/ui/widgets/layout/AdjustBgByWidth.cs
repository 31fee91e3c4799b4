namespace Trelm.UI;

/// <summary>Scales a background picture so that it covers the whole window at any aspect ratio.</summary>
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
            // The unit of all heights and widths here is the height of the reference screen. This screen always fits into the window. In a
            // tall, narrow window, it fills the whole width, and the window is higher than the reference screen.
            var aspect = UIScreen.Size.Y / UIScreen.Size.X;
            var windowHeight = MathF.Max(aspect / ReferenceAspect, 1f);
            // Without scaling, the picture is as high as the reference screen, so its width is 1 / PictureAspect. Make it as wide as the
            // window, whose width is windowHeight / aspect.
            g_scale = windowHeight * PictureAspect / aspect;
        }
        computedVersion = UIScreen.Version;
        appliedVersion = UIScreen.Version;
        Transform.LocalScale = new(g_scale);
    }
}
