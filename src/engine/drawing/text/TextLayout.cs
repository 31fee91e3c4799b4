using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>Lays a text out: read it, arrange it in lines, place its glyphs. A later step can be taken again without the ones before.</summary>
public sealed class TextLayout
{
    /// <summary>From the top of a line to its baseline, as a share of the font size: capitals, digits and ideographs stand in the middle.</summary>
    public const float Baseline = 0.88f;

    /// <summary>From one line to the next, as a share of the font size. A single line is as high as the font size.</summary>
    public const float LinePitch = 1.25f;

    /// <summary>No language needs more on one letter: a pile of them would cover the lines above.</summary>
    const int MostMarks = 3;

    /// <summary>Where marks begin, and one that shows nothing.</summary>
    const char FirstMark = '\u0300', NoMark = '\uFE00';

    /// <summary>An endless word is shaped in pieces, so that cutting it into lines stays cheap.</summary>
    const int LongestPart = 64;

    readonly List<Part> read = [], parts = [];
    readonly List<TextLine> lines = [];
    readonly List<TextGlyph> glyphs = [];
    Font font = null!;
    char[] text = [];
    sbyte[] levels = [];
    int[] order = [];
    float size;

    /// <summary>The widest line and the height of all.</summary>
    public Vector2 Size { get; private set; }

    /// <summary>Whether a word had to be cut because it is wider than a line.</summary>
    public bool HasCutWords { get; private set; }

    public ReadOnlySpan<TextLine> Lines => CollectionsMarshal.AsSpan(lines);

    /// <summary>In the order of the text; spaces are among them.</summary>
    public ReadOnlySpan<TextGlyph> Glyphs => CollectionsMarshal.AsSpan(glyphs);

    public static float HeightOf(int lineCount, float size) => lineCount < 1 ? 0f : size * (1f + (lineCount - 1) * LinePitch);

    /// <summary>How many lines a height holds; at least one.</summary>
    public static int LinesIn(float height, float size) => Math.Max(1, (int)((height / size - 1f) / LinePitch + 1.001f));

    /// <param name="bold">For each character whether it is bold; empty where none is.</param>
    /// <param name="rightToLeft">Makes every paragraph with right-to-left letters read that way, else its first letter decides.</param>
    public void Read(Font font, ReadOnlySpan<char> text, ReadOnlySpan<bool> bold = default, bool rightToLeft = false)
    {
        this.font = font;
        read.Clear();
        if (this.text.Length < text.Length) (this.text, levels) = (new char[text.Length * 2], new sbyte[text.Length * 2]);
        var clean = this.text.AsSpan(0, text.Length);
        Clean(text, clean);
        for (var start = 0; start <= clean.Length;)
        {
            var length = clean[start..].IndexOf('\n');
            var end = length < 0 ? clean.Length : start + length;
            ReadParagraph(clean, start, end, bold, rightToLeft);
            start = end + 1;
        }
    }

    /// <summary>Breaks the text into lines no wider than a width, as far as it has such.</summary>
    public void Arrange(float size, float width = float.PositiveInfinity, int maxLines = int.MaxValue)
    {
        this.size = size;
        HasCutWords = false;
        parts.Clear();
        parts.AddRange(read);
        lines.Clear();
        glyphs.Clear();

        // a rounding error must not push a word from a line made to its measure
        var room = width / size + 0.0001f;
        var pen = 0f;
        int lineStart = 0, breakAt = 0;
        for (var i = 0; i < parts.Count && lines.Count < maxLines; i++)
        {
            var part = parts[i];
            if (part.Kind == PartKind.ParagraphEnd)
            {
                EndLine(lineStart, i, endsParagraph: true);
                lineStart = breakAt = i + 1;
                pen = 0f;
                continue;
            }
            if (part.CanBreakBefore) breakAt = i;
            if (part.Kind == PartKind.Space || pen + part.Word.Width <= room)
            {
                pen += part.Word.Width;
                continue;
            }
            if (breakAt == lineStart)
            {
                var count = CharactersIn(part, room - pen);
                if (count == 0 && i == lineStart) count = CharactersIn(part, 0f, atLeastOne: true);
                if (count > 0 && count < part.Length) Cut(i++, count);
                else if (count > 0)
                {
                    pen += part.Word.Width;
                    continue;
                }
                HasCutWords = true;
                breakAt = i;
            }
            EndLine(lineStart, breakAt, endsParagraph: false);
            i = breakAt - 1;
            lineStart = breakAt;
            pen = 0f;
        }

        var widest = 0f;
        foreach (ref readonly var line in Lines) widest = MathF.Max(widest, line.Width);
        Size = new(widest, HeightOf(lines.Count, size));
    }

    /// <summary>Puts the glyphs of all lines into a box.</summary>
    public void Place(float boxWidth, TextAlignment alignment = TextAlignment.Left)
    {
        glyphs.Clear();
        var all = CollectionsMarshal.AsSpan(parts);
        for (var l = 0; l < lines.Count; l++)
        {
            ref var line = ref CollectionsMarshal.AsSpan(lines)[l];
            var free = boxWidth - line.Width;
            line.Left = alignment switch
            {
                TextAlignment.Center => free * 0.5f,
                TextAlignment.Right => free,
                TextAlignment.Justified when line.RightToLeft && line.EndsParagraph => free,
                _ => 0f,
            };
            var onLine = all[line.FirstPart..line.LastPart];
            PlaceParts(onLine, line, alignment == TextAlignment.Justified && !line.EndsParagraph ? free : 0f);
            var baseline = -size * (Baseline + l * LinePitch);
            foreach (ref readonly var part in onLine)
                foreach (ref readonly var glyph in part.Word.Glyphs.AsSpan())
                    glyphs.Add(new(glyph.Id, part.Start + glyph.Character, l, part.X + glyph.X * size, baseline + glyph.Y * size, glyph.Advance * size));
        }
    }

    /// <summary>Orders the placed glyphs of each line from left to right.</summary>
    public void OrderAsSeen() => glyphs.Sort(static (a, b) => a.Line != b.Line ? a.Line.CompareTo(b.Line) : a.X.CompareTo(b.X));

    /// <summary>Lists the room of every character of the placed text, in its order. Marks belong to their letter, breaks have none.</summary>
    public void GetCharacters(List<TextCharacter> characters)
    {
        characters.Clear();
        for (var l = 0; l < lines.Count; l++)
            for (var p = lines[l].FirstPart; p < lines[l].LastPart; p++)
                AddCharacters(parts[p], l, characters);
    }

    void ReadParagraph(ReadOnlySpan<char> clean, int start, int end, ReadOnlySpan<bool> bold, bool rightToLeft)
    {
        var paragraph = clean[start..end];
        var mixed = Bidi.IsNeeded(paragraph);
        var reversed = mixed && Bidi.Resolve(paragraph, rightToLeft, levels);
        for (int at = 0, wordEnd = 0; at < paragraph.Length;)
        {
            var begins = at == wordEnd;
            if (begins) wordEnd = LineBreaks.End(paragraph, at);
            var (level, isBold, from) = (mixed ? levels[at] : (sbyte)0, !bold.IsEmpty && bold[start + at], at);
            var partEnd = Math.Min(wordEnd, from + LongestPart);
            while (partEnd < wordEnd && LineBreaks.IsAttached(paragraph[partEnd])) partEnd++;
            if (!mixed && bold.IsEmpty) at = partEnd;
            else while (++at < partEnd && (!mixed || levels[at] == level) && (bold.IsEmpty || bold[start + at] == isBold)) { }
            var isSpace = LineBreaks.IsSpace(paragraph[from]);
            read.Add(new(font.Shape(paragraph[from..at], isBold, (level & 1) != 0), start + from, at - from, level, isBold, isSpace ? PartKind.Space : PartKind.Word,
                CanBreakBefore: begins && !isSpace));
        }
        read.Add(new(ShapedWord.None, end, 0, (sbyte)(reversed ? 1 : 0), false, PartKind.ParagraphEnd, false));
    }

    void EndLine(int first, int last, bool endsParagraph)
    {
        var all = CollectionsMarshal.AsSpan(parts);
        var end = last;
        while (all[end].Kind != PartKind.ParagraphEnd) end++;
        var paragraphLevel = all[end].Level;

        // spaces at a line's end stand where the paragraph ends; those before a break hang over the edge
        var width = 0f;
        var atEnd = true;
        for (var i = last - 1; i >= first; i--)
        {
            atEnd &= all[i].Kind == PartKind.Space;
            if (atEnd) all[i].Level = paragraphLevel;
            if (!atEnd || endsParagraph) width += all[i].Word.Width;
        }
        lines.Add(new(all[first].Start, all[last].Start, 0f, width * size, paragraphLevel == 1, endsParagraph) { FirstPart = first, LastPart = last });
    }

    /// <summary>Puts the words of a line side by side as they are seen, and shares free room among the gaps.</summary>
    void PlaceParts(Span<Part> onLine, in TextLine line, float free)
    {
        if (order.Length < onLine.Length) order = new int[onLine.Length * 2];
        var seen = order.AsSpan(0, onLine.Length);
        int words = onLine.Length, spaces = 0;
        while (words > 0 && onLine[words - 1].Kind == PartKind.Space) words--;
        for (var i = 0; i < onLine.Length; i++)
        {
            levels[i] = onLine[i].Level;
            if (i < words && onLine[i].Kind == PartKind.Space) spaces++;
        }
        Bidi.Order(levels.AsSpan(0, seen.Length), seen);

        var pen = line.Left;
        // hanging spaces of a right-to-left line stand before its left end
        if (line.RightToLeft && !line.EndsParagraph)
            foreach (ref readonly var part in onLine[words..]) pen -= part.Word.Width * size;
        var gap = free <= 0f || words < 2 ? 0f : free / (spaces > 0 ? spaces : words - 1);
        foreach (var i in seen)
        {
            onLine[i].X = pen;
            pen += onLine[i].Word.Width * size;
            if (i < words && (spaces > 0 ? onLine[i].Kind == PartKind.Space : true)) pen += gap;
        }
    }

    void AddCharacters(in Part part, int line, List<TextCharacter> characters)
    {
        var glyphs = part.Word.Glyphs;
        var rightToLeft = (part.Level & 1) != 0;
        for (int i = 0, next; i < glyphs.Length; i = next)
        {
            var (first, left, right) = (glyphs[i].Character, float.PositiveInfinity, float.NegativeInfinity);
            for (next = i; next < glyphs.Length && glyphs[next].Character == first; next++)
                if (glyphs[next].Advance > 0f || left > right)
                    (left, right) = (MathF.Min(left, glyphs[next].X), MathF.Max(right, glyphs[next].X + glyphs[next].Advance));
            var end = next < glyphs.Length ? glyphs[next].Character : part.Length;
            var letters = 0;
            for (var c = first; c < end; c++) if (c == first || !LineBreaks.IsAttached(text[part.Start + c])) letters++;
            // one glyph for several letters is shared out among them
            var (share, letter) = ((right - left) / letters, 0);
            for (var c = first; c < end; c++)
            {
                if (c != first && LineBreaks.IsAttached(text[part.Start + c])) continue;
                var from = left + share * (rightToLeft ? letters - 1 - letter : letter);
                characters.Add(new(part.Start + c, line, part.X + from * size, part.X + (from + share) * size, rightToLeft));
                letter++;
            }
        }
    }

    /// <summary>How many characters of a word fit into a room, never parting what belongs together.</summary>
    static int CharactersIn(in Part part, float room, bool atLeastOne = false)
    {
        var glyphs = part.Word.Glyphs;
        var used = 0f;
        for (var i = 0; i < glyphs.Length; i++)
        {
            var opens = i > 0 && glyphs[i].Character != glyphs[i - 1].Character;
            if (opens && atLeastOne) return glyphs[i].Character;
            used += glyphs[i].Advance;
            if (used <= room || atLeastOne) continue;
            while (i > 0 && glyphs[i].Character == glyphs[i - 1].Character) i--;
            return glyphs[i].Character;
        }
        return part.Length;
    }

    void Cut(int index, int count)
    {
        var part = parts[index];
        ReadOnlySpan<char> word = text.AsSpan(part.Start, part.Length);
        var rightToLeft = (part.Level & 1) != 0;
        parts[index] = part with { Word = font.Shape(word[..count], part.Bold, rightToLeft), Length = count };
        parts.Insert(index + 1, part with { Word = font.Shape(word[count..], part.Bold, rightToLeft), Start = part.Start + count, Length = part.Length - count });
    }

    /// <summary>Halves of broken pairs become the replacement character; control characters take no room, nor do marks piled on a letter.</summary>
    static void Clean(ReadOnlySpan<char> text, Span<char> clean)
    {
        text.CopyTo(clean);
        var marks = 0;
        for (var i = 0; i < clean.Length; i++)
        {
            var c = clean[i];
            marks = c >= FirstMark && LineBreaks.IsAttached(c) ? marks + 1 : 0;
            if (marks > MostMarks) clean[i] = NoMark;
            if (c >= ' ' && !char.IsSurrogate(c) || c == '\n') continue;
            if (!char.IsSurrogate(c)) clean[i] = c == '\t' ? ' ' : '\u200B';
            else if (i + 1 < clean.Length && char.IsSurrogatePair(c, clean[i + 1])) i++;
            else clean[i] = '\uFFFD';
        }
    }

    enum PartKind : byte { Word, Space, ParagraphEnd }

    /// <summary>What is never parted by a line break, reads in one direction and is as bold throughout.</summary>
    record struct Part(ShapedWord Word, int Start, int Length, sbyte Level, bool Bold, PartKind Kind, bool CanBreakBefore)
    {
        public float X;
    }
}
