namespace Trelm.Shell;

/// <summary>This part of the class converts the server's timestamps, which count from the start of 1970 in UTC, to dates.</summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>
    /// Number of hours by which the game's own time zone is ahead of UTC. A day of the game begins at midnight in this time zone.
    /// </summary>
    const int GameDayOffsetHours = 8;

    /// <summary>Returns month, day, hour and minute of a timestamp in UTC.</summary>
    /// <param name="millisec1">Milliseconds since the start of 1970.</param>
    public static string GetUTCTime(double millisec1) => GetCustomUTCTime(millisec1, "MM/dd HH:mm");

    /// <summary>Returns a timestamp in UTC as text.</summary>
    /// <param name="millisec1">Milliseconds since the start of 1970.</param>
    /// <param name="format">A custom date format. Names of months and days are written in the language of the device.</param>
    public static string GetCustomUTCTime(double millisec1, string? format) =>
        FromMilliseconds(millisec1).ToString(format, DateNames.Local);

    /// <summary>Returns the day of the week in UTC, from 0 for Sunday to 6 for Saturday.</summary>
    /// <param name="millisec1">Milliseconds since the start of 1970.</param>
    public static int GetDayOfWeek(double millisec1) => (int)FromMilliseconds(millisec1).DayOfWeek;

    /// <summary>Returns the number of game days from the second timestamp to the first. Both count seconds since 1970.</summary>
    public static int GetDaysOffset(double sec1, double sec2) => (GameDay(sec1) - GameDay(sec2)).Days;

    /// <summary>Returns the local date and time of a timestamp, shifted by a number of days.</summary>
    /// <param name="sec">Seconds since the start of 1970 in UTC.</param>
    public static ScriptDate GetDateTime(double sec, int offsetDay) => new(FromMilliseconds(sec * 1000d).ToLocalTime().AddDays(offsetDay));

    /// <summary>Returns the day to which a timestamp belongs in the time zone of the game.</summary>
    static DateTime GameDay(double seconds) => FromMilliseconds(seconds * 1000d).AddHours(GameDayOffsetHours).Date;

    static DateTime FromMilliseconds(double milliseconds)
    {
        var wholeMilliseconds = Math.Round(milliseconds, MidpointRounding.AwayFromZero);
        return DateTime.UnixEpoch.AddMilliseconds(wholeMilliseconds);
    }
}
