using Trelm.Shell;

namespace Trelm.Tests;

public sealed class SensitiveHashWordNodeTests
{
    [Theory]
    [InlineData("ab\nCd", "xxcDyy", true)]
    [InlineData("ab\r\ncd", "acbd", false)]
    [InlineData("Ab\n\rabc", "abc", true)]
    [InlineData("ab\rabc", "zab", true)]
    [InlineData("ab\nabc", "abx", false)]   // where a longer word begins alike, the shorter one counts at the end only
    [InlineData("a b", "ab", false)]
    [InlineData("a b", "xa bx", true)]
    [InlineData("\r\n\n", "anything", false)]
    [InlineData("", "", false)]
    public void A_word_is_found_anywhere_in_any_case(string list, string text, bool found)
    {
        var words = new SensitiveHashWordNode();
        words.AddLines(list);
        Assert.Equal(found, words.IsIn(text));
    }
}
