namespace Trelm.Shell;

/// <summary>A date and time as scripts read it: a table with these fields.</summary>
public struct ScriptDate(DateTime time)
{
    public int Year = time.Year, Month = time.Month, Day = time.Day, Hour = time.Hour, Minute = time.Minute, Second = time.Second, Millisecond = time.Millisecond;

    /// <summary>0 for Sunday.</summary>
    public int DayOfWeek = (int)time.DayOfWeek;
    public int DayOfYear = time.DayOfYear;
}
