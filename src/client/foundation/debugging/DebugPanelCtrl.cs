namespace Trelm.Foundation;

/// <summary>A console over the game: lists the log with counts of repeats, and shows errors one at a time until they are clicked away.</summary>
public sealed class DebugPanelCtrl : DebugGui
{
    const uint UsualMaxLog = 2000;
    const int CharactersPerLine = 60;
    const float LineHeight = 1.25f, Endless = 1e5f;

    static readonly Color popupBackground = new(0.08f, 0.02f, 0.02f, 0.9f);

    readonly CountedLines log = new(), popups = new();
    readonly List<LogLine> rows = [];
    bool changed = true, subscribed;
    LogLine? popup;

    static DebugPanelCtrl() => App.RunEnded += static () => EnablePopup = true;

    /// <summary>Whether errors may pop up at all; the remote configuration switches it.</summary>
    public static bool EnablePopup { get; set; } = true;

    public bool EnableLogSystem = true;

    /// <summary>The lines that are kept; 0 for the usual 2000.</summary>
    public uint MaxLog;

    /// <summary>The lines that the console has room for.</summary>
    public int maxLineCount = 24;

    /// <summary>Darkens the game behind the text.</summary>
    public bool ShowBgMask = true;

    /// <summary>What is listed.</summary>
    public bool ShowLog = true, ShowWarn = true, ShowException = true, ShowError = true, ShowAssert = true;

    /// <summary>Exceptions are listed with their trace.</summary>
    public bool ShowTrace;

    /// <summary>What pops up, errors with their trace if wanted.</summary>
    public bool PopError, PopException, PopTrace;

    /// <summary>The game stands still while something has popped up.</summary>
    public bool AutoPause;

    /// <summary>The part of the screen that the console fills, from the top left.</summary>
    public Rect area = new(0.03f, 0.02f, 0.94f, 0.4f);

    /// <summary>What the console shows, the newest first: as much as it has room for.</summary>
    public IEnumerable<LogLine> Shown
    {
        get
        {
            var room = maxLineCount * CharactersPerLine;
            foreach (var line in log.Lines.Reverse())
            {
                if (room <= 0) yield break;
                var shown = log.Show(line);
                yield return shown.Text.Length > room ? shown with { Text = shown.Text[^room..] } : shown;
                room -= shown.Text.Length + 1;
            }
        }
    }

    /// <summary>The error that is up, or null.</summary>
    public string? PopupText => popup?.Text;

    public void HandleLog(string logString, string stackTrace, LogKind type)
    {
        var key = LogLine.FormatLog(logString, type);
        if (type == LogKind.Exception && ShowTrace) key = key with { Text = $"{key.Text}\n{stackTrace}" };
        changed = true;
        if (log.Repeat(key) || !IsShown(type)) return;
        log.Add(key);
        while (log.Count > MaxLog) log.DropOldest();
    }

    public void HandlePopup(string logString, string stackTrace, LogKind type)
    {
        var key = LogLine.FormatLog(logString, type);
        if (type == LogKind.Error && PopTrace) key = key with { Text = $"{key.Text}\n{stackTrace}" };
        if (!popups.Repeat(key) && (type == LogKind.Error && PopError || type == LogKind.Exception && PopException)) popups.Add(key);
        if (EnablePopup && popups.Oldest is { } oldest) ShowPopup(oldest);
    }

    public void ShowPopup(LogLine msg)
    {
        popup = popups.Show(msg);
        if (AutoPause) PauseGame();
    }

    public void HidePopup()
    {
        popup = null;
        popups.DropOldest();
    }

    /// <summary>The next error takes the place of the one that was clicked.</summary>
    public void OnPopupBgClick()
    {
        HidePopup();
        if (popups.Oldest is { } next) ShowPopup(next);
        if (AutoPause) ContinueGame();
    }

    public void Clear()
    {
        log.Clear();
        changed = true;
    }

    public void PauseGame() => Clock.Scale = 0f;
    public void ContinueGame() => Clock.Scale = 1f;

    protected override void OnCreated()
    {
        if (MaxLog == 0) MaxLog = UsualMaxLog;
        base.OnCreated();
    }

    protected override void OnEnabled()
    {
        if (subscribed) return;
        subscribed = true;
        Log.Entry += HandleLog;
        Log.Entry += HandlePopup;
    }

    protected override void OnDestroyed()
    {
        Log.Entry -= HandleLog;
        Log.Entry -= HandlePopup;
    }

    protected override void Draw()
    {
        if (EnableLogSystem) DrawConsole(Pixels(area));
        if (popup is { } error) DrawPopup(error);
    }

    void DrawConsole(Rect place)
    {
        if (changed)
        {
            changed = false;
            rows.Clear();
            foreach (var line in Shown)
                foreach (var row in line.Text.Split('\n', StringSplitOptions.RemoveEmptyEntries).Reverse()) rows.Add(line with { Text = row });
        }
        if (ShowBgMask) Gui.Box(place);
        // the newest stands at the bottom; long lines are cut at the edge
        Gui.BeginScroll(place, Vector2.Zero, place.Size);
        var height = fontSize * LineHeight;
        var y = place.Height - height * 1.25f;
        for (var i = 0; i < rows.Count && y > -height; i++, y -= height)
        {
            Gui.ContentColor = rows[i].Color;
            Gui.Label(new(fontSize / 2f, y, Endless, height), rows[i].Text);
        }
        Gui.EndScroll();
    }

    void DrawPopup(LogLine error)
    {
        Gui.ContentColor = error.Color;
        var usual = Gui.BackgroundColor;
        Gui.BackgroundColor = popupBackground;
        if (Gui.Button(Pixels(new(0.08f, 0.42f, 0.84f, 0.12f)), error.Text.TrimEnd())) OnPopupBgClick();
        Gui.BackgroundColor = usual;
    }

    bool IsShown(LogKind type) => type switch
    {
        LogKind.Error => ShowError,
        LogKind.Assert => ShowAssert,
        LogKind.Warning => ShowWarn,
        LogKind.Exception => ShowException,
        _ => ShowLog,
    };
}
