using Trelm.Foundation;

namespace Trelm.Tests.Foundation;

public class NumberTextTests : RunTest
{
    [Theory]
    [InlineData(9999, "ENG", "9999")]
    [InlineData(9999, "CHS", "9999")]
    [InlineData(10050, "ENG", "10k")]
    [InlineData(20100, "ENG", "20.1k")]
    [InlineData(20100, "CHS", "2.01万")]     // 2.01 * 100 is slightly below 201 in binary, but must not be cut to 200.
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
    public void Large_numbers_are_shortened_and_cut_off_instead_of_rounded(double value, string language, string expected) =>
        Assert.Equal(expected, NumberText.Short(value, language));

    [Fact]
    public void Numbers_are_shortened_in_the_language_of_the_settings()
    {
        KeyValueStore.Set("lang", LangDefine.CHS);
        Assert.Equal("1.23万", GameUtil.ConvertNumFormat(12345));
    }
}
