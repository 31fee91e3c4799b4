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
    /// The largest number of accents and other marks that are shown on one letter. No language needs more, and a larger pile would cover
    /// the lines above.
    /// </summary>
    const int MostMarks = 3;

    /// <summary>
    /// The first character that can be a mark on the letter before it, and an invisible character. It replaces the marks of a letter that
    /// exceed <see cref="MostMarks"/>.
    /// </summary>
    const char FirstMark = '\u0300', NoMark = '\uFE00';

    /// <summary>
    /// The largest number of characters that are converted to glyphs together. Longer words are converted in pieces, which keeps it cheap
    /// to cut them into lines.
    /// </summary>
    const int LongestPart = 64;

    /// <summary>The parts of the text as <see cref="Read"/> has found them.</summary>
    readonly List<Part> readParts = [];

    /// <summary>The parts after <see cref="Arrange"/> has cut those that are wider than a line.</summary>
    readonly List<Part> parts = [];
    readonly List<TextLine> lines = [];
    readonly List<TextGlyph> glyphs = [];
    Font font = null!;
    char[] text = [];

    /// <summary>The embedding levels of characters or parts, see <see cref="Bidi"/>.</summary>
    sbyte[] levels = [];

    /// <summary>The indices of a line's parts in the order from left to right.</summary>
    int[] order = [];

    /// <summary>The font size.</summary>
    float size;

    /// <summary>Width of the widest line, and height of all lines together.</summary>
    public Vector2 Size { get; private set; }

    /// <summary>True when a word had to be cut because it is wider than a line.</summary>
    public bool HasCutWords { get; private set; }

    public ReadOnlySpan<TextLine> Lines => CollectionsMarshal.AsSpan(lines);

    /// <summary>The placed glyphs in the order of the text, including those of spaces.</summary>
    public ReadOnlySpan<TextGlyph> Glyphs => CollectionsMarshal.AsSpan(glyphs);

    /// <summary>Returns the height of a text with some lines.</summary>
    public static float HeightOf(int lineCount, float size) => lineCount < 1 ? 0f : size * (1f + (lineCount - 1) * LinePitch);

    /// <summary>Returns how many lines fit into a height, but at least 1. Tiny rounding errors do not cost a line.</summary>
    public static int LinesIn(float height, float size) => Math.Max(1, (int)((height / size - 1f) / LinePitch + 1.001f));

    /// <summary>Converts a text to glyphs, as the first step of the layout.</summary>
    /// <param name="bold">For each character, whether it is bold. Empty when no character is bold.</param>
    /// <param name="rightToLeft">
    /// True when a single right-to-left letter makes its whole paragraph read that way. Otherwise the first letter of the paragraph
    /// decides.
    /// </param>
    public void Read(Font font, ReadOnlySpan<char> text, ReadOnlySpan<bool> bold = default, bool rightToLeft = false)
    {
        this.font = font;
        readParts.Clear();
        if (this.text.Length < text.Length)
        {
            this.text = new char[text.Length * 2];
            levels = new sbyte[text.Length * 2];
        }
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
        parts.AddRange(readParts);
        lines.Clear();
        glyphs.Clear();

        // Allow for rounding errors: a word must also fit into a line that has exactly the width of the word.
        var maxWidth = width / size + 0.0001f;
        var lineWidth = 0f;
        var lineStart = 0;
        var lastBreak = 0;
        for (var i = 0; i < parts.Count && lines.Count < maxLines; i++)
        {
            var part = parts[i];
            if (part.Kind == PartKind.ParagraphEnd)
            {
                EndLine(lineStart, i, endsParagraph: true);
                lineStart = i + 1;
                lastBreak = lineStart;
                lineWidth = 0f;
                continue;
            }
            if (part.CanBreakBefore) lastBreak = i;

            // Spaces always fit, because they can lie outside of the box at the end of a line.
            var fits = part.Kind == PartKind.Space || lineWidth + part.Word.Width <= maxWidth;
            if (!fits && lastBreak == lineStart)
            {
                // The line has no place for a line break, so the word has to be cut.
                var fittingCount = CountFitting(part, maxWidth - lineWidth);
                // Every line needs at least one letter, or the text would never end.
                if (fittingCount == 0 && i == lineStart) fittingCount = FirstLetterLength(part);
                fits = fittingCount == part.Length;
                if (!fits)
                {
                    if (fittingCount > 0) Cut(i++, fittingCount);
                    HasCutWords = true;
                    lastBreak = i;
                }
            }
            if (fits)
            {
                lineWidth += part.Word.Width;
                continue;
            }

            // Go back to the last place for a line break, and continue from there on a new line.
            EndLine(lineStart, lastBreak, endsParagraph: false);
            i = lastBreak - 1;
            lineStart = lastBreak;
            lineWidth = 0f;
        }

        var widest = 0f;
        foreach (ref readonly var line in Lines) widest = MathF.Max(widest, line.Width);
        Size = new(widest, HeightOf(lines.Count, size));
    }

    /// <summary>Positions the glyphs of all lines in a box of the given width.</summary>
    public void Place(float boxWidth, TextAlignment alignment = TextAlignment.Left)
    {
        glyphs.Clear();
        var allParts = CollectionsMarshal.AsSpan(parts);
        for (var lineIndex = 0; lineIndex < lines.Count; lineIndex++)
        {
            ref var line = ref CollectionsMarshal.AsSpan(lines)[lineIndex];
            var freeWidth = boxWidth - line.Width;
            // Justified lines fill the whole box. Only the last line of a paragraph is not stretched, and starts at the side where the
            // reader begins.
            line.Left = alignment switch
            {
                TextAlignment.Center => freeWidth * 0.5f,
                TextAlignment.Right => freeWidth,
                TextAlignment.Justified when line.RightToLeft && line.EndsParagraph => freeWidth,
                _ => 0f,
            };
            var lineParts = allParts[line.FirstPart..line.PartsEnd];
            var isStretched = alignment == TextAlignment.Justified && !line.EndsParagraph;
            PlaceParts(lineParts, line, isStretched ? freeWidth : 0f);

            var baseline = -size * (Baseline + lineIndex * LinePitch);
            foreach (ref readonly var part in lineParts)
            {
                foreach (ref readonly var glyph in part.Word.Glyphs.AsSpan())
                {
                    var character = part.Start + glyph.Character;
                    var x = part.X + glyph.X * size;
                    var y = baseline + glyph.Y * size;
                    glyphs.Add(new(glyph.Id, character, lineIndex, x, y, glyph.Advance * size));
                }
            }
        }
    }

    /// <summary>Sorts the placed glyphs of each line from left to right.</summary>
    public void SortFromLeftToRight() => glyphs.Sort(static (a, b) => a.Line != b.Line ? a.Line.CompareTo(b.Line) : a.X.CompareTo(b.X));

    /// <summary>
    /// Lists the horizontal space of every character, after <see cref="Place"/>. An accent or other mark counts as a part of its letter,
    /// and line breaks are not listed.
    /// </summary>
    public void GetCharacters(List<TextCharacter> characters)
    {
        characters.Clear();
        for (var lineIndex = 0; lineIndex < lines.Count; lineIndex++)
        {
            var line = lines[lineIndex];
            for (var i = line.FirstPart; i < line.PartsEnd; i++) AddCharacters(parts[i], lineIndex, characters);
        }
    }

    /// <summary>Divides a paragraph into parts and turns them into glyphs.</summary>
    void ReadParagraph(ReadOnlySpan<char> clean, int start, int end, ReadOnlySpan<bool> bold, bool rightToLeft)
    {
        var paragraph = clean[start..end];
        // The embedding level of a character tells its reading direction: odd levels read from right to left. Paragraphs that cannot
        // contain such characters need no levels.
        var hasLevels = Bidi.IsNeeded(paragraph);
        var isRightToLeft = hasLevels && Bidi.Resolve(paragraph, rightToLeft, levels);
        var wordEnd = 0;
        for (int partStart = 0, partEnd; partStart < paragraph.Length; partStart = partEnd)
        {
            var startsWord = partStart == wordEnd;
            if (startsWord) wordEnd = LineBreaks.FindWordEnd(paragraph, partStart);
            var level = hasLevels ? levels[partStart] : (sbyte)0;
            var isBold = !bold.IsEmpty && bold[start + partStart];

            // The part ends with the word, when it becomes too long, or where the reading direction or the weight changes. Accents always
            // stay with their letter.
            var latestEnd = Math.Min(wordEnd, partStart + LongestPart);
            while (latestEnd < wordEnd && LineBreaks.IsAttached(paragraph[latestEnd])) latestEnd++;
            var isUniform = !hasLevels && bold.IsEmpty;
            partEnd = isUniform ? latestEnd : partStart + 1;
            while (partEnd < latestEnd)
            {
                var hasSameLevel = !hasLevels || levels[partEnd] == level;
                var hasSameWeight = bold.IsEmpty || bold[start + partEnd] == isBold;
                if (!hasSameLevel || !hasSameWeight) break;
                partEnd++;
            }

            var word = font.Shape(paragraph[partStart..partEnd], isBold, rightToLeft: (level & 1) != 0);
            var isSpace = LineBreaks.IsSpace(paragraph[partStart]);
            var kind = isSpace ? PartKind.Space : PartKind.Word;
            readParts.Add(new(word, start + partStart, partEnd - partStart, level, isBold, kind, CanBreakBefore: startsWord && !isSpace));
        }
        var paragraphLevel = (sbyte)(isRightToLeft ? 1 : 0);
        readParts.Add(new(ShapedWord.None, end, Length: 0, paragraphLevel, Bold: false, PartKind.ParagraphEnd, CanBreakBefore: false));
    }

    /// <summary>Adds a line with the parts from <paramref name="first"/> up to, but not including, <paramref name="end"/>.</summary>
    /// <param name="endsParagraph">False when the paragraph continues on the next line, because this line is full.</param>
    void EndLine(int first, int end, bool endsParagraph)
    {
        var allParts = CollectionsMarshal.AsSpan(parts);
        var paragraphEnd = end;
        while (allParts[paragraphEnd].Kind != PartKind.ParagraphEnd) paragraphEnd++;
        // The end of a paragraph has level 1 when the paragraph reads from right to left, otherwise 0.
        var paragraphLevel = allParts[paragraphEnd].Level;
        var isRightToLeft = paragraphLevel == 1;

        // Spaces at the end of a line get the direction of the paragraph, so that they appear where the line ends. If the paragraph goes on
        // in the next line, they do not count towards the width of this line, and may lie outside of the box.
        var width = 0f;
        var isAtEnd = true;
        for (var i = end - 1; i >= first; i--)
        {
            isAtEnd &= allParts[i].Kind == PartKind.Space;
            if (isAtEnd) allParts[i].Level = paragraphLevel;
            if (!isAtEnd || endsParagraph) width += allParts[i].Word.Width;
        }
        lines.Add(new(allParts[first].Start, allParts[end].Start, Left: 0f, width * size, isRightToLeft, endsParagraph)
        {
            FirstPart = first,
            PartsEnd = end,
        });
    }

    /// <summary>
    /// Positions the parts of a line from left to right as they appear, which can differ from their order in the text when some of them
    /// read from right to left. The free space of a justified line is distributed among the gaps.
    /// </summary>
    void PlaceParts(Span<Part> lineParts, in TextLine line, float freeWidth)
    {
        if (order.Length < lineParts.Length) order = new int[lineParts.Length * 2];
        var visualOrder = order.AsSpan(0, lineParts.Length);
        // The line without the spaces at its end.
        var textEnd = lineParts.Length;
        while (textEnd > 0 && lineParts[textEnd - 1].Kind == PartKind.Space) textEnd--;

        // The order in which the parts appear depends on their embedding levels, which are odd for parts that read from right to left.
        // Reuse the array "levels" for them: the levels of the characters, which it contained before, are no longer needed.
        var spaceCount = 0;
        for (var i = 0; i < lineParts.Length; i++)
        {
            levels[i] = lineParts[i].Level;
            if (i < textEnd && lineParts[i].Kind == PartKind.Space) spaceCount++;
        }
        Bidi.Order(levels.AsSpan(0, lineParts.Length), visualOrder);

        var pen = line.Left;
        // When a line is full and the paragraph goes on in the next one, the spaces at its end do not count towards its width. In a
        // right-to-left line they are to the left of the text, so start outside of the box, or they would push the text to the right.
        if (line.RightToLeft && !line.EndsParagraph)
            foreach (ref readonly var part in lineParts[textEnd..]) pen -= part.Word.Width * size;

        // In a line without spaces, for example in Chinese, there is a gap between all parts.
        var gapCount = spaceCount > 0 ? spaceCount : textEnd - 1;
        var gap = freeWidth <= 0f || textEnd < 2 ? 0f : freeWidth / gapCount;
        foreach (var i in visualOrder)
        {
            ref var part = ref lineParts[i];
            part.X = pen;
            pen += part.Word.Width * size;
            var hasGap = i < textEnd && (spaceCount == 0 || part.Kind == PartKind.Space);
            if (hasGap) pen += gap;
        }
    }

    /// <summary>Adds all characters of a part, with the space that their glyphs take.</summary>
    void AddCharacters(in Part part, int line, List<TextCharacter> characters)
    {
        var glyphs = part.Word.Glyphs;
        var next = 0;
        while (next < glyphs.Length)
        {
            // Several glyphs can belong to the same character, for example a letter and its accent.
            var firstCharacter = glyphs[next].Character;
            var left = float.PositiveInfinity;
            var right = float.NegativeInfinity;
            for (; next < glyphs.Length && glyphs[next].Character == firstCharacter; next++)
            {
                // After the first glyph, skip those without a width, such as accents. The start values make left greater than right only
                // before the first glyph.
                var isFirst = left > right;
                var hasWidth = glyphs[next].Advance > 0f;
                if (!isFirst && !hasWidth) continue;
                left = MathF.Min(left, glyphs[next].X);
                right = MathF.Max(right, glyphs[next].X + glyphs[next].Advance);
            }
            var charactersEnd = next < glyphs.Length ? glyphs[next].Character : part.Length;
            AddLetters(part, line, firstCharacter..charactersEnd, left, right, characters);
        }
    }

    /// <summary>
    /// Adds the letters that share a glyph, which reaches from <paramref name="left"/> to <paramref name="right"/>. Each letter gets an
    /// equal share of the width.
    /// </summary>
    void AddLetters(in Part part, int line, Range range, float left, float right, List<TextCharacter> characters)
    {
        var first = range.Start.Value;
        var end = range.End.Value;
        var letterCount = 1;
        for (var i = first + 1; i < end; i++)
            if (!LineBreaks.IsAttached(text[part.Start + i])) letterCount++;

        var rightToLeft = (part.Level & 1) != 0;
        var letterWidth = (right - left) / letterCount;
        var letterIndex = 0;
        for (var i = first; i < end; i++)
        {
            var continuesLetter = i != first && LineBreaks.IsAttached(text[part.Start + i]);
            if (continuesLetter) continue;
            var letterLeft = left + letterWidth * (rightToLeft ? letterCount - 1 - letterIndex : letterIndex);
            var letterRight = letterLeft + letterWidth;
            characters.Add(new(part.Start + i, line, part.X + letterLeft * size, part.X + letterRight * size, rightToLeft));
            letterIndex++;
        }
    }

    /// <summary>
    /// Returns how many characters of a part fit into a width, which is in units of the font size. Characters that share a glyph stay
    /// together.
    /// </summary>
    static int CountFitting(in Part part, float width)
    {
        var usedWidth = 0f;
        foreach (ref readonly var glyph in part.Word.Glyphs.AsSpan())
        {
            usedWidth += glyph.Advance;
            var fits = usedWidth <= width;
            // The index of this glyph's first character is also the number of characters before it.
            if (!fits) return glyph.Character;
        }
        return part.Length;
    }

    /// <summary>Returns the number of characters that the first letter of a part consists of.</summary>
    static int FirstLetterLength(in Part part)
    {
        var glyphs = part.Word.Glyphs;
        foreach (ref readonly var glyph in glyphs.AsSpan())
            if (glyph.Character != glyphs[0].Character) return glyph.Character;
        return part.Length;
    }

    /// <summary>Cuts a part in two. The first piece has the given number of characters.</summary>
    void Cut(int index, int count)
    {
        var part = parts[index];
        ReadOnlySpan<char> characters = text.AsSpan(part.Start, part.Length);
        var rightToLeft = (part.Level & 1) != 0;
        var first = font.Shape(characters[..count], part.Bold, rightToLeft);
        var second = font.Shape(characters[count..], part.Bold, rightToLeft);
        parts[index] = part with { Word = first, Length = count };
        parts.Insert(index + 1, part with { Word = second, Start = part.Start + count, Length = part.Length - count });
    }

    /// <summary>
    /// Copies a text and replaces all characters that cannot be shown: unpaired surrogates by the replacement character, and control
    /// characters and surplus marks by invisible characters.
    /// </summary>
    static void Clean(ReadOnlySpan<char> text, Span<char> clean)
    {
        const char invisible = '\u200B', replacement = '\uFFFD';
        text.CopyTo(clean);
        var markCount = 0;
        for (var i = 0; i < clean.Length; i++)
        {
            var c = clean[i];
            var isMark = c >= FirstMark && LineBreaks.IsAttached(c);
            markCount = isMark ? markCount + 1 : 0;
            // Too many marks would cover the lines above, so make the surplus ones invisible. NoMark still belongs to the letter, so a line
            // cannot end between them.
            if (markCount > MostMarks) clean[i] = NoMark;

            if (char.IsSurrogate(c))
            {
                var isPair = i + 1 < clean.Length && char.IsSurrogatePair(c, clean[i + 1]);
                if (isPair) i++;
                else clean[i] = replacement;
            }
            else if (c < ' ' && c != '\n') clean[i] = c == '\t' ? ' ' : invisible;
        }
    }

    enum PartKind : byte { Word, Space, ParagraphEnd }

    /// <summary>
    /// A word, a piece of a word, successive spaces, or the end of a paragraph. All its characters have the same reading direction and
    /// weight. A line can only end before a part with <paramref name="CanBreakBefore"/>, unless a word is wider than the line.
    /// </summary>
    /// <param name="Level">The embedding level, which is odd when the part reads from right to left.</param>
    record struct Part(ShapedWord Word, int Start, int Length, sbyte Level, bool Bold, PartKind Kind, bool CanBreakBefore)
    {
        /// <summary>Position of the left end on the line.</summary>
        public float X;
    }
}
