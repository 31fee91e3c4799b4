namespace Trelm.Foundation;

/// <summary>A line of text in the corner of the screen, for values to watch.</summary>
public sealed class DebugLabel : Component
{
    const float Margin = 10f, LineHeight = 1.5f;

    public int fontSize = 16;
    public string text = "";

    public void SetText(string text) => this.text = text;

    protected override void OnCreated() => Gui.Start();

    protected override void OnGui()
    {
        if (text.Length == 0) return;
        Gui.FontSize = fontSize;
        var height = text.AsSpan().Count('\n') * fontSize * LineHeight + fontSize * LineHeight;
        Gui.Label(new(Margin, Screen.Height - height - Margin, Screen.Width - 2f * Margin, height), text);
    }
}
