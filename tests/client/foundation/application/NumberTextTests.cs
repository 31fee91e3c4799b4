using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class NumberTextTests : RunTest
{
    [Theory]
    [InlineData(9999, "ENG", "9999")]
    [InlineData(9999, "CHS", "9999")]
    [InlineData(10050, "ENG", "10k")]
    [InlineData(20100, "ENG", "20.1k")]
    [InlineData(20100, "CHS", "2.01万")]     // the cut must not fall into the binary fraction
    [InlineData(1150000000, "ENG", "1.15b")]
    [InlineData(56789, "ENG", "56.7k")]
    [InlineData(5000000, "FR", "5,000k")]
    [InlineData(12345678, "ENG", "12.3m")]
    [InlineData(1250000000, "ENG", "1.25b")]
    [InlineData(1100000000, "ENG", "1.1b")]
    [InlineData(1009000000, "ENG", "1b")]
    [InlineData(1234000000000, "ENG", "1,234b")]
    [InlineData(12345, "CHS", "1.23万")]
    [InlineData(123456, "CHS", "12.3万")]
    [InlineData(1234567, "CHT", "123萬")]
    [InlineData(250000000, "CHT", "2.5億")]
    public void Large_numbers_are_shortened(double value, string language, string shown) =>
        Assert.Equal(shown, NumberText.Short(value, language));

    [Fact]
    public void They_are_written_in_the_players_language()
    {
        KeyValueStore.Set("lang", LangDefine.CHS);
        Assert.Equal("1.23万", GameUtil.ConvertNumFormat(12345));
    }
}
