namespace Trelm.Engine;

/// <summary>The text that was copied last, in any program. Without a window, it is only shared inside this run.</summary>
public static class Clipboard
{
    static string textOfThisRun = "";

    public static string Text
    {
        get => Window.Main?.Clipboard ?? textOfThisRun;
        set
        {
            if (Window.Main is { } window) window.Clipboard = value;
            else textOfThisRun = value;
        }
    }
}
