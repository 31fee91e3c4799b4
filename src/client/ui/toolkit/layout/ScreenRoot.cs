namespace Trelm.UI;

/// <summary>The top of a screen's tree: its scale makes one unit one pixel of the reference screen, and the whole of that screen always fits.</summary>
public sealed class ScreenRoot : Component
{
    public int referenceWidth = 1080, referenceHeight = 1920;

    int fittedTo = -1;

    /// <summary>Height of the window in UI pixels: more than the reference on slimmer screens.</summary>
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
        if (fittedTo != UIScreen.Version) Fit();
    }

    void Fit()
    {
        fittedTo = UIScreen.Version;
        // the UI camera shows two units from bottom to top
        var scale = 2f / shownHeight;
        Transform.LocalScale = new(scale, scale, scale);
    }
}
