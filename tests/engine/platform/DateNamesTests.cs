using System.Globalization;

namespace Trelm.Engine.Tests;

public sealed class DateNamesTests
{
    /// <summary>The one locale that every system has brings the English names: any other number would bring other texts.</summary>
    [Fact]
    public void Names_stand_where_they_are_looked_for()
    {
        var format = DateNames.Read("C.UTF-8");
        for (var day = new DateTime(2024, 1, 1, 9, 0, 0); day.Year == 2024; day = day.AddDays(29).AddHours(12))
            Assert.Equal(day.ToString("ddd dddd d MMM MMMM tt", CultureInfo.InvariantCulture), day.ToString("ddd dddd d MMM MMMM tt", format));
        Assert.Equal("01/02", new DateTime(2024, 1, 2).ToString("MM/dd", DateNames.Read("no such locale")));
    }
}
