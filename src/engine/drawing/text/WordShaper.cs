using System.Globalization;
using HarfBuzzSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Trelm.Engine;

/// <summary>
/// Converts the words of texts in one font to glyphs, and caches the results. Characters that the font lacks are taken from other fonts.
/// </summary>
sealed class WordShaper(Font font)
{
    const int MostCachedWords = 16384;

    // Switch off ligatures, because each letter needs its own glyph to be coloured, moved or clicked separately.
    static readonly Feature[] features = [new(Tag.Parse("liga"), 0), new(Tag.Parse("clig"), 0)];

    static readonly Buffer buffer = new();
    static readonly List<ShapedGlyph> glyphs = [];

    /// <summary>The cached words by their text, in four dictionaries: regular, bold, right-to-left, and bold right-to-left.</summary>
    readonly Dictionary<string, ShapedWord>[] cache = [[], [], [], []];

    public void Clear()
    {
        foreach (var words in cache) words.Clear();
    }

    /// <summary>Returns the glyphs of a word, from the cache if the word is known.</summary>
    public ShapedWord Shape(ReadOnlySpan<char> word, bool bold, bool rightToLeft)
    {
        var words = cache[(bold ? 1 : 0) | (rightToLeft ? 2 : 0)];
        var byText = words.GetAlternateLookup<ReadOnlySpan<char>>();
        if (byText.TryGetValue(word, out var shaped)) return shaped;
        if (words.Count >= MostCachedWords) words.Clear();
        return byText[word] = ShapeUncached(word, bold, rightToLeft);
    }

    /// <summary>Converts a word to glyphs, in parts whose characters use the same font.</summary>
    ShapedWord ShapeUncached(ReadOnlySpan<char> word, bool bold, bool rightToLeft)
    {
        glyphs.Clear();
        var width = 0f;
        var start = 0;
        while (start < word.Length)
        {
            var partFont = FontAt(word, start, bold);
            var end = start + LengthAt(word, start);
            while (end < word.Length && FontAt(word, end, bold, partFont) == partFont) end += LengthAt(word, end);
            var isBolder = bold && !partFont.IsBold;
            width += ShapePart(word, start, end, partFont, isBolder, rightToLeft, width);
            start = end;
        }
        var shaped = glyphs.ToArray();
        // The glyphs of a right-to-left word were placed from its right end. Move them, so that their positions count from its left end.
        if (rightToLeft)
            foreach (ref var glyph in shaped.AsSpan()) glyph.X += width;
        return new(shaped, width);
    }

    /// <summary>Adds the glyphs for a part of a word to <see cref="glyphs"/> and returns the width of the part.</summary>
    /// <param name="isBolder">True to make the glyphs bolder artificially.</param>
    /// <param name="widthBefore">Width of the parts before this one.</param>
    static float ShapePart(ReadOnlySpan<char> word, int start, int end, Font partFont, bool isBolder, bool rightToLeft, float widthBefore)
    {
        buffer.ClearContents();
        buffer.Direction = rightToLeft ? Direction.RightToLeft : Direction.LeftToRight;
        buffer.AddUtf16(word, start, end - start);
        buffer.GuessSegmentProperties();
        partFont.Shaping.Shape(buffer, features);

        var infos = buffer.GetGlyphInfoSpan();
        var places = buffer.GetGlyphPositionSpan();
        var scale = 1f / partFont.UnitsPerEm;
        var width = 0f;
        foreach (ref readonly var place in places) width += place.XAdvance * scale;
        // A right-to-left word grows to the left. Count its positions from its right end, because the width of the whole word is not known
        // yet.
        var pen = rightToLeft ? -widthBefore - width : widthBefore;
        var first = glyphs.Count;
        for (var i = 0; i < infos.Length; i++)
        {
            var id = new GlyphId(partFont.Number, isBolder, (ushort)infos[i].Codepoint);
            var character = (int)infos[i].Cluster;
            var x = pen + places[i].XOffset * scale;
            var y = places[i].YOffset * scale;
            var advance = places[i].XAdvance * scale;
            glyphs.Add(new(id, character, x, y, advance));
            pen += advance;
        }
        // The library returns glyphs from left to right, but words keep them in the order of their characters.
        if (rightToLeft) glyphs.Reverse(first, glyphs.Count - first);
        return width;
    }

    /// <summary>
    /// Returns the font for the character at an index. Marks use the font of the letter before them, and quotes and dashes use the font of
    /// the letters beside them.
    /// </summary>
    /// <param name="previousFont">The font of the character before, or null at the start of a part.</param>
    Font FontAt(ReadOnlySpan<char> word, int index, bool bold, Font? previousFont = null)
    {
        var unit = word[index];
        if (previousFont is not null && IsIgnorable(unit)) return previousFont;
        var isPair = char.IsHighSurrogate(unit) && index + 1 < word.Length;
        var character = isPair ? char.ConvertToUtf32(unit, word[index + 1]) : unit;
        var isAscii = unit < 0x80;
        if (isAscii) return font.For(character, bold);

        var previousFontCanDrawMark = previousFont is not null && IsMark(character) && previousFont.Has(character);
        if (previousFontCanDrawMark) return previousFont!;
        if (IsSharedPunctuation(unit))
        {
            var neighbourFont = previousFont;
            var isBeforeLetter = index + 1 < word.Length && !IsSharedPunctuation(word[index + 1]);
            if (neighbourFont is null && isBeforeLetter) neighbourFont = FontAt(word, index + 1, bold);
            if (neighbourFont is not null && neighbourFont.Has(character)) return neighbourFont;
        }
        return font.For(character, bold);
    }

    static bool IsMark(int character) =>
        CharUnicodeInfo.GetUnicodeCategory(character) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark;

    /// <summary>Returns true for quotes, dashes and dots, which many scripts use but draw differently.</summary>
    static bool IsSharedPunctuation(char c) => c is '\u00B7' or >= '\u2010' and <= '\u2027';

    /// <summary>Returns true for invisible characters, which need no font of their own.</summary>
    static bool IsIgnorable(char c) =>
        c is >= '\u200B' and <= '\u200F' or >= '\u202A' and <= '\u202E' or >= '\u2060' and <= '\u206F' or >= '\uFE00' and <= '\uFE0F';

    /// <summary>Returns the number of UTF-16 units of the character at an index.</summary>
    static int LengthAt(ReadOnlySpan<char> word, int index) => char.IsHighSurrogate(word[index]) && index + 1 < word.Length ? 2 : 1;
}
