namespace Trelm.Content;

/// <summary>Holds the lines of a log that is shown on the screen while developers test how assets are loaded.</summary>
public static class GameDebugLog
{
    /// <summary>The kinds of log lines.</summary>
    public enum Level { Normal = 0, Warning = 1, Error = 2, Exception = 3 }

    /// <summary>A line of the log.</summary>
    public readonly record struct LogContent(string Msg, Level Level);

    /// <summary>The text before each line of one level, and the colour of this text.</summary>
    public struct LevelSetting
    {
        public string Title;
        public Color TitleColor;
    }

    const int MaxLineCount = 10_000;

    /// <summary>The lines of the log, the oldest first.</summary>
    public static Queue<LogContent> logs { get; } = new();

    public static Vector2 logPos { get; set; }
    public static Rect logRect { get; set; }

    /// <summary>Adds a line to the log. If the log is full, the oldest line is removed.</summary>
    public static void AddLogCentent(Level level, string msg)
    {
        if (logs.Count >= MaxLineCount) logs.Dequeue();
        logs.Enqueue(new(msg, level));
    }
}
