using System.Globalization;

namespace Trelm.Engine.Tests;

public sealed class DateNamesTests
{
    /// <summary>
    /// Reads the locale "C", which every system has, and compares its names with the English names of .NET. The C library finds its texts
    /// by numbers, so another name would come back if <see cref="DateNames"/> used a wrong number.
    /// </summary>
    [Fact]
    public void Names_of_days_and_months_are_read_from_the_system()
    {
        var format = DateNames.Read("C.UTF-8");
        const string allNames = "ddd dddd d MMM MMMM tt";
        // These steps reach all months and all days of the week, in the morning and in the evening.
        for (var day = new DateTime(2024, 1, 1, 9, 0, 0); day.Year == 2024; day = day.AddDays(29).AddHours(12))
            Assert.Equal(day.ToString(allNames, CultureInfo.InvariantCulture), day.ToString(allNames, format));
        // An unknown locale gives the invariant format, which separates the parts of a date by a slash.
        Assert.Equal("01/02", new DateTime(2024, 1, 2).ToString("MM/dd", DateNames.Read("no such locale")));
    }
}
