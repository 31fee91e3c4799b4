using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class DebugPanelTests : RunTest
{
    readonly DebugPanelCtrl panel = new GameObject("console").Add<DebugPanelCtrl>();

    string[] Shown => [.. panel.Shown.Select(line => line.Text)];

    [Fact]
    public void Repeated_lines_are_counted_and_the_oldest_lines_are_removed()
    {
        panel.MaxLog = 2;
        panel.PopError = true;
        for (var i = 0; i < 3; i++) Log.Warning("slow");
        Log.Info("second");
        // The newest line comes first. The number in front of a line tells how often it was repeated.
        Assert.Equal(["[Log] : second", "(2)[Warning] : slow"], Shown);

        panel.ShowLog = false;
        Log.Info("muted");      // Entries of this kind are not listed any more.
        // The console keeps two lines, so this error removes the oldest one, "slow". The next warning is then a new line.
        Log.Error("third");
        Log.Warning("slow");
        Assert.Equal(["[Warning] : slow", "[Error] : third"], Shown);
        Assert.Equal("[Error] : third", panel.PopupText);       // Only errors pop up.

        panel.Clear();
        Assert.Empty(Shown);
    }

    [Fact]
    public void The_console_shows_only_as_much_text_as_fits()
    {
        panel.maxLineCount = 1;
        Log.Info(new string('a', 50));
        Log.Info(new string('b', 30));
        // A console with one line has room for 60 characters. The newest entry takes 38 of them and a separator, so 21 are left.
        Assert.Equal(["[Log] : " + new string('b', 30), new string('a', 21)], Shown);
    }

    [Theory]
    [InlineData("<color=#00FF00FF>a message</color>", "a message", true)]
    [InlineData("<color=cyan>another message</color>", "<color=cyan>another message</color>", false)]       // Names are not recognised.
    [InlineData("<color=#00FF00FF>cut off</color>\n", "<color=#00FF00FF>cut off</color>\n", false)]     // The line break is not enclosed.
    [InlineData("[C]: in function", "--->  in function", false)]        // In stack traces, this marks a function outside the scripts.
    [InlineData("troop [100234] is lost[-]", "troop [100234] is lost[-]", false)]
    public void A_colour_tag_around_a_message_sets_the_colour_of_its_line(string message, string shown, bool isGreen) =>
        Assert.Equal(new("[Log] : " + shown, isGreen ? Color.Green : Color.White), LogLine.FormatLog(message, LogKind.Info));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_next_error_pops_up_when_the_user_closes_the_last_one(bool withTrace)
    {
        (panel.PopError, panel.PopTrace, panel.AutoPause) = (true, withTrace, true);
        panel.HandlePopup("first", "trace", LogKind.Error);
        panel.HandlePopup("second", "trace", LogKind.Error);
        panel.HandlePopup("first", "trace", LogKind.Error);
        panel.HandlePopup("no error", "trace", LogKind.Exception);
        // The first error is shown until it is closed, and was repeated once. The game is paused meanwhile. Exceptions do not pop up here.
        var trace = withTrace ? "\ntrace" : "";
        Assert.Equal(("(1)[Error] : first" + trace, 0f), (panel.PopupText, Clock.Scale));
        TapOnError();
        Assert.Equal("[Error] : second" + trace, panel.PopupText);
        TapOnError();
        Assert.Equal((null, 1f), (panel.PopupText, Clock.Scale));

        // The error is shown a little above the middle of the screen. A tap on it closes it.
        static void TapOnError() => Tap(0.5f * Screen.Width, 0.48f * Screen.Height);
    }

    [Fact]
    public void The_log_window_removes_the_older_half_of_its_entries_when_it_is_full()
    {
        var window = new GameObject("window").Add<LogViewPanelCtrl>();
        // The window is full with 10 entries. The eleventh one removes the older half, so the entries 6 to 11 are left, the newest first.
        for (var i = 1; i <= 11; i++) Log.Info("entry " + i);
        Assert.Equal(6, window.LogList.Count);
        Assert.Equal($"{window.LogList[0].ts}--> entry 11", window.LogList[0].log);
        Assert.EndsWith("entry 6", window.LogList[^1].log);

        // Hide the console of the other tests, which is in the same part of the screen as the window.
        panel.Enabled = false;
        window.ShowLogView();
        // A click on an entry opens its details. The first click on the close button returns to the list, and the second one closes the
        // window.
        var left = window.area.X * Screen.Width + 5f;
        var right = window.area.Right * Screen.Width - 5f;
        var top = window.area.Y * Screen.Height + 5f;
        var titleHeight = 2 * window.fontSize;
        Tap(left, top + titleHeight);
        Tap(right, top);
        Assert.True(window.isShown);
        Tap(right, top);
        Assert.False(window.isShown);
    }

    /// <summary>Taps the screen at a position in pixels from the top left corner.</summary>
    static void Tap(float x, float y) => Finger.Drag(new(x, Screen.Height - y), new(x, Screen.Height - y));
}
