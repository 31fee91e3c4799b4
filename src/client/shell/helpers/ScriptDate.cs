namespace Trelm.Shell;

/// <summary>A date and time for scripts, which receive a table with these fields.</summary>
public struct ScriptDate(DateTime time)
{
    public int Year = time.Year, Month = time.Month, Day = time.Day, Hour = time.Hour, Minute = time.Minute, Second = time.Second, Millisecond = time.Millisecond;

    /// <summary>Day of the week, from 0 for Sunday to 6 for Saturday.</summary>
    public int DayOfWeek = (int)time.DayOfWeek;
    public int DayOfYear = time.DayOfYear;
}
