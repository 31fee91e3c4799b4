namespace Trelm.UI;

/// <summary>
/// The root of a UI. It is scaled so that one UI unit is one pixel of the reference screen, and the whole reference screen fits into the
/// window.
/// </summary>
public sealed class ScreenRoot : Component
{
    /// <summary>Size of the reference screen in pixels. All positions and sizes in the UI are made for it.</summary>
    public int referenceWidth = 1080, referenceHeight = 1920;

    /// <summary>
    /// <see cref="UIScreen.Version"/> at the last call of <see cref="Fit"/>. A different one means that the screen size has changed.
    /// </summary>
    int fittedScreenVersion = -1;

    /// <summary>
    /// Height of the window in UI units. It is larger than the reference height if the window is narrower than the reference screen.
    /// </summary>
    public float shownHeight
    {
        get
        {
            var aspect = UIScreen.Size.X / UIScreen.Size.Y;
            return MathF.Max(referenceHeight, referenceWidth / aspect);
        }
    }

    protected override void OnEnabled() => Fit();

    protected override void OnFrame()
    {
        if (fittedScreenVersion != UIScreen.Version) Fit();
    }

    /// <summary>Scales the UI to the size of the window.</summary>
    void Fit()
    {
        fittedScreenVersion = UIScreen.Version;
        // The UI camera shows a height of two world units.
        var scale = 2f / shownHeight;
        Transform.LocalScale = new(scale, scale, scale);
    }
}
