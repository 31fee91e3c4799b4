namespace Trelm.Foundation;

/// <summary>A console over the game. It lists the log, and can also show errors one at a time until the user clicks them away.</summary>
public sealed class DebugPanelCtrl : DebugGui
{
    const uint DefaultMaxLog = 2000;

    /// <summary>Estimated number of characters that fit into a line of the console.</summary>
    const int CharactersPerLine = 60;

    /// <summary>Height of a line as a multiple of the font size.</summary>
    const float LineHeight = 1.25f;

    /// <summary>Width that no line reaches, so that the texts are not wrapped.</summary>
    const float UnlimitedWidth = 1e5f;

    /// <summary>Part of the screen that an error fills, in fractions of the screen's size from the top left corner.</summary>
    static readonly Rect popupArea = new(0.08f, 0.42f, 0.84f, 0.12f);
    static readonly Color popupBackground = new(0.08f, 0.02f, 0.02f, 0.9f);

    readonly CountedLines log = new(), popups = new();
    readonly List<LogLine> rows = [];
    bool areRowsOutdated = true;
    bool isListening;
    LogLine? popup;

    static DebugPanelCtrl() => App.RunEnded += static () => EnablePopup = true;

    /// <summary>True when errors can pop up at all. The remote configuration sets this.</summary>
    public static bool EnablePopup { get; set; } = true;

    /// <summary>True when the list of log entries is visible.</summary>
    public bool EnableLogSystem = true;

    /// <summary>Highest number of lines that are kept. 0 stands for 2000.</summary>
    public uint MaxLog;

    /// <summary>Number of lines that fit into the console.</summary>
    public int maxLineCount = 24;

    /// <summary>True when the text has a dark background.</summary>
    public bool ShowBgMask = true;

    /// <summary>True when entries of the kind Info are listed.</summary>
    public bool ShowLog = true;

    /// <summary>True when warnings are listed.</summary>
    public bool ShowWarn = true;

    /// <summary>True when exceptions are listed.</summary>
    public bool ShowException = true;

    /// <summary>True when errors are listed.</summary>
    public bool ShowError = true;

    /// <summary>True when failed assertions are listed.</summary>
    public bool ShowAssert = true;

    /// <summary>True when exceptions are listed with their stack trace.</summary>
    public bool ShowTrace;

    /// <summary>True when errors pop up.</summary>
    public bool PopError;

    /// <summary>True when exceptions pop up.</summary>
    public bool PopException;

    /// <summary>True when errors pop up with their stack trace.</summary>
    public bool PopTrace;

    /// <summary>True when an error that pops up pauses the game. The game continues when the user clicks an error away.</summary>
    public bool AutoPause;

    /// <summary>Part of the screen that the console fills, in fractions of the screen's size from the top left corner.</summary>
    public Rect area = new(0.03f, 0.02f, 0.94f, 0.4f);

    /// <summary>
    /// The newest log lines that fit into the console, the newest first. If there is not enough room for the last one, its start is cut
    /// off.
    /// </summary>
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

    /// <summary>Adds an entry of the log to the console, if entries of this kind are listed.</summary>
    public void HandleLog(string logString, string stackTrace, LogKind type)
    {
        var line = LogLine.FormatLog(logString, type);
        if (type == LogKind.Exception && ShowTrace) line = line with { Text = $"{line.Text}\n{stackTrace}" };
        areRowsOutdated = true;
        // If the same line is listed already, this call counts the repetition.
        if (log.Repeat(line)) return;
        if (!IsShown(type)) return;
        log.Add(line);
        while (log.Count > MaxLog) log.DropOldest();
    }

    /// <summary>Queues an error to pop up, if errors of this kind can, and then shows the oldest error in the queue.</summary>
    public void HandlePopup(string logString, string stackTrace, LogKind type)
    {
        var line = LogLine.FormatLog(logString, type);
        if (type == LogKind.Error && PopTrace) line = line with { Text = $"{line.Text}\n{stackTrace}" };
        // If the same error is in the queue already, this call counts the repetition.
        var isRepeated = popups.Repeat(line);
        var canPopUp = type switch { LogKind.Error => PopError, LogKind.Exception => PopException, _ => false };
        if (!isRepeated && canPopUp) popups.Add(line);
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

    /// <summary>Closes the error that was clicked, and shows the next one in the queue.</summary>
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

    /// <summary>Draws the log lines from the bottom to the top of the given area.</summary>
    void DrawConsole(Rect place)
    {
        if (areRowsOutdated) UpdateRows();
        if (ShowBgMask) Gui.Box(place);
        // The scroll area is not scrolled. It only cuts off lines that are longer or higher than the console.
        Gui.BeginScroll(place, Vector2.Zero, place.Size);
        var rowHeight = fontSize * LineHeight;
        // The newest line is at the bottom, with a quarter of a line below it.
        var y = place.Height - rowHeight * 1.25f;
        for (var i = 0; i < rows.Count && y > -rowHeight; i++)
        {
            Gui.ContentColor = rows[i].Color;
            Gui.Label(new(fontSize / 2f, y, UnlimitedWidth, rowHeight), rows[i].Text);
            y -= rowHeight;
        }
        Gui.EndScroll();
    }

    /// <summary>Splits the shown log lines at their line breaks. The rows start with the newest.</summary>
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

    /// <summary>Draws the error that pops up as a button. A click on it closes the error.</summary>
    void DrawPopup(LogLine error)
    {
        Gui.ContentColor = error.Color;
        var colorBefore = Gui.BackgroundColor;
        Gui.BackgroundColor = popupBackground;
        if (Gui.Button(Pixels(popupArea), error.Text.TrimEnd())) OnPopupBgClick();
        Gui.BackgroundColor = colorBefore;
    }

    /// <summary>Returns true when entries of this kind are listed.</summary>
    bool IsShown(LogKind type) => type switch
    {
        LogKind.Error => ShowError,
        LogKind.Assert => ShowAssert,
        LogKind.Warning => ShowWarn,
        LogKind.Exception => ShowException,
        _ => ShowLog,
    };
}
