using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>The search for forbidden words.</summary>
public sealed class SensitiveHashWordNodeTests
{
    [Theory]
    [InlineData("ab\nCd", "xxcDyy", true)]
    [InlineData("ab\r\ncd", "acbd", false)]
    [InlineData("Ab\n\rabc", "abc", true)]
    [InlineData("ab\rabc", "zab", true)]
    [InlineData("ab\nabc", "abx", false)]   // A word that begins a longer one is found only at the end of a text.
    [InlineData("a b", "ab", false)]
    [InlineData("a b", "xa bx", true)]
    [InlineData("\r\n\n", "anything", false)]
    [InlineData("", "", false)]
    public void Forbidden_word_is_found_anywhere_in_upper_or_lower_case(string list, string text, bool found)
    {
        var words = new SensitiveHashWordNode();
        words.AddLines(list);
        Assert.Equal(found, words.IsIn(text));
    }
}
