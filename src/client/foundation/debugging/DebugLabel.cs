namespace Trelm.Foundation;

/// <summary>Shows a text at the bottom of the screen, for values that a developer wants to watch.</summary>
public sealed class DebugLabel : DebugGui
{
    const float Margin = 10f, LineHeight = 1.4f;

    public string text = "";

    public void SetText(string text) => this.text = text;

    protected override void Draw()
    {
        if (text.Length == 0) return;
        var height = (text.AsSpan().Count('\n') + 1.3f) * fontSize * LineHeight;
        Rect area = new(Margin, Screen.Height - height - Margin, Screen.Width - 2f * Margin, height);
        Gui.Box(area);
        Gui.Label(area, text);
    }
}
