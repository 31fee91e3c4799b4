namespace Trelm.Engine.Tests;

public class TextLayoutTests
{
    readonly TextLayout layout = new();

    [Theory]
    [InlineData("assets/trelm/hotfixresources/hotfixconfig/language.json")]
    [InlineData("scripts/GameData/Texts.lua")]
    public void Fonts_of_the_sample_have_glyphs_for_all_of_its_texts(string file)
    {
        var text = File.ReadAllText($"{SampleFonts.Sample}/{file}");
        Assert.DoesNotContain(text, static letter => letter > ' ' && !SampleFonts.Sans.For(letter, bold: false).Has(letter));
    }

    [Theory]
    [InlineData("ab 12", false, "ab 12")]
    [InlineData("ab \u0645\u0646 cd", false, "ab \u0646\u0645 cd")]
    [InlineData("\u0645\u0646 12 ab", false, "ab 12 \u0646\u0645")]
    [InlineData("\u0645 (12) \u0646", false, "\u0646 )12( \u0645")]       // Brackets are part of the right-to-left text.
    [InlineData("\u0645 12, 34", false, "34 ,12 \u0645")]                 // A list of numbers also reads from right to left.
    [InlineData("ab \u0645", true, "\u0645 ab")]
    [InlineData("ab!", true, "ab!")]                                      // There is no right-to-left letter.
    [InlineData("ab\n\u0645\u0646", false, "ab\u0646\u0645")]             // Each paragraph has its own direction.
    public void Glyphs_appear_in_reading_order(string text, bool rightToLeft, string expected)
    {
        Lay(text, rightToLeft: rightToLeft);
        var order = layout.Glyphs.ToArray().OrderBy(glyph => glyph.Line).ThenBy(glyph => glyph.X).Select(glyph => text[glyph.Character]);
        Assert.Equal(expected, string.Concat(order));
    }

    [Theory]
    [InlineData("one two three", 4f, "one two |three")]
    [InlineData("one  ", 100f, "one  ")]
    [InlineData("a\n\nb\n", 100f, "a||b|")]
    [InlineData("\u8fdb\u653b\uff0c\u57ce\u5e02", 2f, "\u8fdb|\u653b\uff0c|\u57ce\u5e02")]   // A comma never starts a line.
    [InlineData("\u8fdb\u653b\u300a\u57ce\u300b", 3.1f, "\u8fdb\u653b|\u300a\u57ce\u300b")]  // An opening bracket never ends a line.
    [InlineData("iiiiiiii", 1.1f, "iiii|iiii")]                                              // A word wider than a line is cut.
    [InlineData("ab", 0f, "a|b")]
    public void Lines_break_where_readers_expect_it(string text, float widthInEms, string expected)
    {
        Lay(text, widthInEms * 100f);
        Assert.Equal(expected, string.Join('|', layout.Lines.ToArray().Select(line => text[line.Start..line.End])));
    }

    [Fact]
    public void Word_that_is_longer_than_a_line_is_cut_into_full_lines()
    {
        var text = new string('n', 1000);
        var letterWidth = Lay("n").X;
        Lay(text, letterWidth * 30f);
        // 1000 letters fill 33 lines of 30 letters, and the remaining ten are on the last line.
        Assert.Equal(34, layout.Lines.Length);
        Assert.All(layout.Lines[..33].ToArray(), line => Assert.Equal(30, line.End - line.Start));
    }

    [Fact]
    public void Spaces_at_the_end_of_a_line_count_towards_its_width_only_in_the_last_line()
    {
        var spaceWidth = Lay(" ").X;
        Assert.True(spaceWidth > 20f);
        Assert.Equal(Lay("one").X + spaceWidth * 2f, Lay("one  ").X, 0.01f);
        // The letter "i" does not fit and moves to a second line. The spaces at the end of the first line no longer count.
        Assert.Equal(Lay("one").X, Lay("one   i", Lay("one").X + 1f).X, 0.01f);
    }

    [Theory]
    [InlineData(TextAlignment.Left, 0f)]
    [InlineData(TextAlignment.Center, 0.5f)]
    [InlineData(TextAlignment.Right, 1f)]
    public void Lines_are_aligned_in_their_box(TextAlignment alignment, float share)
    {
        Lay("one two", 1000f, alignment);
        Assert.Equal((1000f - layout.Size.X) * share, layout.Glyphs[0].X, 0.01f);
    }

    [Theory]
    [InlineData("one two three four")]
    [InlineData("\u0645\u0646\u0645 \u0646\u0645 \u0645\u0646\u0645 \u0646\u0645")]  // Arabic words, from right to left.
    [InlineData("\u8fdb\u653b\u57ce\u5e02\u8fdb\u653b\u57ce\u5e02")]                 // Chinese characters, without spaces.
    public void Justified_lines_reach_both_sides(string text)
    {
        // In a box of 500 units, each text needs two lines. Make the box a little wider than the longer line, so that the first line has
        // space to distribute in any case.
        var width = Lay(text, 500f).X + 3f;
        Lay(text, width, TextAlignment.Justified);
        var first = layout.Glyphs.ToArray().Where(glyph => glyph.Line == 0 && text[glyph.Character] != ' ').ToList();
        Assert.Equal(0f, first.Min(glyph => glyph.X), 0.01f);
        Assert.Equal(width, first.Max(glyph => glyph.X + glyph.Advance), 0.01f);
    }

    [Theory]
    [InlineData("a#b", 3)]                // Half of a surrogate pair becomes a replacement character.
    [InlineData("\u0644\u0627", 2)]       // Two letters share one glyph.
    [InlineData("\u0645\u0651", 1)]       // A mark belongs to its letter.
    [InlineData("a\nb", 2)]               // A line break is not visible.
    public void Every_visible_character_has_its_own_space_on_the_line(string text, int count)
    {
        Lay(text.Replace('#', '\uD800'));
        var characters = new List<TextCharacter>();
        layout.GetCharacters(characters);
        Assert.Equal(count, characters.Count);
        Assert.All(characters, character => Assert.True(character.Right > character.Left));
        Assert.Equal(layout.Lines.ToArray().Sum(line => line.Width), characters.Sum(character => character.Right - character.Left), 0.01f);
    }

    [Fact]
    public void Characters_that_the_font_lacks_come_from_another_font()
    {
        Lay("a\u8fdb\u0645");
        Assert.Equal(["NotoSans-Regular", "NotoSansCJKsc-Regular", "NotoSansArabic-Regular"], FontNames());

        layout.Read(SampleFonts.Sans, "aa\u8fdb", [false, true, true]);
        layout.Arrange(100f);
        layout.Place(0f);
        // No bold font has the Chinese character, so the glyph of the regular font is made bolder artificially.
        Assert.Equal(["NotoSans-Regular", "NotoSans-Bold", "NotoSansCJKsc-Regular"], FontNames());
        Assert.True(layout.Glyphs[2].Id.IsBolder);
    }

    [Theory]
    [InlineData('\u0301')]
    [InlineData('\u0651')]
    public void Many_marks_on_one_letter_do_not_reach_other_lines(char mark)
    {
        var width = Lay("ab").X;
        Assert.Equal(width, Lay("a" + new string(mark, 300) + "b").X, 0.01f);
        // No mark is higher above the letter than the font size.
        Assert.InRange(layout.Glyphs.ToArray().Max(static glyph => glyph.Y) - layout.Glyphs[0].Y, 0f, 100f);
    }

    [Fact]
    public void Damaged_font_file_returns_null() => Assert.True(Font.Load("damaged", "no font"u8) == null);

    IEnumerable<string> FontNames() => layout.Glyphs.ToArray().Select(glyph => Font.Of(glyph.Id)!.Name);

    /// <summary>Lays out a text with a font size of 100 and returns its size.</summary>
    Vector2 Lay(string text, float width = float.PositiveInfinity, TextAlignment alignment = TextAlignment.Left, bool rightToLeft = false)
    {
        layout.Read(SampleFonts.Sans, text, rightToLeft: rightToLeft);
        layout.Arrange(100f, width);
        layout.Place(float.IsInfinity(width) ? layout.Size.X : width, alignment);
        return layout.Size;
    }
}
