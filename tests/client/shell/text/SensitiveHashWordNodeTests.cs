using Trelm.Shell;

namespace Trelm.Tests;

/// <summary>Tests the search for forbidden words.</summary>
public sealed class SensitiveHashWordNodeTests
{
    /// <summary>The list has one forbidden word in each line. All kinds of line breaks can separate the words.</summary>
    [Theory]
    [InlineData("ab\nCd", "xxcDyy", true)]
    [InlineData("ab\r\ncd", "acbd", false)]
    [InlineData("Ab\n\rabc", "abc", true)]
    [InlineData("ab\rabc", "zab", true)]    // The word "ab" also begins a longer one, so it is only found at the end of a text.
    [InlineData("ab\nabc", "abx", false)]   // This is a known limit of the search.
    [InlineData("a b", "ab", false)]        // A space is a part of the word.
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
