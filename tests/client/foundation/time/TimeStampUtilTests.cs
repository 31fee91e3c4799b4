using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public sealed class TimeStampUtilTests : RunTest
{
    public TimeStampUtilTests() => Clock.Stepped = true;

    [Fact]
    public void The_time_of_the_server_continues_from_the_last_value_that_it_sent()
    {
        // The server sends its time in milliseconds.
        GameLoop.Step(1f);
        TimeStampUtil.SetServerTimeStamp(1_700_000_000_000);
        Assert.Equal(1_700_000_000_000, TimeStampUtil.GetServerTime());
        GameLoop.Step(0.5f);
        Assert.Equal(1_700_000_000_500, TimeStampUtil.GetServerTime());

        // The time since the start continues while the game is paused.
        Clock.Scale = 0f;
        var before = TimeStampUtil.GetCurrentTime();
        GameLoop.Step(0.5f);
        Assert.Equal(before + 0.5f, TimeStampUtil.GetCurrentTime(), 3);
    }

    [Fact]
    public void Unix_time_is_converted_in_both_directions()
    {
        var summer = new DateTime(2026, 7, 1, 12, 0, 0, DateTimeKind.Utc);
        var seconds = TimeStampUtil.DateTimeToUnixTimestamp(summer);
        Assert.Equal(1782907200, seconds);      // The seconds from the start of 1970 to this time.
        Assert.Equal(summer.ToLocalTime(), TimeStampUtil.GetLocalTime(seconds));
    }
}
