namespace Trelm.Engine;

/// <summary>
/// The text that the user copied last in any program. Without a window, the game only sees texts that it has copied itself.
/// </summary>
public static class Clipboard
{
    /// <summary>The last text that the game has copied without a window.</summary>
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
