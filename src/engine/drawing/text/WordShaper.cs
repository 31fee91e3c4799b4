using System.Globalization;
using HarfBuzzSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Trelm.Engine;

/// <summary>Converts words to glyphs, and caches the results. Characters that the font lacks are taken from other fonts.</summary>
sealed class WordShaper(Font font)
{
    const int MostKept = 16384;

    // Switch off ligatures, because each letter needs its own glyph to be coloured, moved or clicked separately.
    static readonly Feature[] features = [new(Tag.Parse("liga"), 0), new(Tag.Parse("clig"), 0)];

    static readonly Buffer buffer = new();
    static readonly List<ShapedGlyph> glyphs = [];

    readonly Dictionary<string, ShapedWord>[] kept = [[], [], [], []];

    public void Clear()
    {
        foreach (var words in kept) words.Clear();
    }

    public ShapedWord Shape(ReadOnlySpan<char> word, bool bold, bool rightToLeft)
    {
        var words = kept[(bold ? 1 : 0) | (rightToLeft ? 2 : 0)];
        var byText = words.GetAlternateLookup<ReadOnlySpan<char>>();
        if (byText.TryGetValue(word, out var shaped)) return shaped;
        if (words.Count >= MostKept) words.Clear();
        return byText[word] = ShapeAnew(word, bold, rightToLeft);
    }

    ShapedWord ShapeAnew(ReadOnlySpan<char> word, bool bold, bool rightToLeft)
    {
        glyphs.Clear();
        var width = 0f;
        for (int start = 0, end; start < word.Length; start = end)
        {
            var from = FontAt(word, start, bold);
            for (end = start + Length(word, start); end < word.Length && FontAt(word, end, bold, from) == from;) end += Length(word, end);
            width += ShapePart(word, start, end, from, bold && !from.IsBold, rightToLeft, width);
        }
        var shaped = glyphs.ToArray();
        // The glyphs of a right-to-left word were placed from its right end. Move them, so that their positions count from its left end.
        if (rightToLeft)
            foreach (ref var glyph in shaped.AsSpan()) glyph.X += width;
        return new(shaped, width);
    }

    static float ShapePart(ReadOnlySpan<char> word, int start, int end, Font from, bool bolder, bool rightToLeft, float before)
    {
        buffer.ClearContents();
        buffer.Direction = rightToLeft ? Direction.RightToLeft : Direction.LeftToRight;
        buffer.AddUtf16(word, start, end - start);
        buffer.GuessSegmentProperties();
        from.Shaping.Shape(buffer, features);

        var infos = buffer.GetGlyphInfoSpan();
        var places = buffer.GetGlyphPositionSpan();
        var scale = 1f / from.UnitsPerEm;
        var width = 0f;
        foreach (ref readonly var place in places) width += place.XAdvance * scale;
        var pen = rightToLeft ? -before - width : before;
        var first = glyphs.Count;
        for (var i = 0; i < infos.Length; i++)
        {
            var advance = places[i].XAdvance * scale;
            glyphs.Add(new(new(from.Number, bolder, (ushort)infos[i].Codepoint), (int)infos[i].Cluster, pen + places[i].XOffset * scale, places[i].YOffset * scale, advance));
            pen += advance;
        }
        if (rightToLeft) glyphs.Reverse(first, glyphs.Count - first);
        return width;
    }

    /// <summary>
    /// Returns the font for the character at an index. Marks use the font of the letter before them, and quotes and dashes that of the
    /// letters beside them.
    /// </summary>
    Font FontAt(ReadOnlySpan<char> word, int at, bool bold, Font? before = null)
    {
        var c = word[at];
        if (IsIgnorable(c) && before is not null) return before;
        var character = char.IsHighSurrogate(c) && at + 1 < word.Length ? char.ConvertToUtf32(c, word[at + 1]) : c;
        if (c >= 0x80 && CharUnicodeInfo.GetUnicodeCategory(character) is var kind)
        {
            if (kind is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark && before?.Has(character) == true) return before;
            if (IsSharedPunctuation(c))
            {
                var neighbour = before ?? (at + 1 < word.Length && !IsSharedPunctuation(word[at + 1]) ? FontAt(word, at + 1, bold) : null);
                if (neighbour?.Has(character) == true) return neighbour;
            }
        }
        return font.For(character, bold);
    }

    static bool IsSharedPunctuation(char c) => c is '\u00B7' or >= '\u2010' and <= '\u2027';

    static bool IsIgnorable(char c) => c is >= '\u200B' and <= '\u200F' or >= '\u202A' and <= '\u202E' or >= '\u2060' and <= '\u206F' or >= '\uFE00' and <= '\uFE0F';

    static int Length(ReadOnlySpan<char> word, int at) => char.IsHighSurrogate(word[at]) && at + 1 < word.Length ? 2 : 1;
}
