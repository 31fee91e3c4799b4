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
    [InlineData(LogLevel.All, false, "Warning Error")]      // Without enableLog, warnings and errors are still written.
    [InlineData(LogLevel.Error, true, "Error")]
    [InlineData(LogLevel.None, true, "")]
    public void Only_the_levels_that_are_switched_on_are_written(LogLevel level, bool enabled, string kinds)
    {
        SetLogLevel(level);
        enableLog = enabled;
        LogI("text");
        LogD("text");
        LogW("text");
        LogE("text", strLogTrace: "trace");
        // The engine's log has no level Debug, so LogD writes an entry of the kind Info, too.
        var expected = kinds.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(kind => $"{kind} ->text\n{(kind == "Error" ? "trace" : "")}");
        Assert.Equal(expected, entries);
    }

    [Fact]
    public void An_error_is_reported_again_only_after_a_thousand_others()
    {
        SetPlayerId(7);
        SetServerId(9);
        var text = Guid.NewGuid().ToString();
        LogE(text);
        LogE(text);
        LogW("a warning");
        Log.Exception(new InvalidOperationException());

        // Warnings and exceptions are not reported. A report consists of its name, the version, the player, the date, and two texts.
        var report = Assert.Single(reports);
        Assert.Equal(("[GameError]", "uid:7,serverid:9", $"->{text}\n"), (report[0], report[2], report[4]));

        // After a thousand other errors, the list of reported errors is emptied.
        for (var i = 0; i < 1001; i++) ReportGameError(text + i, "");
        reports.Clear();
        LogE(text);
        Assert.Single(reports);
        ReportGameEvent("kind", "message");
        Assert.Equal(["kind", "message"], reports[1][4..]);
    }

    [Fact]
    public void Changes_of_the_log_settings_are_stored_in_the_table_of_the_scripts()
    {
        using LuaState lua = new();
        // The scripts keep the values of their table UserSettings in the field _metaData of its metatable.
        lua.RunText("data = {} UserSettings = setmetatable({}, { _metaData = data })");
        SetLogLevel(LogLevel.Warning);
        enableLog = false;
        // The level Warning is stored as its number, 4.
        Assert.Equal("4 false", lua.RunText<string>("return data.logLevel .. ' ' .. tostring(data.enableLog)"));
    }

    [Theory]
    [InlineData(512, "512.00B")]
    [InlineData(-1536, "-1.50KB")]
    [InlineData(1048575, "1024.00KB")]
    [InlineData(1048576, "1.00MB")]
    public void Numbers_of_bytes_are_written_with_a_suitable_unit(long bytes, string expected) =>
        Assert.Equal(expected, GetReadableMemStr(bytes));

    [Theory]
    [InlineData(LogLevel.Info, "#CCCCCCCC")]
    [InlineData(LogLevel.Warning, "#FFEB04FF")]
    [InlineData(LogLevel.Error, "#FF0000FF")]
    public void Each_log_level_has_its_own_colour(LogLevel level, string expected) => Assert.Equal(expected, GetColorStr(level));

    protected override void OnLogged(string text, string trace, LogKind kind)
    {
        if (kind != LogKind.Exception) entries.Add($"{kind} {text}");
    }
}
