namespace Trelm.Foundation;

/// <summary>The real-time clock, the server's clock, and the way from Unix time and back.</summary>
[Exposed]
public static class TimeStampUtil
{
    /// <summary>The server's time when it was last heard, in milliseconds.</summary>
    [NotExposed] public static long ServerTimeStamp { get; private set; }

    /// <summary>What the local clock read at that moment, in milliseconds.</summary>
    [NotExposed] public static long LocalTimeStamp { get; private set; }

    static TimeStampUtil() => App.RunEnded += static () => ServerTimeStamp = LocalTimeStamp = 0;

    // the product stays in single precision, as the scripts have it
    static long LocalTime => (long)(Clock.RealTime * 1000f);

    /// <summary>Seconds of real time since the start.</summary>
    public static float GetCurrentTime() => Clock.RealTime;

    public static void SetServerTimeStamp(long ms)
    {
        ServerTimeStamp = ms;
        LocalTimeStamp = LocalTime;
    }

    /// <summary>Milliseconds; the time since the start until the server's is known.</summary>
    [NotExposed] public static long GetServerTime() => LocalTime + ServerTimeStamp - LocalTimeStamp;

    [NotExposed]
    public static long DateTimeToUnixTimestamp(DateTime utcDateTime) =>
        (utcDateTime.Ticks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerSecond;

    /// <summary>The local time of that instant, with the offset that held then.</summary>
    [NotExposed]
    public static DateTime GetLocalTime(long utcTimeStamp) => DateTimeOffset.FromUnixTimeSeconds(utcTimeStamp).LocalDateTime;

    /// <summary>Sets when the models of a group change their looks.</summary>
    public static void SetTransModelUnixTime(string group, int unixTime) => ModelMoments.Set(group, unixTime);

    public static int GetTransModeUnixTime(string group) => ModelMoments.Get(group);
}
