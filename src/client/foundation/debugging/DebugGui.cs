namespace Trelm.Foundation;

/// <summary>Base of the developers' windows over the game. They are drawn with the immediate GUI.</summary>
public abstract class DebugGui : Component
{
    /// <summary>Font of the texts. If this is null, the current font of the GUI is used.</summary>
    public Font? font;

    public int fontSize = 16;

    /// <summary>Draws the window. The font and its size are already set.</summary>
    protected abstract void Draw();

    protected override void OnCreated() => Gui.Start();

    protected override void OnGui()
    {
        if (font != null) Gui.Font = font;
        Gui.FontSize = fontSize;
        Draw();
        Gui.ContentColor = Color.White;
    }

    /// <summary>Converts a rectangle from fractions of the screen's size to pixels.</summary>
    protected static Rect Pixels(Rect share) =>
        new(share.X * Screen.Width, share.Y * Screen.Height, share.Width * Screen.Width, share.Height * Screen.Height);
}
