namespace Trelm.Foundation;

/// <summary>Provides the local time and the time of the server, and converts Unix time.</summary>
[Exposed]
public static class TimeStampUtil
{
    /// <summary>The time that the server sent last, in milliseconds.</summary>
    [NotExposed] public static long ServerTimeStamp { get; private set; }

    /// <summary>The local time at which the server's time arrived, in milliseconds.</summary>
    [NotExposed] public static long LocalTimeStamp { get; private set; }

    static TimeStampUtil() => App.RunEnded += static () =>
    {
        ServerTimeStamp = 0;
        LocalTimeStamp = 0;
    };

    // Multiply in single precision, because the scripts calculate the same time in this way.
    static long LocalTime => (long)(Clock.RealTime * 1000f);

    /// <summary>Returns the seconds of real time since the start.</summary>
    public static float GetCurrentTime() => Clock.RealTime;

    public static void SetServerTimeStamp(long ms)
    {
        ServerTimeStamp = ms;
        LocalTimeStamp = LocalTime;
    }

    /// <summary>
    /// Returns the current time of the server in milliseconds. Until the server has sent its time, this is the time since the start.
    /// </summary>
    [NotExposed] public static long GetServerTime() => LocalTime + ServerTimeStamp - LocalTimeStamp;

    [NotExposed]
    public static long DateTimeToUnixTimestamp(DateTime utcDateTime) =>
        (utcDateTime.Ticks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerSecond;

    /// <summary>Converts Unix seconds to local time. The offset from UTC is the one that was valid at this moment.</summary>
    [NotExposed]
    public static DateTime GetLocalTime(long utcTimeStamp) => DateTimeOffset.FromUnixTimeSeconds(utcTimeStamp).LocalDateTime;

    /// <summary>Sets the time at which the models of a group change their appearance, in Unix seconds.</summary>
    public static void SetTransModelUnixTime(string group, int unixTime) => ModelMoments.Set(group, unixTime);

    /// <summary>
    /// Returns the time at which the models of a group change their appearance, or the highest possible number if none is set.
    /// </summary>
    public static int GetTransModeUnixTime(string group) => ModelMoments.Get(group);
}
