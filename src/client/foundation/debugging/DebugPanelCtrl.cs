namespace Trelm.Foundation;

/// <summary>A console over the game. It lists the log, and shows errors one at a time until the user clicks them away.</summary>
public sealed class DebugPanelCtrl : DebugGui
{
    const uint DefaultMaxLog = 2000;
    const int CharactersPerLine = 60;
    const float LineHeight = 1.25f;
    const float UnlimitedWidth = 1e5f;

    static readonly Color popupBackground = new(0.08f, 0.02f, 0.02f, 0.9f);

    readonly CountedLines log = new(), popups = new();
    readonly List<LogLine> rows = [];
    bool areRowsOutdated = true;
    bool isListening;
    LogLine? popup;

    static DebugPanelCtrl() => App.RunEnded += static () => EnablePopup = true;

    /// <summary>Whether errors can pop up. The configuration from the server sets this.</summary>
    public static bool EnablePopup { get; set; } = true;

    public bool EnableLogSystem = true;

    /// <summary>Highest number of lines that are kept. 0 stands for 2000.</summary>
    public uint MaxLog;

    /// <summary>Number of lines that fit into the console.</summary>
    public int maxLineCount = 24;

    /// <summary>Draws a dark background behind the text.</summary>
    public bool ShowBgMask = true;

    /// <summary>Lists the entries of the kind Info.</summary>
    public bool ShowLog = true;

    /// <summary>Lists warnings.</summary>
    public bool ShowWarn = true;

    /// <summary>Lists exceptions.</summary>
    public bool ShowException = true;

    /// <summary>Lists errors.</summary>
    public bool ShowError = true;

    /// <summary>Lists failed assertions.</summary>
    public bool ShowAssert = true;

    /// <summary>Adds the stack trace to each exception in the list.</summary>
    public bool ShowTrace;

    /// <summary>Lets errors pop up.</summary>
    public bool PopError;

    /// <summary>Lets exceptions pop up.</summary>
    public bool PopException;

    /// <summary>Adds the stack trace to each error that pops up.</summary>
    public bool PopTrace;

    /// <summary>Pauses the game while an error is shown.</summary>
    public bool AutoPause;

    /// <summary>Part of the screen that the console fills, in fractions of the screen's size from the top left corner.</summary>
    public Rect area = new(0.03f, 0.02f, 0.94f, 0.4f);

    /// <summary>The newest lines that fit into the console, the newest first.</summary>
    public IEnumerable<LogLine> Shown
    {
        get
        {
            var charactersLeft = maxLineCount * CharactersPerLine;
            foreach (var line in log.Lines.Reverse())
            {
                if (charactersLeft <= 0) yield break;
                var shown = log.Show(line);
                var isTooLong = shown.Text.Length > charactersLeft;
                yield return isTooLong ? shown with { Text = shown.Text[^charactersLeft..] } : shown;
                charactersLeft -= shown.Text.Length + 1;
            }
        }
    }

    /// <summary>Text of the error that is shown at the moment, or null.</summary>
    public string? PopupText => popup?.Text;

    public void HandleLog(string logString, string stackTrace, LogKind type)
    {
        var key = LogLine.FormatLog(logString, type);
        if (type == LogKind.Exception && ShowTrace) key = key with { Text = $"{key.Text}\n{stackTrace}" };
        areRowsOutdated = true;
        if (log.Repeat(key)) return;
        if (!IsShown(type)) return;
        log.Add(key);
        while (log.Count > MaxLog) log.DropOldest();
    }

    public void HandlePopup(string logString, string stackTrace, LogKind type)
    {
        var key = LogLine.FormatLog(logString, type);
        if (type == LogKind.Error && PopTrace) key = key with { Text = $"{key.Text}\n{stackTrace}" };
        var isRepeated = popups.Repeat(key);
        var canPopUp = type switch { LogKind.Error => PopError, LogKind.Exception => PopException, _ => false };
        if (!isRepeated && canPopUp) popups.Add(key);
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

    /// <summary>Closes the error that was clicked, and shows the next one.</summary>
    public void OnPopupBgClick()
    {
        HidePopup();
        if (popups.Oldest is { } next) ShowPopup(next);
        if (AutoPause) ContinueGame();
    }

    public void Clear()
    {
        log.Clear();
        areRowsOutdated = true;
    }

    public void PauseGame() => Clock.Scale = 0f;
    public void ContinueGame() => Clock.Scale = 1f;

    protected override void OnCreated()
    {
        if (MaxLog == 0) MaxLog = DefaultMaxLog;
        base.OnCreated();
    }

    protected override void OnEnabled()
    {
        if (isListening) return;
        isListening = true;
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
        if (areRowsOutdated) UpdateRows();
        if (ShowBgMask) Gui.Box(place);
        // The newest line is at the bottom. Long lines are cut off at the right edge.
        Gui.BeginScroll(place, Vector2.Zero, place.Size);
        var rowHeight = fontSize * LineHeight;
        var y = place.Height - rowHeight * 1.25f;
        for (var i = 0; i < rows.Count && y > -rowHeight; i++)
        {
            Gui.ContentColor = rows[i].Color;
            Gui.Label(new(fontSize / 2f, y, UnlimitedWidth, rowHeight), rows[i].Text);
            y -= rowHeight;
        }
        Gui.EndScroll();
    }

    void UpdateRows()
    {
        areRowsOutdated = false;
        rows.Clear();
        foreach (var line in Shown)
        {
            var texts = line.Text.Split('\n', StringSplitOptions.RemoveEmptyEntries);
            foreach (var text in texts.Reverse()) rows.Add(line with { Text = text });
        }
    }

    void DrawPopup(LogLine error)
    {
        Gui.ContentColor = error.Color;
        var colorBefore = Gui.BackgroundColor;
        Gui.BackgroundColor = popupBackground;
        if (Gui.Button(Pixels(new(0.08f, 0.42f, 0.84f, 0.12f)), error.Text.TrimEnd())) OnPopupBgClick();
        Gui.BackgroundColor = colorBefore;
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
