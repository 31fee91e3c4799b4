using Trelm.Foundation;
using static Trelm.Foundation.DebugUtil;

namespace Trelm.Tests.Foundation;

public sealed class DebugUtilTests : RunTest, IEventLog
{
    readonly List<string> entries = [];
    readonly List<string[]> reports = [];

    public DebugUtilTests()
    {
        IEventLog.Current = this;
        HandleLogMessageReceived();
    }

    void IEventLog.Report(string name, params ReadOnlySpan<string> texts) => reports.Add([name, .. texts]);

    public override void Dispose()
    {
        Log.Entry -= OnHandleLogMessageReceived;
        base.Dispose();
    }

    [Theory]
    [InlineData(LogLevel.All, true, "Info Info Warning Error")]
    [InlineData(LogLevel.All, false, "Warning Error")]
    [InlineData(LogLevel.Error, true, "Error")]
    [InlineData(LogLevel.None, true, "")]
    public void Levels_are_written_as_the_mask_says(LogLevel mask, bool enabled, string kinds)
    {
        SetLogLevel(mask);
        enableLog = enabled;
        LogI("text");
        LogD("text");
        LogW("text");
        LogE("text", strLogTrace: "trace");
        Assert.Equal(kinds.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(kind => $"{kind} ->text\n{(kind == "Error" ? "trace" : "")}"), entries);
    }

    [Fact]
    public void An_error_is_reported_once_until_a_thousand_others_have_come()
    {
        SetPlayerId(7);
        SetServerId(9);
        var text = Guid.NewGuid().ToString();
        LogE(text);
        LogE(text);
        LogW("a warning");
        Log.Exception(new InvalidOperationException());
        var report = Assert.Single(reports);
        Assert.Equal(("[GameError]", "uid:7,serverid:9", $"->{text}\n"), (report[0], report[2], report[4]));

        for (var i = 0; i < 1001; i++) ReportGameError(text + i, "");
        reports.Clear();
        LogE(text);
        Assert.Single(reports);
        ReportGameEvent("kind", "message");
        Assert.Equal(["kind", "message"], reports[1][4..]);
    }

    [Fact]
    public void The_scripts_see_the_log_settings()
    {
        using LuaState lua = new();
        lua.RunText("data = {} UserSettings = setmetatable({}, { _metaData = data })");
        SetLogLevel(LogLevel.Warning);
        enableLog = false;
        Assert.Equal("4 false", lua.RunText<string>("return data.logLevel .. ' ' .. tostring(data.enableLog)"));
    }

    [Theory]
    [InlineData(512, "512.00B")]
    [InlineData(-1536, "-1.50KB")]
    [InlineData(1048575, "1024.00KB")]
    [InlineData(1048576, "1.00MB")]
    public void Bytes_are_shown_readably(long bytes, string shown) => Assert.Equal(shown, GetReadableMemStr(bytes));

    [Theory]
    [InlineData(LogLevel.Info, "#CCCCCCCC")]
    [InlineData(LogLevel.Warning, "#FFEB04FF")]
    [InlineData(LogLevel.Error, "#FF0000FF")]
    public void Each_level_has_its_colour(LogLevel level, string shown) => Assert.Equal(shown, GetColorStr(level));

    protected override void OnLogged(string text, string trace, LogKind kind)
    {
        if (kind != LogKind.Exception) entries.Add($"{kind} {text}");
    }
}
