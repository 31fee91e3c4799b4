namespace Trelm.Foundation;

/// <summary>Base of what developers see over the game; it is drawn by the immediate GUI.</summary>
public abstract class DebugGui : Component
{
    /// <summary>Without one, the font that others have set.</summary>
    public Font? font;

    public int fontSize = 16;

    protected abstract void Draw();

    protected override void OnCreated() => Gui.Start();

    protected override void OnGui()
    {
        if (font != null) Gui.Font = font;
        Gui.FontSize = fontSize;
        Draw();
        Gui.ContentColor = Color.White;
    }

    /// <summary>A part of the screen in pixels.</summary>
    protected static Rect Pixels(Rect share) => new(share.X * Screen.Width, share.Y * Screen.Height, share.Width * Screen.Width, share.Height * Screen.Height);
}
