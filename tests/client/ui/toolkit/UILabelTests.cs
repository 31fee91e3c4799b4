using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests the layout, size, colours and quads of labels.</summary>
public class UILabelTests : DrawingTest
{
    /// <summary>Font size of the labels, which is also the height of a text with one line.</summary>
    const int FontSize = 20;

    /// <summary>Distance between two lines, so that a text with two lines is FontSize + LinePitch units high.</summary>
    const int LinePitch = 25;

    readonly WidgetPanel panel;

    public UILabelTests()
    {
        // One UI unit is one pixel of the screen.
        AddCamera(Height / 2f);
        panel = new GameObject("panel").Add<WidgetPanel>();
    }

    /// <summary>Adds a label to the panel. Its pivot is its top left corner.</summary>
    UILabel Add(string text, LabelOverflow overflow = LabelOverflow.ResizeFreely, int width = 100, int height = FontSize)
    {
        var label = new GameObject("label").Add<UILabel>();
        label.Transform.SetParent(panel.Transform, keepWorld: false);
        label.pivot = PivotPoint.TopLeft;
        label.font = SampleFonts.Sans;
        label.fontSize = FontSize;
        label.SetSize(width, height);
        label.overflow = overflow;
        label.text = text;
        return label;
    }

    [Fact]
    public void Size_of_a_label_changes_together_with_its_text_and_font_size()
    {
        // The width of a widget is at least 2.
        var label = Add("");
        Assert.Equal((2, FontSize), (label.width, label.height));

        // The width of a text is the sum of its characters, including the spaces at its end.
        label.text = " ";
        var spaceWidth = label.textSize.X;
        Assert.InRange(spaceWidth, 4f, 8f);
        label.text = "I";
        var letterWidth = label.textSize.X;
        label.text = "I  ";
        Assert.Equal(letterWidth + spaceWidth * 2f, label.textSize.X, 0.01f);
        Assert.Equal((int)MathF.Ceiling(letterWidth + spaceWidth * 2f), label.width);

        // Double the font size.
        var reportedWidth = 0;
        label.onChange = () => reportedWidth = label.width;
        label.fontSize = FontSize * 2;
        Assert.Equal(label.width, reportedWidth);
        Assert.Equal((int)MathF.Ceiling((letterWidth + spaceWidth * 2f) * 2f), reportedWidth);

        // The second line begins one line pitch below the first. Both sizes are doubled together with the font size.
        label.text = "I\nI";
        Assert.Equal((FontSize + LinePitch) * 2, label.height);
    }

    [Fact]
    public void Label_with_a_fixed_width_takes_the_height_of_its_text()
    {
        var label = Add("one two three four five", LabelOverflow.ResizeHeight, width: 1000);
        Assert.Equal((1000, FontSize), (label.width, label.height));
        // With this width, the text needs two lines.
        label.width = 150;
        Assert.Equal((150, FontSize + LinePitch), (label.width, label.height));
        label.text = "one";
        Assert.Equal((150, FontSize), (label.width, label.height));
    }

    [Fact]
    public void Text_that_is_too_long_shrinks_or_is_cut_off()
    {
        // In the full font size, the text would be wider than the label.
        var shrunk = Add("one two three four five", LabelOverflow.ShrinkContent, width: 120, height: 20);
        Assert.InRange(shrunk.textSize.X, 60f, 120f);
        Assert.InRange(shrunk.textSize.Y, 10f, 20f);

        // The label becomes large enough for two lines in the full font size.
        (shrunk.width, shrunk.height) = (150, FontSize + LinePitch);
        Assert.Equal(FontSize + LinePitch, shrunk.textSize.Y);

        var cut = Add("one two three four five", LabelOverflow.ClampContent, width: 120, height: 20);
        Assert.Equal((120, 20), (cut.width, cut.height));
        Assert.Equal("one two", Printed(cut).TrimEnd());
    }

    [Theory]
    [InlineData("a[ff8000]b[-]c", "abc")]
    [InlineData("[FF800080]b[-][-]", "b")]
    [InlineData("[b]a[/b][u]b[/u]", "ab")]
    [InlineData("[x]a[ff800]b[]c[", "[x]a[ff800]b[]c[")]    // These brackets are no codes.
    [InlineData("a\nb", "ab")]
    public void Markup_codes_are_not_printed(string text, string printed) => Assert.Equal(printed, Printed(Add(text)));

    [Fact]
    public void Colour_codes_apply_until_they_are_closed()
    {
        var label = Add("a[ff0000]b[00ff0080]c[-]d[-]e");
        label.color = new(0f, 0f, 1f, 0.5f);
        GameLoop.Step();

        // All letters are half transparent like the label. The green one is even more so, because its code contains the alpha 80, which is
        // 128 of 255. Compare the first vertex of each letter.
        Color red = new(1f, 0f, 0f, 0.5f), green = new(0f, 1f, 0f, 128f / 255f * 0.5f);
        Assert.Equal([label.color, red, green, red, label.color], label.geometry.cols.Where((_, vertex) => vertex % 4 == 0));
    }

    [Fact]
    public void Codes_for_bold_and_underlined_text_apply_until_they_are_closed()
    {
        var label = Add("aa[b]a[/b][u]a[/u]");
        GameLoop.Step();
        var letters = label.geometry.uvs.Chunk(4).ToArray();
        // Each letter has a quad, and so has the line under the last one.
        Assert.Equal(4 + 1, letters.Length);
        // The first two letters have the same part of the font texture. The third one has another part, because it is bold.
        Assert.Equal(letters[0], letters[1]);
        Assert.NotEqual(letters[0], letters[2]);
    }

    [Fact]
    public void Gradient_goes_from_the_top_to_the_bottom_of_the_letters()
    {
        var label = Add("I");
        (label.applyGradient, label.gradientTop, label.gradientBottom) = (true, Color.Red, Color.Blue);
        GameLoop.Step();
        // The first vertex is the lower left corner of the letter, and the second one the upper left corner.
        var (lower, upper) = (label.geometry.cols[0], label.geometry.cols[1]);
        Assert.True(upper.R > lower.R + 0.5f && lower.B > upper.B + 0.5f, $"{upper} above {lower}");
    }

    [Theory]
    [InlineData(PivotPoint.TopLeft, 0f, 40f)]
    [InlineData(PivotPoint.Center, 0.5f, 20f)]
    [InlineData(PivotPoint.BottomRight, 1f, 0f)]
    public void Pivot_of_a_label_also_aligns_its_text(PivotPoint pivot, float shareOfFreeWidth, float freeHeightBelow)
    {
        // The label is 60 units high and its text 20, so 40 units are free.
        var label = Add("I", LabelOverflow.ClampContent, width: 100, height: 60);
        var tight = Add("I");
        label.pivot = pivot;
        GameLoop.Step();
        // Compare with a label that is as large as its text.
        var area = label.localRect;
        var vertex = label.geometry.verts[0];
        var vertexInText = tight.geometry.verts[0] - new Vector3(tight.localRect.X, tight.localRect.Y, 0f);
        Assert.Equal((100f - tight.textSize.X) * shareOfFreeWidth + vertexInText.X, vertex.X - area.X, 0.1f);
        Assert.Equal(freeHeightBelow + vertexInText.Y, vertex.Y - area.Y, 1f);
    }

    [Theory]
    [InlineData(LabelEffect.None, 1)]
    [InlineData(LabelEffect.Shadow, 2)]
    [InlineData(LabelEffect.Outline, 5)]
    [InlineData(LabelEffect.Outline8, 9)]
    public void Effects_are_copies_of_the_text_behind_it(LabelEffect effect, int blocks)
    {
        var label = Add("a bc");
        label.effectKind = effect;
        label.effectColor = Color.Red;
        label.effectReach = new(2f, 3f);
        GameLoop.Step();
        var (verts, cols) = (label.geometry.verts, label.geometry.cols);

        // A block is the text or one of its copies. It has three letters with four vertices each, because the space has none.
        const int blockLength = 3 * 4;
        var copiesLength = (blocks - 1) * blockLength;
        Assert.Equal(blocks, label.quadsPerCharacter);
        Assert.Equal(blocks * blockLength, verts.Count);
        Assert.All(cols.Take(copiesLength), color => Assert.Equal(Color.Red, color));
        Assert.All(cols.Skip(copiesLength), color => Assert.Equal(Color.White, color));
        // The first copy is shifted to the right and down. The text is the last block.
        if (blocks > 1) Assert.Equal(new Vector3(2f, -3f, 0f), verts[0] - verts[^blockLength]);

        // All copies of a half transparent text together let through as much light as the text.
        label.alpha = 0.4f;
        GameLoop.Step();
        var firstVertexOfEachCopy = cols.Take(copiesLength).Where((_, vertex) => vertex % blockLength == 0);
        var transparency = firstVertexOfEachCopy.Aggregate(1f, (product, color) => product * (1f - color.A));
        Assert.Equal(blocks > 1 ? 1f - 0.4f : 1f, transparency, 0.001f);
    }

    [Fact]
    public void Quads_of_a_right_to_left_text_are_in_reading_order()
    {
        var label = Add("\u062F\u0631\u0632");
        GameLoop.Step();
        var verts = label.geometry.verts;
        // The text has three letters with four vertices each. Each letter lies to the left of the one before.
        Assert.Equal(3 * 4, verts.Count);
        Assert.True(verts[0].X > verts[4].X && verts[4].X > verts[8].X);
        // Still, the vertices of a letter are its bottom left, top left, top right and bottom right corner.
        Assert.True(verts[0].X == verts[1].X && verts[0].Y < verts[1].Y && verts[1].X < verts[2].X && verts[3].Y == verts[0].Y);
    }

    [Fact]
    public void Arabic_settings_change_digits_vowel_marks_and_alignment()
    {
        // Both texts are an Arabic letter and the number 12. The first one has a vowel mark on the letter, and Eastern Arabic digits.
        var marked = Add("\u062F\u064E \u0661\u0662");
        var plain = Add("\u062F 12");
        GameLoop.Step();
        Assert.NotEqual(plain.geometry.uvs, marked.geometry.uvs);

        // The mark is left out, and the digits of the second text are replaced. So both show the same glyphs.
        UILabel.IsArabic = UILabel.UseHinduNumber = true;
        GameLoop.Step();
        Assert.Equal(plain.geometry.uvs, marked.geometry.uvs);

        // In a wider label, the text lies at the right side.
        var wide = Add(plain.text, LabelOverflow.ClampContent, width: 300);
        GameLoop.Step();
        Assert.Equal(300f - plain.width, wide.geometry.verts[0].X - plain.geometry.verts[0].X, 1f);

        // With this setting, the vowel mark is shown, which adds a quad.
        UILabel.UseTashkeel = true;
        GameLoop.Step();
        Assert.Equal(plain.geometry.uvs.Count + 4, marked.geometry.uvs.Count);
    }

    [Fact]
    public void Character_positions_list_two_corners_and_the_index_of_each_character()
    {
        var label = Add("[b]I[/b]\nII");
        List<Vector3> positions = [];
        List<int> indices = [];
        label.GetCharacterPositions(positions, indices);
        // The indices count the markup codes and the line break, too.
        Assert.Equal([3, 9, 10], indices);

        // The corners of the first character are its bottom left and its top right one. The second character is in the second line.
        Assert.Equal(new Vector3(0f, -FontSize, 0f), positions[0]);
        Assert.Equal(0f, positions[1].Y);
        Assert.Equal(-(FontSize + LinePitch), positions[2].Y);
        // The third character begins where the second one ends.
        Assert.Equal(positions[3].X, positions[4].X, 0.001f);
    }

    [Fact]
    public void Label_without_a_font_stays_empty_and_warns_once()
    {
        var warnings = new List<string>();
        void Listen(string text, string trace, LogKind kind) => warnings.Add(text);
        Log.Entry += Listen;
        var label = Add("text");
        label.font = null;
        GameLoop.Step();
        label.text = "other";
        GameLoop.Step();
        Log.Entry -= Listen;
        Assert.Empty(label.geometry.verts);
        Assert.Single(warnings);
    }

    [Fact]
    public void Labels_are_filled_again_when_a_font_was_loaded()
    {
        // The new font may have letters that the fonts so far do not have.
        var fills = 0;
        Add("text").onFilled = (_, _, _, _, _) => fills++;
        for (var i = 0; i < 2; i++) GameLoop.Step();
        Assert.Equal(1, fills);
        var late = Font.Load("late", File.ReadAllBytes(SampleFonts.Sample + "/fonts/NotoSans-Regular.ttf"));
        GameLoop.Step();
        EngineObject.DestroyNow(late);
        Assert.Equal(2, fills);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Glyphs_are_rendered_larger_when_the_window_has_grown(bool isOnScreen)
    {
        // Without a ScreenRoot, the label is a sign in the 3D world.
        if (isOnScreen) panel.Transform.SetParent(new GameObject("root").Add<ScreenRoot>().Transform, keepWorld: false);
        var label = Add("I");
        label.fontSize = 400;
        GameLoop.Step();
        var heightBefore = GlyphHeight();
        // The UI needs two frames to adapt to the new size.
        Window.Main!.Resize(Width * 2, Height * 2);
        for (var i = 0; i < 2; i++) GameLoop.Step();
        Assert.Equal(2f, GlyphHeight() / heightBefore, 0.3f);

        // Returns the height of the letter in the glyph texture.
        float GlyphHeight() => label.geometry.uvs[1].Y - label.geometry.uvs[0].Y;
    }

    [Fact]
    public void Label_looks_the_same_after_the_glyph_texture_was_replaced()
    {
        var label = Add("Trelm");
        label.fontSize = 40;
        label.pivot = PivotPoint.Center;
        label.Transform.LocalPosition = default;
        GameLoop.Step();
        var before = Shot(null).Pixels.ToArray();
        // The picture is not empty: it has the soft edges of letters.
        Assert.Contains(before, value => value > 200 && value < 255);

        var texture = GlyphAtlas.Shared.Texture;
        // Render more and more glyphs, until the texture is full and is replaced.
        for (var size = 100; ReferenceEquals(texture, GlyphAtlas.Shared.Texture); size++)
            SampleFonts.Sans.PreloadGlyphs("abcdefghijklmnopqrstuvwxyz", size);

        // The old texture is destroyed after one second.
        for (var frame = 0; frame < 40; frame++)
        {
            GameLoop.Step(0.1f);
            Assert.Equal(before, Shot(null).Pixels);
        }
        Assert.False(texture.IsAlive());
        Assert.Same(GlyphAtlas.Shared.Texture, label.batch!.mainTexture);
    }

    [Fact]
    public void All_texts_stay_complete_when_the_glyph_texture_is_replaced_while_a_label_is_filled()
    {
        var texture = GlyphAtlas.Shared.Texture;
        // A text of 1200 different Chinese characters fills the texture when its font size grows.
        var characters = string.Concat(Enumerable.Range(0, 1200).Select(i => (char)('\u4E00' + i)));
        var article = Add(characters, LabelOverflow.ResizeHeight, width: 4000);
        var other = Add("one");
        for (; GlyphAtlas.Shared.Texture == texture; article.fontSize += 20)
        {
            GameLoop.Step();
            // Each character has four vertices.
            Assert.Equal(article.text.Length * 4, article.geometry.verts.Count);
            Assert.Equal(3 * 4, other.geometry.verts.Count);
        }
        GameLoop.Step();
        // Both labels use the new texture now, so they are drawn together again.
        Assert.Same(article.batch, other.batch);
    }

    [Fact]
    public void Label_looks_the_same_in_a_batch_with_pictures()
    {
        var label = Add("Trelm");
        GameLoop.Step();
        var before = Shot(null).Pixels.ToArray();

        // The label now uses the material that pictures and texts share.
        label.mIsBatchImageAndText = true;
        label.LeavePanel();
        label.JoinPanel();
        GameLoop.Step();
        Assert.Same(panel.MatBatchImageLabel, label.batch!.widgetMaterial);
        Assert.Same(GlyphAtlas.Shared.Texture, label.batch.textureBatchFont);
        Assert.Equal(before, Shot(null).Pixels);

        // An image with the same setting joins the batch of the label.
        var picture = new GameObject("picture").Add<UIImage>(static picture =>
        {
            picture.mIsBatchImageAndText = true;
            picture.texture = Texture2D.Grey;
        });
        picture.Transform.SetParent(panel.Transform, keepWorld: false);
        GameLoop.Step();
        Assert.Same(label.batch, picture.batch);
        AssertColor(Color.Grey, Pixel(Width / 2, Height / 2));
    }

    [Fact]
    public void Long_text_scrolls_to_its_end_and_starts_again_with_a_pause_at_both_ends()
    {
        const float labelWidth = 60f;
        var label = Add("one two three", LabelOverflow.Scroll, width: (int)labelWidth);
        label.mOverflowScrollSpeed = 100f;
        label.mOverflowScrollStartPause = 0.15f;
        label.mOverflowScrollEndPause = 0.25f;
        GameLoop.Step(0.1f);
        var start = label.geometry.verts[0].X;
        var textWidth = label.textSize.X;

        // The texture coordinate of the first visible letter. It changes when the letter is cut off, or when another letter is the first.
        var uvAtRest = label.geometry.uvs[0].X;
        var uvInFrames = new List<float>();
        var pictures = new HashSet<string>();
        // Letters that are cut off at a side are not squeezed: texture width and width on the screen keep their ratio.
        var share = WidthOf(label.geometry.uvs) / (label.geometry.verts[2].X - start);
        for (var frame = 0; frame < 40; frame++)
        {
            GameLoop.Step(0.1f);
            Assert.Equal((label.geometry.verts[2].X - label.geometry.verts[0].X) * share, WidthOf(label.geometry.uvs), 0.0001f);
            pictures.Add(Convert.ToHexString(Shot(null).Pixels));
            // The letters stay within the label, and leave no large gap at its sides.
            Assert.InRange(label.geometry.verts.Min(vertex => vertex.X), start - 0.001f, start + 20f);
            Assert.InRange(label.geometry.verts.Max(vertex => vertex.X), start + labelWidth - 20f, start + labelWidth + 0.001f);
            uvInFrames.Add(label.geometry.uvs[0].X);
        }

        // The text waits at first, and then moves.
        Assert.Equal(uvAtRest, uvInFrames[0]);
        Assert.True(uvInFrames.Distinct().Count() > 4);
        Assert.True(pictures.Count > 4);

        // The scrolling repeats exactly. Its period in frames is the way divided by 10 units per frame, plus three to eight frames for the
        // pauses.
        var period = Enumerable.Range(3, 30).First(shift => uvInFrames.Take(6).SequenceEqual(uvInFrames.Skip(shift).Take(6)));
        var movingFrameCount = (int)((textWidth - labelWidth) / 10f);
        Assert.InRange(period, movingFrameCount + 3, movingFrameCount + 8);

        // A new text begins at its start, even if the old one had been scrolled.
        for (var frame = 0; frame < 40 && label.geometry.uvs[0].X == uvAtRest; frame++) GameLoop.Step(0.1f);
        Assert.NotEqual(uvAtRest, label.geometry.uvs[0].X);
        label.text = "one two four";
        GameLoop.Step(0.1f);
        Assert.Equal(uvAtRest, label.geometry.uvs[0].X);

        static float WidthOf(List<Vector2> picture) => picture[2].X - picture[0].X;
    }

    [Theory]
    [InlineData(LabelAlignment.Automatic, 0.5f)]    // In a scrolling label, the text is then centred, whatever the pivot is.
    [InlineData(LabelAlignment.Right, 1f)]          // All of the free width is on the left.
    [InlineData(LabelAlignment.Justified, 0f)]      // A single line cannot be justified, so it begins at the left.
    public void Scrolling_label_aligns_a_text_that_fits(LabelAlignment alignment, float shareOfFreeWidth)
    {
        var label = Add("one", LabelOverflow.Scroll, width: 200);
        label.alignment = LabelAlignment.Left;
        GameLoop.Step();
        // The first vertex is at the left end of the text, and the last one at its right end.
        var (left, right) = (label.geometry.verts[0].X, label.geometry.verts[^1].X);
        var freeWidth = 200f - (right - left);

        label.alignment = alignment;
        GameLoop.Step();
        Assert.Equal(left + freeWidth * shareOfFreeWidth, label.geometry.verts[0].X, 0.01f);
    }

    /// <summary>Returns the characters that a label prints.</summary>
    static string Printed(UILabel label)
    {
        List<int> indices = [];
        label.GetCharacterPositions([], indices);
        return string.Concat(indices.Select(index => label.text[index]));
    }
}
