using System.Runtime.InteropServices;

namespace Trelm.UI;

/// <summary>
/// Arranges the pieces of each line of a rich text in reading order, so that languages such as Arabic run from right to left.
/// </summary>
static class ReadingOrder
{
    /// <summary>The character that stands for a picture, a button or any other object in the text of all pieces.</summary>
    public const string ObjectCharacter = "\uFFFC";

    /// <summary>
    /// Unicode's invisible right-to-left mark. Each piece has a label of its own, which needs this mark to draw brackets and other signs as
    /// in right-to-left text.
    /// </summary>
    const char RightToLeftMark = '\u200F';

    /// <summary>
    /// Sets the horizontal position of all pieces. Does nothing if the text has no right-to-left letters, because the pieces are in the
    /// right order then.
    /// </summary>
    /// <param name="text">The text of all pieces together. Line breaks in it separate paragraphs.</param>
    /// <param name="width">Width of the rich text. In a right-to-left language, lines start at this distance from the left.</param>
    public static void Apply(List<RichPiece> pieces, string text, float width)
    {
        if (!Bidi.IsNeeded(text)) return;
        var levels = ResolveLevels(text);
        var allPieces = CollectionsMarshal.AsSpan(pieces);
        // Successive pieces with the same line number form a line.
        var start = 0;
        while (start < allPieces.Length)
        {
            var end = start + 1;
            while (end < allPieces.Length && allPieces[end].Line == allPieces[start].Line) end++;
            ArrangeLine(allPieces[start..end], text, levels, width);
            start = end;
        }
    }

    /// <summary>Returns the embedding level of each character. Characters with an odd level are read from right to left.</summary>
    static sbyte[] ResolveLevels(string text)
    {
        var levels = new sbyte[text.Length];
        // Bidi.Resolve takes a single paragraph, so divide the text at its line breaks.
        var start = 0;
        while (start < text.Length)
        {
            var lineBreak = text.IndexOf('\n', start);
            var end = lineBreak >= 0 ? lineBreak : text.Length;
            Bidi.Resolve(text.AsSpan(start, end - start), UILabel.IsArabic, levels.AsSpan(start));
            start = end + 1;
        }
        return levels;
    }

    /// <summary>
    /// Places the pieces of one line. The embedding level of a piece tells how it is read: left to right if the level is even, and right to
    /// left if it is odd.
    /// </summary>
    static void ArrangeLine(Span<RichPiece> line, string text, sbyte[] levels, float width)
    {
        var pieceLevels = new sbyte[line.Length];
        var visualOrder = new int[line.Length];
        var languageLevel = (sbyte)(UILabel.IsArabic ? 1 : 0);
        var isTrailingSpace = true;
        for (var i = line.Length - 1; i >= 0; i--)
        {
            ref var piece = ref line[i];
            var pieceText = text[piece.Text];
            // Spaces at the end of a line follow the direction of the language, so that they stay at the end of the line.
            isTrailingSpace &= pieceText == " ";
            // Any other piece has the lowest embedding level of its characters. Characters with a higher level, such as a number after
            // Arabic letters, are read in another direction than the rest. The label of the piece arranges them itself.
            pieceLevels[i] = isTrailingSpace ? languageLevel : levels[piece.Text].Min();

            // Signs such as brackets need a mark to be drawn in the direction of their piece.
            var isRightToLeft = pieceLevels[i] % 2 != 0;
            if (!isRightToLeft || piece.Element is not RichElementText element) continue;
            var hasSigns = pieceText.Any(static character => character != ' ' && !char.IsLetter(character));
            if (!hasSigns) continue;
            var proxy = (RichElementTextProxy)RichTextManager.GetOrCreateProxy(element);
            proxy.SetText(piece.Object, element, pieceText + RightToLeftMark);
        }

        // Place the pieces from left to right in the order in which they are seen.
        Bidi.Order(pieceLevels, visualOrder);
        // Until now, the pieces are placed as if all text ran from left to right. So the free space begins where the last piece ends.
        var freeWidth = width - line[^1].Left - line[^1].Size.X;
        // In a right-to-left language, the line begins at the right side of the text, so the free space is on the left.
        var left = UILabel.IsArabic ? freeWidth : 0f;
        foreach (var i in visualOrder)
        {
            line[i].Left = left;
            left += line[i].Size.X;
        }
    }
}
