using System.Runtime.InteropServices;

namespace Trelm.UI;

/// <summary>
/// Arranges the pieces of each line of a rich text in reading order, so that languages such as Arabic run from right to left.
/// </summary>
static class ReadingOrder
{
    /// <summary>The character that stands for a picture, a button or any other object in the text of all pieces.</summary>
    public const string Thing = "\uFFFC";

    /// <summary>
    /// Unicode's invisible right-to-left mark. Each piece has a label of its own, which needs this mark to draw brackets and other signs as
    /// in right-to-left text.
    /// </summary>
    const char FromRight = '\u200F';

    /// <param name="text">The text of all pieces together. Line breaks in it separate paragraphs.</param>
    /// <param name="width">Width of the rich text. In a right-to-left language, lines start at this distance from the left.</param>
    public static void Apply(List<RichPiece> pieces, string text, float width)
    {
        if (!Bidi.IsNeeded(text)) return;
        var levels = new sbyte[text.Length];
        for (int start = 0, end; start < text.Length; start = end + 1)
        {
            end = text.IndexOf('\n', start) is var found and >= 0 ? found : text.Length;
            Bidi.Resolve(text.AsSpan(start, end - start), UILabel.IsArabic, levels.AsSpan(start));
        }
        var all = CollectionsMarshal.AsSpan(pieces);
        for (int start = 0, end; start < all.Length; start = end)
        {
            for (end = start; end < all.Length && all[end].Line == all[start].Line;) end++;
            Arrange(all[start..end], text, levels, width);
        }
    }

    static void Arrange(Span<RichPiece> line, string text, sbyte[] levels, float width)
    {
        var (ranks, seen) = (new sbyte[line.Length], new int[line.Length]);
        var atEnd = true;
        for (var i = line.Length - 1; i >= 0; i--)
        {
            ref var piece = ref line[i];
            var said = text[piece.Text];
            // Spaces at the end of a line follow the direction of the language, so that they stay at the end of the line.
            atEnd &= said == " ";
            ranks[i] = atEnd ? (sbyte)(UILabel.IsArabic ? 1 : 0) : levels[piece.Text].Min();
            if (ranks[i] % 2 != 0 && piece.Element is RichElementText element && said.Any(static c => c != ' ' && !char.IsLetter(c)))
                ((RichElementTextProxy)RichTextManager.GetOrCreateProxy(element)).SetText(piece.Object, element, said + FromRight);
        }
        Bidi.Order(ranks, seen);
        var left = UILabel.IsArabic ? width - line[^1].Left - line[^1].Size.X : 0f;
        foreach (var i in seen)
        {
            line[i].Left = left;
            left += line[i].Size.X;
        }
    }
}
