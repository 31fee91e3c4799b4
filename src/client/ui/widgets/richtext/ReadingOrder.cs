using System.Runtime.InteropServices;

namespace Trelm.UI;

/// <summary>Lets words that are read from the right follow each other to the left.</summary>
static class ReadingOrder
{
    const int FromRight = -1, FromLeft = 1, Number = 2, Joint = 3;

    /// <summary>Numbers read from the left, but go along with the words before them; a joint holds two of them together.</summary>
    public static int Of(string text)
    {
        var isNumber = false;
        foreach (var c in text)
        {
            if (c is >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFE') return FromRight;
            if (char.IsLetter(c)) return FromLeft;
            isNumber |= char.IsDigit(c);
        }
        return isNumber ? Number : text is ":" or "." or "," or "/" ? Joint : 0;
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
                MirrorRuns(line, FromLeft);
            }
            else MirrorRuns(line, FromRight);
            start = end;
        }
    }

    /// <summary>Neighbours of one reading change places, together with the blanks between them.</summary>
    static void MirrorRuns(Span<RichPiece> line, int reading)
    {
        for (var start = 0; start < line.Length; start++)
        {
            if (line[start].Reading != reading && (reading == FromRight || line[start].Reading != Number)) continue;
            var last = start;
            for (var i = start + 1; i < line.Length && line[i].Reading != -reading; i++)
                if (line[i].Reading == reading || line[i].Reading == Number) last = i;
            var run = line[start..(last + 1)];
            Mirror(run);
            if (reading == FromRight) MirrorNumbers(run);
            start = last;
        }
    }

    /// <summary>A time or a sum stays in its order among words that are read from the right.</summary>
    static void MirrorNumbers(Span<RichPiece> run)
    {
        for (var start = 0; start < run.Length; start++)
        {
            if (run[start].Reading != Number) continue;
            var last = start;
            while (last + 2 < run.Length && run[last + 1].Reading == Joint && run[last + 2].Reading == Number) last += 2;
            Mirror(run[start..(last + 1)]);
            start = last;
        }
    }

    static void Mirror(Span<RichPiece> run) =>
        Mirror(run, MathF.Min(run[0].Left, run[^1].Left), MathF.Max(run[0].Left + run[0].Size.X, run[^1].Left + run[^1].Size.X));

    static void Mirror(Span<RichPiece> run, float left, float right)
    {
        foreach (ref var piece in run) piece.Left = left + right - piece.Left - piece.Size.X;
    }
}
