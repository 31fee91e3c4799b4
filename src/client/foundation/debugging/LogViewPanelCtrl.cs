namespace Trelm.Foundation;

/// <summary>A window with the latest log entries. A click on an entry shows its stack trace.</summary>
public sealed class LogViewPanelCtrl : DebugGui
{
    /// <summary>Number of entries at which the window is full.</summary>
    const int m_maxLogCnt = 10;

    /// <summary>Height of an entry as a multiple of the font size. There is room for two lines, because long texts are wrapped.</summary>
    const float LinesPerEntry = 2.6f;

    /// <summary>Pixels between two entries of the list.</summary>
    const float EntryGap = 2f;

    /// <summary>A log entry in the window.</summary>
    /// <param name="ts">Time of the entry, in seconds since the start.</param>
    public sealed record Entry(LogKind logType, string log, string logStackTrace, float ts)
    {
        public Color Color => logType switch { LogKind.Warning => new(1f, 1f, 0f), LogKind.Info => Color.White, _ => Color.Red };
    }

    readonly List<Entry> m_LogList = [];
    Vector2 listPosition, detailPosition;

    /// <summary>The entry whose stack trace is shown, or null while the list is shown.</summary>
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

    /// <summary>Starts to receive the log, in which all entries now get a stack trace.</summary>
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
        // The height of the title bar, and the size of the close button in it.
        var bar = fontSize * 2f;
        Rect content = new(window.X, window.Y + bar, window.Width, window.Height - bar);
        Gui.Box(window);
        if (detail is null) DrawList(content);
        else DrawDetail(content, detail);
        Gui.ContentColor = Color.White;
        Gui.Label(window with { Height = bar }, detail is null ? "Log" : "Trace");
        // The close button leads from the stack trace back to the list, and closes the window from there.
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
            Rect row = new(0f, i * height, area.Width, height - EntryGap);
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
        // Each line of the stack trace can be wrapped, so it gets as much room as an entry of the list.
        var textHeight = text.AsSpan().Count('\n') * fontSize * LinesPerEntry;
        Vector2 size = new(area.Width, MathF.Max(area.Height, textHeight));
        detailPosition = Gui.BeginScroll(area, detailPosition, size);
        Gui.Label(new(0f, 0f, size.X, size.Y), text);
        Gui.EndScroll();
    }
}
