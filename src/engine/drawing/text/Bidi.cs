using System.Buffers;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>
/// Finds out which parts of a paragraph read from right to left, with the Unicode bidirectional algorithm of the library FriBidi.
/// </summary>
public static partial class Bidi
{
    const string Library = "libfribidi.so.0";

    /// <summary>
    /// Bits that FriBidi sets in the type of every right-to-left letter. As the direction of a paragraph, the same value means right to
    /// left.
    /// </summary>
    const int RightToLeft = 0x111;

    /// <summary>The direction that tells FriBidi to let the first letter of the paragraph decide.</summary>
    const int ByFirstLetter = 0x40;

    /// <summary>
    /// Characters that can make text read from right to left: Hebrew to Arabic Extended, their presentation forms, the surrogates of
    /// right-to-left scripts, and the control characters that change the direction.
    /// </summary>
    static readonly SearchValues<char> rightToLeftCharacters = SearchValues.Create(
        [.. Range(0x590, 0x8FF), .. Range(0xFB1D, 0xFDFF), .. Range(0xFE70, 0xFEFE), .. Range(0xD802, 0xD803), .. Range(0xD83A, 0xD83B),
         '\u200F', '\u202B', '\u202E', '\u2067', '\u2068']);

    static bool isLibraryMissing;

    /// <summary>Returns true when some of the text may read from right to left. Otherwise the level of every character is 0.</summary>
    public static bool IsNeeded(ReadOnlySpan<char> text) => text.ContainsAny(rightToLeftCharacters);

    /// <summary>
    /// Writes the embedding level of each character to <paramref name="levels"/>. Characters with an odd level read from right to left.
    /// </summary>
    /// <param name="rightToLeft">
    /// True when a single right-to-left letter makes the whole paragraph read that way. Otherwise its first letter decides.
    /// </param>
    /// <returns>True when the paragraph as a whole reads from right to left.</returns>
    public static unsafe bool Resolve(ReadOnlySpan<char> paragraph, bool rightToLeft, Span<sbyte> levels)
    {
        var length = paragraph.Length;
        // FriBidi needs three lists of the same length: code points, types and brackets. Store them one after the other in one array.
        var rented = ArrayPool<uint>.Shared.Rent(length * 3);
        for (var i = 0; i < length; i++) rented[i] = CodePointAt(paragraph, i);
        var direction = ByFirstLetter;
        try
        {
            fixed (uint* points = rented)
            fixed (sbyte* level = levels)
            {
                var types = points + length;
                var brackets = types + length;
                GetTypes(points, length, types);
                GetBrackets(points, length, types, brackets);
                for (var i = 0; rightToLeft && i < length; i++)
                    if ((types[i] & RightToLeft) == RightToLeft) direction = RightToLeft;
                // FriBidi writes the direction that it has found to "direction". Odd values mean right to left.
                var hasFailed = GetLevels(types, brackets, length, &direction, level) == 0;
                if (hasFailed) levels[..length].Clear();
            }
        }
        catch (DllNotFoundException)
        {
            if (!isLibraryMissing) Log.Error($"{Library} is not installed. Texts that mix reading directions are in the wrong order.");
            isLibraryMissing = true;
        }
        // Only texts with right-to-left characters get here (see IsNeeded). Without the library, the whole paragraph reads from right to
        // left.
        if (isLibraryMissing) levels[..length].Fill(1);
        ArrayPool<uint>.Shared.Return(rented);
        return isLibraryMissing || (direction & 1) != 0;
    }

    /// <summary>
    /// Returns the code point that FriBidi gets for a UTF-16 unit. For the first unit of a surrogate pair, this is the whole character. The
    /// second unit becomes a joiner, which takes the level of the character before it.
    /// </summary>
    static uint CodePointAt(ReadOnlySpan<char> text, int index)
    {
        const uint joiner = 0x200D;
        var unit = text[index];
        if (char.IsLowSurrogate(unit)) return joiner;
        var isPair = index + 1 < text.Length && char.IsSurrogatePair(unit, text[index + 1]);
        return isPair ? (uint)char.ConvertToUtf32(unit, text[index + 1]) : unit;
    }

    /// <summary>
    /// Computes the order in which the parts of a line appear from left to right. <paramref name="levels"/> has the embedding level of each
    /// part, and <paramref name="order"/> receives the indices of the parts.
    /// </summary>
    public static void Order(ReadOnlySpan<sbyte> levels, Span<int> order)
    {
        sbyte highest = 0;
        for (var i = 0; i < levels.Length; i++)
        {
            order[i] = i;
            highest = Math.Max(highest, levels[i]);
        }
        // Each higher level is a piece of text inside a text with the opposite direction. Begin with the innermost pieces, and reverse the
        // order of the parts in each piece.
        for (var level = highest; level > 0; level--)
        {
            var start = 0;
            while (start < order.Length)
            {
                var end = start;
                while (end < order.Length && levels[order[end]] >= level) end++;
                order[start..end].Reverse();
                start = end + 1;
            }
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
