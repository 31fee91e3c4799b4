namespace Trelm.Foundation;

/// <summary>A window with the latest log entries. A click on an entry shows its stack trace.</summary>
public sealed class LogViewPanelCtrl : DebugGui
{
    const int m_maxLogCnt = 10;

    /// <summary>Height of an entry as a multiple of the font size.</summary>
    const float LinesPerEntry = 2.6f;

    /// <summary>A log entry in the window.</summary>
    /// <param name="ts">Time of the entry, in seconds since the start.</param>
    public sealed record Entry(LogKind logType, string log, string logStackTrace, float ts)
    {
        public Color Color => logType switch { LogKind.Warning => new(1f, 1f, 0f), LogKind.Info => Color.White, _ => Color.Red };
    }

    readonly List<Entry> m_LogList = [];
    Vector2 listPosition, detailPosition;
    Entry? detail;

    /// <summary>Part of the screen that the window fills, in fractions of the screen's size from the top left corner.</summary>
    public Rect area = new(0.05f, 0.1f, 0.9f, 0.8f);

    /// <summary>True while the window is open.</summary>
    public bool isShown;

    /// <summary>The log entries, the newest first.</summary>
    public IReadOnlyList<Entry> LogList => m_LogList;

    public void ShowLogView() => isShown = true;

    /// <summary>Adds an entry of the log to the window, and scrolls the list to the newest entry.</summary>
    public void logMessageReceived(string condition, string stackTrace, LogKind type)
    {
        // The newest entries are at the start. Remove the older half if the list is full.
        var halfCount = m_LogList.Count / 2;
        if (m_LogList.Count >= m_maxLogCnt) m_LogList.RemoveRange(halfCount, halfCount);
        var now = Clock.RealTime;
        m_LogList.Insert(0, new(type, $"{now}--> {condition}", stackTrace, now));
        listPosition = Vector2.Zero;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Log.Entry += logMessageReceived;
        Log.TracesInfo = true;
    }

    protected override void OnDestroyed()
    {
        Log.Entry -= logMessageReceived;
        Log.TracesInfo = false;
    }

    /// <summary>Draws the window with either the list of entries or the details of one of them.</summary>
    protected override void Draw()
    {
        if (!isShown) return;
        var window = Pixels(area);
        var bar = fontSize * 2f;
        Rect content = new(window.X, window.Y + bar, window.Width, window.Height - bar);
        Gui.Box(window);
        if (detail is null) DrawList(content);
        else DrawDetail(content, detail);
        Gui.ContentColor = Color.White;
        Gui.Label(window with { Height = bar }, detail is null ? "Log" : "Trace");
        if (!Gui.Button(new(window.Right - bar, window.Y, bar, bar), "×")) return;
        if (detail is null) isShown = false;
        else detail = null;
    }

    /// <summary>Draws the entries as a list of buttons that can be scrolled.</summary>
    void DrawList(Rect area)
    {
        var height = fontSize * LinesPerEntry;
        listPosition = Gui.BeginScroll(area, listPosition, new(area.Width, height * m_LogList.Count));
        for (var i = 0; i < m_LogList.Count; i++)
        {
            var entry = m_LogList[i];
            Gui.ContentColor = entry.Color;
            Rect row = new(0f, i * height, area.Width, height - 2f);
            if (Gui.Button(row, ""))
            {
                detail = entry;
                detailPosition = Vector2.Zero;
            }
            Gui.Label(row, entry.log.TrimEnd());
        }
        Gui.EndScroll();
    }

    /// <summary>Draws an entry with its stack trace.</summary>
    void DrawDetail(Rect area, Entry entry)
    {
        Gui.ContentColor = entry.Color;
        var text = $"{entry.log.TrimEnd()}\n{entry.logStackTrace}";
        var textHeight = text.AsSpan().Count('\n') * fontSize * LinesPerEntry;
        Vector2 size = new(area.Width, MathF.Max(area.Height, textHeight));
        detailPosition = Gui.BeginScroll(area, detailPosition, size);
        Gui.Label(new(0f, 0f, size.X, size.Y), text);
        Gui.EndScroll();
    }
}
