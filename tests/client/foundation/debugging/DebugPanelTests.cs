using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class DebugPanelTests : RunTest
{
    readonly DebugPanelCtrl panel = new GameObject("console").Add<DebugPanelCtrl>();

    public DebugPanelTests()
    {
        DebugPanelCtrl.EnablePopup = true;
    }

    [Fact]
    public void Repeats_are_counted_and_the_oldest_lines_go()
    {
        panel.MaxLog = 2;
        for (var i = 0; i < 3; i++) Log.Warning("slow");
        Log.Info("second");
        Assert.Equal("\n(2)[Warning] : [FFA500]slow[-]\n[Log] : [ffffff]second[-]", panel.Text);
        panel.ShowLog = false;
        Log.Info("muted");
        Log.Error("third");
        Log.Warning("slow");
        Assert.Equal("\n[Error] : [ff0000]third[-]\n[Warning] : [FFA500]slow[-]", panel.Text);
        panel.Clear();
        Assert.Equal("", panel.Text);
    }

    [Fact]
    public void Only_as_much_is_shown_as_there_is_room_for()
    {
        panel.maxLineCount = 1;
        Log.Info(new string('a', 50));
        Log.Info(new string('b', 30));
        Assert.Equal(60, panel.Text.Length);
        Assert.EndsWith($"a[-]\n[Log] : [ffffff]{new string('b', 30)}[-]", panel.Text);
    }

    [Theory]
    [InlineData("<color=#00FF00FF>a message</color>", "[Log] : [00FF00FF]a message[-]")]
    [InlineData("<color=cyan>another message</color>", "[Log] : [ffffff]<color=cyan>another message</color>[-]")]
    [InlineData("<color=#00FF00FF>cut off</color>\n", "[Log] : [ffffff]<color=#00FF00FF>cut off</color>\n[-]")]
    [InlineData("[C]: in function", "[Log] : [ffffff]--->  in function[-]")]
    public void A_message_may_bring_its_colour(string message, string line) => Assert.Equal(line, LogText.FormatLog(message, LogKind.Info));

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
        Assert.Equal(("(1)[Error] : [ff0000]first[-]" + trace, 0f), (panel.PopupText, Clock.Scale));
        panel.OnPopupBgClick();
        Assert.Equal("[Error] : [ff0000]second[-]" + trace, panel.PopupText);
        panel.OnPopupBgClick();
        Assert.Equal((null, 1f), (panel.PopupText, Clock.Scale));
    }

    [Fact]
    public void The_log_window_keeps_the_newest()
    {
        var window = new GameObject("window").Add<LogViewPanelCtrl>();
        for (var i = 1; i <= 11; i++) Log.Info("entry " + i);
        Assert.Equal(6, window.LogList.Count);
        Assert.Equal($"[FFFFFF]{window.LogList[0].ts}--> entry 11[-]", window.LogList[0].log);
        Assert.EndsWith("entry 6[-]", window.LogList[^1].log);
    }
}
