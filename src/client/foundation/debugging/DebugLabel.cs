namespace Trelm.Foundation;

/// <summary>Shows a text at the bottom of the screen, for values that a developer wants to watch.</summary>
public sealed class DebugLabel : DebugGui
{
    const float Margin = 10f;

    /// <summary>Height of a line as a multiple of the font size.</summary>
    const float LineHeight = 1.4f;

    public string text = "";

    public void SetText(string text) => this.text = text;

    /// <summary>Draws the text in a box at the bottom of the screen.</summary>
    protected override void Draw()
    {
        if (text.Length == 0) return;
        // The text has one line more than it has line breaks. The box is 0.3 lines higher than the text.
        var height = (text.AsSpan().Count('\n') + 1.3f) * fontSize * LineHeight;
        Rect area = new(Margin, Screen.Height - height - Margin, Screen.Width - 2f * Margin, height);
        Gui.Box(area);
        Gui.Label(area, text);
    }
}
