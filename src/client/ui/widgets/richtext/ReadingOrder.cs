using System.Runtime.InteropServices;

namespace Trelm.UI;

/// <summary>Lets the pieces of each line follow each other as they are read: words from the right go on to the left.</summary>
static class ReadingOrder
{
    /// <summary>Stands for a picture, a button or any other object.</summary>
    public const string Thing = "\uFFFC";

    /// <summary>Shows nothing, but lets signs without a letter look as they do among those that are read from the right.</summary>
    const char FromRight = '\u200F';

    /// <param name="text">All that the pieces say; breaks in it part paragraphs.</param>
    /// <param name="width">Of the whole text: in a language that reads from the right, lines begin there.</param>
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
            // blanks at the end of a line stand where it ends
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
