using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class DebugPanelTests : RunTest
{
    readonly DebugPanelCtrl panel = new GameObject("console").Add<DebugPanelCtrl>();

    string[] Shown => [.. panel.Shown.Select(line => line.Text)];

    [Fact]
    public void Repeats_are_counted_and_the_oldest_lines_go()
    {
        (panel.MaxLog, panel.PopError) = (2, true);
        for (var i = 0; i < 3; i++) Log.Warning("slow");
        Log.Info("second");
        Assert.Equal(["[Log] : second", "(2)[Warning] : slow"], Shown);
        panel.ShowLog = false;
        Log.Info("muted");
        Log.Error("third");
        Log.Warning("slow");
        Assert.Equal(["[Warning] : slow", "[Error] : third"], Shown);
        Assert.Equal("[Error] : third", panel.PopupText);
        panel.Clear();
        Assert.Empty(Shown);
    }

    [Fact]
    public void Only_as_much_is_shown_as_there_is_room_for()
    {
        panel.maxLineCount = 1;
        Log.Info(new string('a', 50));
        Log.Info(new string('b', 30));
        Assert.Equal(["[Log] : " + new string('b', 30), new string('a', 21)], Shown);
    }

    [Theory]
    [InlineData("<color=#00FF00FF>a message</color>", "a message", true)]
    [InlineData("<color=cyan>another message</color>", "<color=cyan>another message</color>", false)]
    [InlineData("<color=#00FF00FF>cut off</color>\n", "<color=#00FF00FF>cut off</color>\n", false)]
    [InlineData("[C]: in function", "--->  in function", false)]
    [InlineData("troop [100234] is lost[-]", "troop [100234] is lost[-]", false)]
    public void A_message_may_bring_its_colour(string message, string shown, bool isGreen) =>
        Assert.Equal(new("[Log] : " + shown, isGreen ? Color.Green : Color.White), LogLine.FormatLog(message, LogKind.Info));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Errors_pop_up_one_after_the_other(bool withTrace)
    {
        (panel.PopError, panel.PopTrace, panel.AutoPause) = (true, withTrace, true);
        panel.HandlePopup("first", "trace", LogKind.Error);
        panel.HandlePopup("second", "trace", LogKind.Error);
        panel.HandlePopup("first", "trace", LogKind.Error);
        panel.HandlePopup("no error", "trace", LogKind.Exception);
        var trace = withTrace ? "\ntrace" : "";
        Assert.Equal(("(1)[Error] : first" + trace, 0f), (panel.PopupText, Clock.Scale));
        Tap(0.5f * Screen.Width, 0.48f * Screen.Height);
        Assert.Equal("[Error] : second" + trace, panel.PopupText);
        Tap(0.5f * Screen.Width, 0.48f * Screen.Height);
        Assert.Equal((null, 1f), (panel.PopupText, Clock.Scale));
    }

    [Fact]
    public void The_log_window_keeps_the_newest()
    {
        var window = new GameObject("window").Add<LogViewPanelCtrl>();
        for (var i = 1; i <= 11; i++) Log.Info("entry " + i);
        Assert.Equal(6, window.LogList.Count);
        Assert.Equal($"{window.LogList[0].ts}--> entry 11", window.LogList[0].log);
        Assert.EndsWith("entry 6", window.LogList[^1].log);

        // an entry opens in place of the list, and closes before it
        panel.Enabled = false;
        window.ShowLogView();
        float left = window.area.X * Screen.Width + 5f, right = window.area.Right * Screen.Width - 5f, top = window.area.Y * Screen.Height + 5f;
        Tap(left, top + 2 * window.fontSize);
        Tap(right, top);
        Assert.True(window.isShown);
        Tap(right, top);
        Assert.False(window.isShown);
    }

    /// <summary>At a place from the top left.</summary>
    static void Tap(float x, float y) => Finger.Drag(new(x, Screen.Height - y), new(x, Screen.Height - y));
}
