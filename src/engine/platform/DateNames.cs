using System.Globalization;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>
/// Date formats with the names of months and days in the user's language. Everything else is written the same way in every country.
/// </summary>
public static partial class DateNames
{
    /// <summary>The C library numbers its texts by category, and within it.</summary>
    const int Encoding = 14, Times = 2 << 16, ShortDays = Times, Days = Times + 7, ShortMonths = Times + 14, Months = Times + 26, Morning = Times + 38, Evening = Times + 39;

    const int EncodingAndTimes = 0b101;

    /// <summary>The date format for the language that the user has set.</summary>
    public static DateTimeFormatInfo Local { get; } = Read("");

    /// <summary>Reads the names of a locale from the C library. They stay English when the system does not know the locale.</summary>
    internal static DateTimeFormatInfo Read(string locale)
    {
        var format = (DateTimeFormatInfo)DateTimeFormatInfo.InvariantInfo.Clone();
        nint names;
        try { names = newlocale(EncodingAndTimes, locale, 0); }
        catch (Exception exception) when (exception is DllNotFoundException or EntryPointNotFoundException) { return format; }
        if (names == 0) return format;
        if (Texts(Encoding, 1)[0] == "UTF-8")
        {
            (format.DayNames, format.AbbreviatedDayNames) = (Texts(Days, 7), Texts(ShortDays, 7));
            // .NET requires 13 months, because some calendars have that many.
            format.MonthNames = format.MonthGenitiveNames = [.. Texts(Months, 12), ""];
            format.AbbreviatedMonthNames = format.AbbreviatedMonthGenitiveNames = [.. Texts(ShortMonths, 12), ""];
            (format.AMDesignator, format.PMDesignator) = (Texts(Morning, 1)[0], Texts(Evening, 1)[0]);
        }
        freelocale(names);
        return format;

        string[] Texts(int first, int count)
        {
            var texts = new string[count];
            for (var i = 0; i < count; i++) texts[i] = Marshal.PtrToStringUTF8(nl_langinfo_l(first + i, names)) ?? "";
            return texts;
        }
    }

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)] private static partial nint newlocale(int categories, string locale, nint basis);
    [LibraryImport("libc")] private static partial nint nl_langinfo_l(int item, nint locale);
    [LibraryImport("libc")] private static partial void freelocale(nint locale);
}
