namespace Trelm.Shell;

/// <summary>A date and time for scripts, which receive a table with these fields.</summary>
public struct ScriptDate(DateTime time)
{
    public int Year = time.Year;
    public int Month = time.Month;
    public int Day = time.Day;
    public int Hour = time.Hour;
    public int Minute = time.Minute;
    public int Second = time.Second;
    public int Millisecond = time.Millisecond;

    /// <summary>Day of the week, from 0 for Sunday to 6 for Saturday.</summary>
    public int DayOfWeek = (int)time.DayOfWeek;
    public int DayOfYear = time.DayOfYear;
}
