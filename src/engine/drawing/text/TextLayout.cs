using System.Runtime.InteropServices;

namespace Trelm.Engine;

/// <summary>
/// Lays out a text in three steps: <see cref="Read"/> turns it into glyphs, <see cref="Arrange"/> breaks it into lines, and
/// <see cref="Place"/> positions the glyphs. A later step can be repeated without the earlier ones.
/// </summary>
public sealed class TextLayout
{
    /// <summary>
    /// Distance from the top of a line to its baseline, in units of the font size. Capitals, digits and ideographs are then in the middle
    /// of the line.
    /// </summary>
    public const float Baseline = 0.88f;

    /// <summary>
    /// Distance from one line to the next, in units of the font size. The height of a single line is the font size itself.
    /// </summary>
    public const float LinePitch = 1.25f;

    /// <summary>
    /// Most accents and other marks that are shown on one letter. No language needs more, and a larger pile would cover the lines above.
    /// </summary>
    const int MostMarks = 3;

    /// <summary>
    /// The first character that can be a mark on the letter before it, and an invisible character that replaces surplus marks.
    /// </summary>
    const char FirstMark = '\u0300', NoMark = '\uFE00';

    /// <summary>
    /// Most characters that are shaped together. Longer words are shaped in pieces, which keeps it cheap to cut them into lines.
    /// </summary>
    const int LongestPart = 64;

    readonly List<Part> read = [], parts = [];
    readonly List<TextLine> lines = [];
    readonly List<TextGlyph> glyphs = [];
    Font font = null!;
    char[] text = [];
    sbyte[] levels = [];
    int[] order = [];
    float size;

    /// <summary>Width of the widest line, and height of all lines together.</summary>
    public Vector2 Size { get; private set; }

    /// <summary>True when a word had to be cut because it is wider than a line.</summary>
    public bool HasCutWords { get; private set; }

    public ReadOnlySpan<TextLine> Lines => CollectionsMarshal.AsSpan(lines);

    /// <summary>The placed glyphs in the order of the text, including those of spaces.</summary>
    public ReadOnlySpan<TextGlyph> Glyphs => CollectionsMarshal.AsSpan(glyphs);

    public static float HeightOf(int lineCount, float size) => lineCount < 1 ? 0f : size * (1f + (lineCount - 1) * LinePitch);

    /// <summary>Returns how many lines fit into a height, but at least 1.</summary>
    public static int LinesIn(float height, float size) => Math.Max(1, (int)((height / size - 1f) / LinePitch + 1.001f));

    /// <param name="bold">For each character, whether it is bold. Empty when no character is bold.</param>
    /// <param name="rightToLeft">
    /// True when a single right-to-left letter makes its whole paragraph read that way. Otherwise the first letter of the paragraph
    /// decides.
    /// </param>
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

    /// <summary>Breaks the text into lines that are not wider than the given width. Only a single character can be wider.</summary>
    public void Arrange(float size, float width = float.PositiveInfinity, int maxLines = int.MaxValue)
    {
        this.size = size;
        HasCutWords = false;
        parts.Clear();
        parts.AddRange(read);
        lines.Clear();
        glyphs.Clear();

        // Allow for rounding errors: a word must also fit into a line that has exactly the width of the word.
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

    /// <summary>Positions the glyphs of all lines in a box of the given width.</summary>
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

    /// <summary>Sorts the placed glyphs of each line from left to right.</summary>
    public void OrderAsSeen() => glyphs.Sort(static (a, b) => a.Line != b.Line ? a.Line.CompareTo(b.Line) : a.X.CompareTo(b.X));

    /// <summary>
    /// Lists the horizontal space of every character, after <see cref="Place"/>. An accent or other mark counts as a part of its letter,
    /// and line breaks are not listed.
    /// </summary>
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

        // Spaces at the end of a line get the direction of the paragraph, so that they appear where the line ends. Before a line break they
        // do not count towards the width of the line, and may lie outside of the box.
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

    /// <summary>
    /// Positions the parts of a line from left to right as they appear, and distributes the free space of a justified line among the gaps.
    /// </summary>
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
        // In a right-to-left line, the spaces before the line break are to the left of the text, outside of the box.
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
            // If one glyph shows several letters, divide its width equally among them.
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

    /// <summary>
    /// Returns how many characters of a part fit into a width, which is in units of the font size. Characters that share a glyph stay
    /// together.
    /// </summary>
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

    /// <summary>
    /// Copies a text and replaces what cannot be shown: unpaired surrogates by the replacement character, and control characters and
    /// surplus marks by invisible characters.
    /// </summary>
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

    /// <summary>
    /// A piece of text that contains no regular place for a line break. All its characters have the same reading direction and weight.
    /// </summary>
    record struct Part(ShapedWord Word, int Start, int Length, sbyte Level, bool Bold, PartKind Kind, bool CanBreakBefore)
    {
        public float X;
    }
}
