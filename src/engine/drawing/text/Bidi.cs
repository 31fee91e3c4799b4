using System.Buffers;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>
/// Finds out which parts of a paragraph read from right to left, with the Unicode bidirectional algorithm of the library FriBidi.
/// </summary>
public static partial class Bidi
{
    const string Library = "libfribidi.so.0";
    const int RightToLeft = 0x111, ByFirstLetter = 0x40;

    // Characters that can make text read from right to left: Hebrew to Arabic Extended, their presentation forms, the surrogates of
    // right-to-left scripts, and the control characters that change the direction.
    static readonly SearchValues<char> turning = SearchValues.Create(
        [.. Range(0x590, 0x8FF), .. Range(0xFB1D, 0xFDFF), .. Range(0xFE70, 0xFEFE), .. Range(0xD802, 0xD803), .. Range(0xD83A, 0xD83B),
         '\u200F', '\u202B', '\u202E', '\u2067', '\u2068']);

    static bool missing;

    /// <summary>Returns true when some of the text may read from right to left. Otherwise the level of every character is 0.</summary>
    public static bool IsNeeded(ReadOnlySpan<char> text) => text.ContainsAny(turning);

    /// <summary>Writes the embedding level of each character. Characters with an odd level read from right to left.</summary>
    /// <param name="rightToLeft">
    /// True when a single right-to-left letter makes the whole paragraph read that way. Otherwise its first letter decides.
    /// </param>
    /// <returns>True when the paragraph as a whole reads from right to left.</returns>
    public static unsafe bool Resolve(ReadOnlySpan<char> paragraph, bool rightToLeft, Span<sbyte> levels)
    {
        var length = paragraph.Length;
        var rented = ArrayPool<uint>.Shared.Rent(length * 3);
        // FriBidi expects one code point per character. Its first UTF-16 unit gets this code point, and the second becomes a joiner
        // (U+200D), which takes the level of the character before it.
        for (var i = 0; i < length; i++)
            rented[i] = char.IsLowSurrogate(paragraph[i]) ? 0x200D
                : i + 1 < length && char.IsSurrogatePair(paragraph[i], paragraph[i + 1]) ? (uint)char.ConvertToUtf32(paragraph[i], paragraph[i + 1])
                : paragraph[i];
        var direction = ByFirstLetter;
        try
        {
            fixed (uint* points = rented)
            fixed (sbyte* level = levels)
            {
                uint* types = points + length, brackets = types + length;
                GetTypes(points, length, types);
                GetBrackets(points, length, types, brackets);
                for (var i = 0; rightToLeft && i < length; i++)
                    if ((types[i] & RightToLeft) == RightToLeft) direction = RightToLeft;
                if (GetLevels(types, brackets, length, &direction, level) == 0) levels[..length].Clear();
            }
        }
        catch (DllNotFoundException)
        {
            if (!missing) Log.Error($"{Library} is not installed: texts that mix reading directions come out in the wrong order.");
            missing = true;
        }
        if (missing) levels[..length].Fill(1);
        ArrayPool<uint>.Shared.Return(rented);
        return missing || (direction & 1) != 0;
    }

    /// <summary>Computes the order in which the parts of a line appear from left to right, from the embedding level of each part.</summary>
    public static void Order(ReadOnlySpan<sbyte> levels, Span<int> seen)
    {
        sbyte highest = 0;
        for (var i = 0; i < levels.Length; i++) (seen[i], highest) = (i, Math.Max(highest, levels[i]));
        for (var level = highest; level > 0; level--)
            for (int i = 0, end; i < seen.Length; i = end + 1)
            {
                for (end = i; end < seen.Length && levels[seen[end]] >= level;) end++;
                seen[i..end].Reverse();
            }
    }

    static char[] Range(int first, int last) => [.. Enumerable.Range(first, last - first + 1).Select(i => (char)i)];

    [LibraryImport(Library, EntryPoint = "fribidi_get_bidi_types")]
    private static unsafe partial void GetTypes(uint* text, int length, uint* types);

    [LibraryImport(Library, EntryPoint = "fribidi_get_bracket_types")]
    private static unsafe partial void GetBrackets(uint* text, int length, uint* types, uint* brackets);

    [LibraryImport(Library, EntryPoint = "fribidi_get_par_embedding_levels_ex")]
    private static unsafe partial sbyte GetLevels(uint* types, uint* brackets, int length, int* direction, sbyte* levels);
}
