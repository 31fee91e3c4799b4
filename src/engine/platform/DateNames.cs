using System.Globalization;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>
/// Date formats with the names of months and days in the user's language. Everything else in a date is the same for all languages.
/// </summary>
public static partial class DateNames
{
    // The numbers by which the C function nl_langinfo_l finds its texts. The upper 16 bits select a category of texts, and the lower 16
    // bits a text in this category.
    const int Encoding = 14;
    const int Times = 2 << 16;
    const int ShortDays = Times;
    const int Days = Times + 7;
    const int ShortMonths = Times + 14;
    const int Months = Times + 26;
    const int Morning = Times + 38;
    const int Evening = Times + 39;

    /// <summary>The categories that newlocale has to load, with one bit for each: the text encoding and the time formats.</summary>
    const int EncodingAndTimes = 0b101;

    /// <summary>The date format for the language that the user has set.</summary>
    public static DateTimeFormatInfo Local { get; } = Read("");

    /// <summary>Reads the names from the C library. The names are English if the system doesn't have this locale.</summary>
    internal static DateTimeFormatInfo Read(string locale)
    {
        var format = (DateTimeFormatInfo)DateTimeFormatInfo.InvariantInfo.Clone();
        nint names;
        try { names = newlocale(EncodingAndTimes, locale, 0); }
        catch (Exception exception) when (exception is DllNotFoundException or EntryPointNotFoundException) { return format; }
        if (names == 0) return format;
        if (ReadTexts(Encoding, count: 1)[0] == "UTF-8")
        {
            format.DayNames = ReadTexts(Days, 7);
            format.AbbreviatedDayNames = ReadTexts(ShortDays, 7);
            // .NET expects 13 names of months, because some calendars have a 13th month.
            format.MonthNames = format.MonthGenitiveNames = [.. ReadTexts(Months, 12), ""];
            format.AbbreviatedMonthNames = format.AbbreviatedMonthGenitiveNames = [.. ReadTexts(ShortMonths, 12), ""];
            format.AMDesignator = ReadTexts(Morning, count: 1)[0];
            format.PMDesignator = ReadTexts(Evening, count: 1)[0];
        }
        freelocale(names);
        return format;

        // Returns several texts of the C library whose numbers follow each other, beginning with the given one.
        string[] ReadTexts(int first, int count)
        {
            var texts = new string[count];
            for (var i = 0; i < count; i++) texts[i] = Marshal.PtrToStringUTF8(nl_langinfo_l(first + i, names)) ?? "";
            return texts;
        }
    }

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint newlocale(int categories, string locale, nint basis);
    [LibraryImport("libc")] private static partial nint nl_langinfo_l(int item, nint locale);
    [LibraryImport("libc")] private static partial void freelocale(nint locale);
}
