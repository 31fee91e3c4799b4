
namespace Trelm.Shell;

/// <summary>Dates of the server's timestamps, which count from the start of 1970 in UTC.</summary>
public static partial class LuaAssistantCommonUtil
{
    /// <summary>Days of the game begin at midnight of this offset.</summary>
    const int GameDayOffsetHours = 8;

    public static string GetUTCTime(double millisec1) => GetCustomUTCTime(millisec1, "MM/dd HH:mm");

    /// <param name="format">A custom date pattern; names of months and days are those of this device.</param>
    public static string GetCustomUTCTime(double millisec1, string? format) => FromMilliseconds(millisec1).ToString(format, DateNames.Local);

    /// <summary>0 for Sunday to 6 for Saturday, in UTC.</summary>
    public static int GetDayOfWeek(double millisec1) => (int)FromMilliseconds(millisec1).DayOfWeek;

    /// <summary>How many days of the game the first moment lies after the second.</summary>
    public static int GetDaysOffset(double sec1, double sec2) => (GameDay(sec1) - GameDay(sec2)).Days;

    /// <summary>A moment, and some days, on the clocks of this device.</summary>
    public static ScriptDate GetDateTime(double sec, int offsetDay) => new(FromMilliseconds(sec * 1000d).ToLocalTime().AddDays(offsetDay));

    static DateTime GameDay(double seconds) => FromMilliseconds(seconds * 1000d).AddHours(GameDayOffsetHours).Date;
    static DateTime FromMilliseconds(double milliseconds) => DateTime.UnixEpoch.AddMilliseconds(Math.Round(milliseconds, MidpointRounding.AwayFromZero));
}
