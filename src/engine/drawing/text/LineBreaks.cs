using System.Buffers;
using System.Globalization;

namespace Trelm.Engine;

/// <summary>
/// Finds the places where a line can end: after spaces and hyphens, and beside ideographs. Punctuation is not separated from the ideograph
/// to which it belongs.
/// </summary>
public static class LineBreaks
{
    /// <summary>Joins the characters beside it into one, for example into a single emoji.</summary>
    const char Joiner = '\u200D';

    /// <summary>Characters that no line may begin with, such as closing brackets and small kana.</summary>
    static readonly SearchValues<char> neverFirst = SearchValues.Create(
        ",.:;!?)]}%'\"\u2019\u201D\u2026\u2014\u00B7\u2030\u2103\u3001\u3002\u3005\u3009\u300B\u300D\u300F\u3011\u3015\u3017\u30FC" +
        "\uFF01\uFF05\uFF09\uFF0C\uFF0E\uFF1A\uFF1B\uFF1F\uFF3D\uFF5D\u3041\u3043\u3045\u3047\u3049\u3063\u3083\u3085\u3087" +
        "\u30A1\u30A3\u30A5\u30A7\u30A9\u30C3\u30E3\u30E5\u30E7");

    /// <summary>Characters that no line may end with, such as opening brackets.</summary>
    static readonly SearchValues<char> neverLast = SearchValues.Create(
        "([{$#\u00A5\u2018\u201C\u3008\u300A\u300C\u300E\u3010\u3014\u3016\uFF08\uFF3B\uFF5B\uFFE5");

    /// <summary>
    /// Returns true for a space at which a line can end. No-break spaces and the figure space (U+2007) are not among them.
    /// </summary>
    public static bool IsSpace(char c) => c is ' ' or '\u3000' or '\t' or >= '\u2000' and <= '\u200B' and not '\u2007';

    /// <summary>Returns the index behind the word that begins at a position. Successive spaces also count as one word.</summary>
    public static int FindWordEnd(ReadOnlySpan<char> text, int start)
    {
        var isSpace = IsSpace(text[start]);
        var end = start + 1;
        while (end < text.Length && IsSpace(text[end]) == isSpace)
        {
            var endsWord = !isSpace && CanBreakBetween(text[end - 1], text[end]);
            if (endsWord) break;
            end++;
        }
        return end;
    }

    /// <summary>Returns true when a line can end between two characters that are not spaces.</summary>
    static bool CanBreakBetween(char last, char first)
    {
        var areAscii = last < 0x80 && first < 0x80;
        if (areAscii) return last == '-' && char.IsAsciiLetter(first);
        return CanCut(last, first) && (IsIdeograph(last) || IsIdeograph(first));
    }

    /// <summary>
    /// Returns the number of characters after which a text is cut when only <paramref name="maxCount"/> characters fit on its line. The
    /// result is larger than that only when the first letter consists of more characters.
    /// </summary>
    /// <param name="maxCount">At least 1.</param>
    public static int FindCut(ReadOnlySpan<char> text, int maxCount)
    {
        for (var count = maxCount; count > 0; count--)
            if (count == text.Length || CanCut(text[count - 1], text[count])) return count;

        // The text has no good place for a cut before the limit, so cut at the limit itself. If it is within a letter, cut behind this
        // letter.
        var end = maxCount;
        while (end < text.Length && (IsAttached(text[end]) || text[end - 1] == Joiner)) end++;
        return end;
    }

    /// <summary>
    /// Returns true when a text can be cut between two characters, without splitting a letter or putting punctuation at the wrong end of a
    /// line.
    /// </summary>
    static bool CanCut(char last, char first)
    {
        var isWithinLetter = IsAttached(first) || last == Joiner;
        return !isWithinLetter && !neverFirst.Contains(first) && !neverLast.Contains(last);
    }

    /// <summary>
    /// Returns true for ideographs, kana, Hangul and emoji, beside which a line can end without a space. Some of them consist of two
    /// surrogates, so these count as well.
    /// </summary>
    static bool IsIdeograph(char c) => c is >= '\u2E80' and <= '\uD7A3' or >= '\uF900' and <= '\uFAFF' or >= '\uFE30' and <= '\uFE4F'
        or >= '\uFF00' and <= '\uFFE6' or >= '\uD83C' and <= '\uD87F' || char.IsLowSurrogate(c);

    /// <summary>Returns true when a character belongs to the one before it, such as an accent that is a character of its own.</summary>
    public static bool IsAttached(char c) => char.IsLowSurrogate(c) || c is Joiner or >= '\uFE00' and <= '\uFE0F'
        || CharUnicodeInfo.GetUnicodeCategory(c) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark;
}
