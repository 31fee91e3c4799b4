using System.Runtime.InteropServices;

namespace Trelm.UI;

/// <summary>Lets words that are read from the right follow each other to the left.</summary>
static class ReadingOrder
{
    public static int Of(string text)
    {
        foreach (var c in text)
        {
            if (c is >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFE') return -1;
            if (char.IsLetterOrDigit(c)) return 1;
        }
        return 0;
    }

    /// <param name="width">Of the whole text: in a language that reads from the right, lines begin there.</param>
    public static void Apply(List<RichPiece> pieces, float width)
    {
        var all = CollectionsMarshal.AsSpan(pieces);
        var turning = false;
        foreach (ref var piece in all) turning |= piece.Reading < 0;
        if (!turning) return;
        for (var start = 0; start < all.Length;)
        {
            var end = start + 1;
            while (end < all.Length && all[end].Line == all[start].Line) end++;
            var line = all[start..end];
            if (UILabel.IsArabic)
            {
                Mirror(line, 0f, width);
                MirrorRuns(line, 1);
            }
            else MirrorRuns(line, -1);
            start = end;
        }
    }

    /// <summary>Neighbours of one reading change places, together with the blanks between them.</summary>
    static void MirrorRuns(Span<RichPiece> line, int reading)
    {
        for (var start = 0; start < line.Length; start++)
        {
            if (line[start].Reading != reading) continue;
            var last = start;
            for (var i = start + 1; i < line.Length && line[i].Reading != -reading; i++)
                if (line[i].Reading == reading) last = i;
            var run = line[start..(last + 1)];
            Mirror(run, MathF.Min(run[0].Left, run[^1].Left), MathF.Max(run[0].Left + run[0].Size.X, run[^1].Left + run[^1].Size.X));
            start = last;
        }
    }

    static void Mirror(Span<RichPiece> run, float left, float right)
    {
        foreach (ref var piece in run) piece.Left = left + right - piece.Left - piece.Size.X;
    }
}
