using System.Buffers;
using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Finds which parts of a paragraph read from right to left, by the Unicode bidirectional algorithm of FriBidi.</summary>
public static partial class Bidi
{
    const string Library = "libfribidi.so.0";
    const int RightToLeft = 0x111, ByFirstLetter = 0x40;

    // Hebrew to Arabic Extended, the presentation forms, the surrogates of right-to-left planes, and the marks that change direction
    static readonly SearchValues<char> turning = SearchValues.Create(
        [.. Range(0x590, 0x8FF), .. Range(0xFB1D, 0xFDFF), .. Range(0xFE70, 0xFEFE), .. Range(0xD802, 0xD803), .. Range(0xD83A, 0xD83B),
         '\u200F', '\u202B', '\u202E', '\u2067', '\u2068']);

    static bool missing;

    /// <summary>Whether anything in the text can read from right to left; where not, every level is 0.</summary>
    public static bool IsNeeded(ReadOnlySpan<char> text) => text.ContainsAny(turning);

    /// <summary>Writes the embedding level of each character; odd ones read from right to left.</summary>
    /// <param name="rightToLeft">One right-to-left letter makes the whole paragraph read that way; else its first letter decides.</param>
    /// <returns>Whether the paragraph reads from right to left.</returns>
    public static unsafe bool Resolve(ReadOnlySpan<char> paragraph, bool rightToLeft, Span<sbyte> levels)
    {
        var length = paragraph.Length;
        var rented = ArrayPool<uint>.Shared.Rent(length * 3);
        // the second half of a pair counts as a joiner, which takes the level of what is before it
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

    /// <summary>Lists what stands on one line as it is seen from the left, by the level of each.</summary>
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
