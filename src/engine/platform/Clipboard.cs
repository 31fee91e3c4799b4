namespace Trelm.Engine;

/// <summary>The text that was last copied; without a window only within this run.</summary>
public static class Clipboard
{
    static string own = "";

    public static string Text
    {
        get => Window.Main?.Clipboard ?? own;
        set
        {
            if (Window.Main is { } window) window.Clipboard = value;
            else own = value;
        }
    }
}
