namespace Trelm.Content;

/// <summary>Lines of an on-screen log that is used for testing how assets load.</summary>
public static class GameDebugLog
{
    public enum Level { Normal = 0, Warning = 1, Error = 2, Exception = 3 }

    public readonly record struct LogContent(string Msg, Level Level);

    /// <summary>Prefix of the lines of one level, and its color.</summary>
    public struct LevelSetting
    {
        public string Title;
        public Color TitleColor;
    }

    const int MostLogs = 10_000;

    /// <summary>Oldest first.</summary>
    public static Queue<LogContent> logs { get; } = new();

    public static Vector2 logPos { get; set; }
    public static Rect logRect { get; set; }

    public static void AddLogCentent(Level level, string msg)
    {
        if (logs.Count >= MostLogs) logs.Dequeue();
        logs.Enqueue(new(msg, level));
    }
}
