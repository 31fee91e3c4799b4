using Trelm.Battle;
using Trelm.Content;
using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests rich texts: their markup, how their words are divided into lines, and how their labels and images are reused.</summary>
public class RichTextTests : DrawingTest
{
    const string Kivu = "assets/trelm/hotfixresources/prefabs/richtext/kivu/";
    const string Atlas = "assets/trelm/hotfixresources/textures/ui_atlas/hud/fx.prefab";

    readonly List<string> warnings = [];

    /// <summary>Adds the templates from which texts, images and buttons are copied, and an atlas with two pictures of a coin.</summary>
    public RichTextTests()
    {
        LoaderConfig.CurrentLoadMode = LoaderMode.ResourcesLoader;
        AddAsset(Kivu + "text/default.prefab", static template => template.Add<UILabel>(static label =>
        {
            label.font = SampleFonts.Sans;
            label.overflow = LabelOverflow.ResizeFreely;
        }));
        AddAsset(Kivu + "image/default.prefab", template => template.Add<UIImage>(image => image.SetSize(40, 100)));
        AddAsset(Kivu + "button/default.prefab", template =>
        {
            template.Add<UIImage>();
            GameObject.Template("title").Transform.SetParent(template.Transform);
            template.Transform.Child(0).Object.Add<UILabel>();
        });
        AddAsset(Atlas, template => template.Add<PictureAtlas>(atlas =>
        {
            atlas.atlasMaterial = new(Shader.Find("Unlit/Texture")) { MainTexture = new Texture2D(64, 64) };
            // An animation shows these pictures in the order of their names, so coin1 is its first frame.
            atlas.entries = [new() { name = "coin2", width = 10, height = 20 }, new() { name = "coin1", width = 30, height = 20 }];
        }));
    }

    protected override void OnLogged(string text, string trace, LogKind kind)
    {
        if (kind == LogKind.Warning) warnings.Add(text);
        base.OnLogged(text, trace, kind);
    }

    /// <summary>Adds an asset under a path, so that rich texts can load it.</summary>
    static void AddAsset(string path, Action<GameObject> fill)
    {
        var template = GameObject.Template(path);
        fill(template);
        ResourcesMgr.Instance.AddAsset(path, template);
    }

    /// <summary>Shows a markup with a font size of 20.</summary>
    static RichText Show(string markup, int width = 400)
    {
        var text = new GameObject("text");
        new GameObject("pieces").Transform.SetParent(text.Transform);
        text.Add<Widget>(widget => widget.depth = 7).SetSize(width, 100);
        return text.Add<RichText>(rich =>
        {
            rich.m_pivotTransform = text.Transform.Child(0);
            rich.m_richSyntax = markup;
            rich.m_defaultFontSize = 20;
        });
    }

    static IEnumerable<Widget> Pieces(RichText text) => text.m_pivotTransform!.Children.Select(piece => piece.Get<Widget>()!);

    /// <summary>Returns the pieces of each line from left to right, separated by bars. A star stands for an image.</summary>
    static string[] Lines(RichText text)
    {
        var lines = Pieces(text).GroupBy(piece => piece.Transform.LocalPosition.Y).OrderByDescending(line => line.Key);
        return [.. lines.Select(line => string.Join('|', line.OrderBy(piece => piece.Transform.LocalPosition.X).Select(TextOf)))];

        static string TextOf(Widget piece) => piece is UILabel label ? label.text : "*";
    }

    [Theory]
    [InlineData("", "")]
    [InlineData("<style|fontSize=40>Big</style>Small", "Big 40 FFFFFFFF, Small 20 FFFFFFFF")]
    [InlineData("<style|color=FF0000FF>a<style|fontSize=9>b", "a 20 FF0000FF, b 9 FF0000FF")]
    [InlineData("a<br>b<u>c</u>", "a 20 FFFFFFFF, [RichElementNewline], b 20 FFFFFFFF, c 20 FFFFFFFF")]
    [InlineData("< image |name=hud.fx.coin1>", "[RichElementImage]Name : hud.fx.coin1")]
    [InlineData("<url|value=page?a=1|b=2>link</url>", "link 20 FFFFFFFF")]
    [InlineData("abc<", "abc 20 FFFFFFFF")]
    [InlineData("<foo>bar", "bar 20 FFFFFFFF", "[KivuRichSyntaxParser]Can not handle syntax : foo")]
    [InlineData("a=b", "", "[RichSyntaxParser]Unexpected syntax char expected : < current : = at index : 1")]
    [InlineData("<image|name=x.y", "",
        "[RichSyntaxParser]Unexpected syntax char expected : > current is missing at the end of the config string ...")]
    [InlineData("<image|name>", "", "[RichSyntaxParser]Unexpected syntax char expected : = current : > at index : 11")]
    [InlineData("<image|name=>", "", "[RichSyntaxParser]Unexpected syntax param value at index 12")]
    [InlineData("<image||name=x>", "", "[RichSyntaxParser]Unexpected syntax param name at index 7")]
    [InlineData("<|a=b>", "", "[RichSyntaxParser]Unexpected syntax name at index 1")]
    [InlineData("< url |value=a|b>", "", "[RichSyntaxParser]Unexpected syntax char expected : = current : > at index : 16")]
    public void Markup_becomes_elements_or_an_error_with_its_position(string markup, string elements, string? error = null)
    {
        var text = Show(markup);
        Assert.Equal(elements, string.Join(", ", Enumerable.Range(0, text.GetRichElementCount()).Select(i => text.GetRichElement(i) switch
        {
            RichElementText run => $"{run.GetText()} {run.GetFontSize()} {run.GetColor()}",
            var other => $"{other}",
        })));
        if (error is null) return;
        Assert.StartsWith(error, Assert.Single(Errors));
        Errors.Clear();
    }

    /// <summary>The expected lines list their pieces from left to right, with a bar between them. A star stands for an image.</summary>
    /// <param name="width">
    /// Width of the text in units. For comparison: "aaa bbb" is 76 units wide, "aaa bbb ccc" 110 units, and a single "w" 16 units.
    /// </param>
    [Theory]
    [InlineData("aaa bbb ccc", 95, new[] { "aaa| |bbb| ", "ccc" })]
    // A word that is too wide for a whole line is divided.
    [InlineData("a wwwwwwwwwwwwww", 100, new[] { "a| ", "wwwwww", "wwwwww", "ww" })]
    [InlineData("Les réserves arrivent", 110, new[] { "Les| ", "réserves| ", "arrivent" })]
    // A Chinese text can break after any character, but a line must not begin with a full stop.
    [InlineData("a 侦察部队。", 100, new[] { "a| |侦察部", "队。" })]
    [InlineData("aaa <image|name=picture>b", 70, new[] { "aaa| ", "*|b" })]
    // The size tag sets another width.
    [InlineData("<size|width=95|height=6>aaa bbb ccc", 300, new[] { "aaa| |bbb| ", "ccc" })]
    // A backslash followed by an n is a line break, too.
    [InlineData("one\\ntwo\n\nthree", 300, new[] { "one", "two", "", "three" })]
    [InlineData("a<u>b</u>", 300, new[] { "a|[u]b[/u]" })]
    // An emoji consists of two code units, which stay together.
    [InlineData("so 🙂🙂🙂", 50, new[] { "so| |🙂", "🙂🙂" })]
    // Arabic words run from right to left, even within an English text.
    [InlineData("to يوسف حداد now", 300, new[] { "to| |حداد| |يوسف| |now" })]
    [InlineData("يوسف 12 حداد 12:30.", 300, new[] { ".\u200F|12|:|30| |حداد| |12| |يوسف" })]
    public void Lines_break_between_words_and_their_pieces_are_in_reading_order(string markup, int width, string[] lines) =>
        Assert.Equal(lines, Lines(Show(markup, width)));

    [Fact]
    public void In_Arabic_lines_begin_at_the_right()
    {
        UILabel.IsArabic = true;
        // The expected lines list their pieces from left to right, so the first word of a line comes last.
        var text = Show("يوسف two words حداد<br>نصر");
        Assert.Equal(["حداد| |two| |words| |يوسف", "نصر"], Lines(text));
        Assert.Equal(["نصر", "يوسف| |"], Lines(Show("نصر\n يوسف")));

        // The short line ends at the right side of the text. The position of a piece is its centre.
        var shortLine = Pieces(text).Single(piece => ((UILabel)piece).text == "نصر");
        Assert.Equal(text.GetTextDrawWidth(), shortLine.Transform.LocalPosition.X + shortLine.width * 0.5f);
    }

    [Theory]
    [InlineData("حداد (نصر).", 400, true)]
    [InlineData("Hello «يوسف (12:30)» 100%!", 400, true)]
    [InlineData("Hello «يوسف (12:30)» 100%!", 400, false)]
    [InlineData("حداد: (war, war 12:30).", 100, true)]
    [InlineData("حداد: (war, war 12:30).", 100, false)]
    public void Punctuation_has_the_same_order_and_glyphs_as_in_a_single_label(string text, int width, bool isArabic)
    {
        // Go through the lines of the rich text. Each has to show the same glyphs, from left to right, as this part of the text in a label.
        // In right-to-left text, the rich text adds an invisible mark to pieces with signs such as brackets. This mark, U+200F, is not part
        // of the given text.
        UILabel.IsArabic = isArabic;
        var expected = Letters(text);
        var end = 0;
        foreach (var line in Pieces(Show(text, width)).Cast<UILabel>().GroupBy(static piece => piece.Transform.LocalPosition.Y))
        {
            var start = end;
            end += line.Sum(static piece => piece.text.TrimEnd('\u200F').Length);
            Assert.Equal(
                expected.Where(letter => letter.Character >= start && letter.Character < end).Select(static letter => letter.Id),
                line.OrderBy(static piece => piece.Transform.LocalPosition.X)
                    .SelectMany(static piece => Letters(piece.text)).Select(static letter => letter.Id));
        }
        Assert.Equal(text.Length, end);

        // Returns the visible glyphs of a text in one line, from left to right.
        static TextGlyph[] Letters(string text)
        {
            var layout = new TextLayout();
            layout.Read(SampleFonts.Sans, text, rightToLeft: UILabel.IsArabic);
            // Any size and width will do, because they do not change the order of the glyphs.
            layout.Arrange(size: 20f);
            layout.Place(boxWidth: 400f);
            layout.SortFromLeftToRight();
            // Leave out spaces, and characters without a width, such as the right-to-left mark.
            return [.. layout.Glyphs.ToArray().Where(glyph => glyph.Advance > 0f && text[glyph.Character] != ' ')];
        }
    }

    [Fact]
    public void Line_is_as_high_as_its_highest_piece_and_the_pivot_moves_the_whole_text()
    {
        // The image makes the first line 100 units high. The second line is 20 units high and lies 8 units below.
        // Positions are those of the centres.
        var text = Show("a<image|name=picture>b<br>c");
        const float secondLineY = -(100f + 8f + 20f / 2f);
        Assert.Equal([-50f, -50f, -50f, secondLineY], Pieces(text).Select(piece => piece.Transform.LocalPosition.Y));
        Assert.Equal(100f + 8f + 20f, text.GetTextDrawHeight());

        text.SetPivot(RichTextPivot.Center);
        Assert.Equal(new(text.GetTextDrawWidth() * -0.5f, text.GetTextDrawHeight() * 0.5f, 0f), text.m_pivotTransform!.LocalPosition);

        // The height in the size tag is the gap between two lines. The centre of a line lies 10 units below its top.
        text.SetText("<size|width=400|height=30>a<br>b", 20, "FFFFFF");
        Assert.Equal([-10f, -(20f + 30f + 10f)], Pieces(text).Select(piece => piece.Transform.LocalPosition.Y));
    }

    [Fact]
    public void Reused_pieces_keep_neither_the_style_nor_the_atlas_of_the_previous_text()
    {
        var text = Show("<image|name=hud.fx.coin1|color=FF0000|size=50+60><style|fontSize=40|bold=true>Hello");
        var before = Pieces(text).ToHashSet();
        var image = before.First();
        Assert.Equal((50, 60, Color.Red, "[b]Hello[/b]"), (image.width, image.height, image.color, ((UILabel)before.Last()).text));

        // The new text is made of the same two pieces.
        text.SetText("<image|name=picture>b", 20, "00FF00");
        var after = Pieces(text).ToArray();
        Assert.Equal(before, [.. after]);
        // The image has the size, colour and picture of its template again.
        Assert.Equal((40, 100, Color.White, null), (after[0].width, after[0].height, after[0].color, ((UIImage)after[0]).atlas));
        Assert.Equal((20, new Color(0f, 1f, 0f)), (((UILabel)after[1]).fontSize, after[1].color));

        // The image now plays an animation. It is as large as the first frame (coin1), and lies one step in front of the text's own widget,
        // which has the depth 7. The number of frames per second is rounded down.
        text.SetText("<animimage|name=hud.fx.coin|fps=12.9>", 20, "FFFFFF");
        var coin = Pieces(text).Single();
        Assert.Equal((30, 20, 7 + 1, 12), (coin.width, coin.height, coin.depth, coin.Get<UIImageAnimation>()!.framesPerSecond));

        // The unused image holds no reference on the atlas. The remaining one is that of the test itself.
        text.SetText("", 20, "FFFFFF");
        Assert.Equal(1, ResourcesMgr.Instance.GetAssetProxy(Atlas)!.referCount);
    }

    [Fact]
    public void Lines_are_laid_out_again_when_the_width_of_the_widget_changes()
    {
        var text = Show("aaa bbb ccc", 95);
        // Only the height changes.
        text.m_widget!.SetSize(95, 500);
        GameLoop.Step();
        Assert.Equal(2, Lines(text).Length);

        // Now there is only one line. Its pieces are separated by bars.
        text.m_widget.SetSize(300, 500);
        GameLoop.Step();
        Assert.Equal(["aaa| |bbb| |ccc"], Lines(text));
    }

    [Fact]
    public void Text_can_be_set_before_its_first_frame_and_after_a_faulty_markup()
    {
        var hidden = new GameObject("hidden");
        hidden.SetActive(false);
        var text = hidden.Add<RichText>();
        // Other code can also add elements and lay them out while the text is still inactive. This shows nothing yet.
        text.AddRichElement(new KivuRichElementNewline());
        text.Format();
        // SetText replaces these elements, and activates the object.
        text.SetText("seen", 20, "FFFFFF");
        Assert.Equal(["seen"], Lines(text));

        // Neither a repeated parameter nor an invalid colour leaves the text inactive or unusable.
        Assert.Throws<ArgumentException>(() => text.SetText("<image|name=a|name=b>", 20, "FFFFFF"));
        Assert.Throws<FormatException>(() => text.SetText("seen", 20, "nocolo"));
        Assert.True(hidden.ActiveSelf);
        text.SetText("again", 20, "FFFFFF");
        Assert.Equal(["again"], Lines(text));
    }

    [Theory]
    [InlineData("<style|value=late>Hello", "text/late")]
    [InlineData("<button|style=late>", "button/late")]
    public void Text_with_a_missing_template_is_shown_once_the_template_exists(string markup, string template)
    {
        var text = Show("");
        text.SetText(markup, 20, "FFFFFF");
        Assert.Empty(Pieces(text));
        Assert.NotEmpty(Errors);
        Errors.Clear();

        // Add the missing template. With both a label and an image, it can be used for a text and for a button.
        AddAsset($"{Kivu}{template}.prefab", late => late.Add<UILabel>().Object.Add<UIImage>());
        text.SetText(markup, 20, "FFFFFF");
        Assert.Single(Pieces(text));
    }

    [Fact]
    public void Reused_pieces_no_longer_open_the_link_of_the_previous_text()
    {
        const string picture = "<image|name=picture>";
        var text = Show($"<u><url|value=page?a=1|b=2>link{picture}");
        Click();
        // The tests cannot open an address. There is one warning for the label and one for the image.
        Assert.Equal(2, warnings.Count(static warning => warning.StartsWith("'page?a=1|b=2' cannot be opened", StringComparison.Ordinal)));

        // The same label and the same image now show a text without a link.
        warnings.Clear();
        text.SetText("none" + picture, 20, "FFFFFF");
        Click();
        Assert.Empty(warnings);
        Assert.Equal("none", ((UILabel)Pieces(text).First()).text);

        void Click()
        {
            foreach (var piece in Pieces(text))
                if (piece.Get<BoxCollider>() is { Enabled: true }) MethodCalls.Notify(piece.Object, "OnClick");
        }
    }

    [Fact]
    public void Click_on_a_button_calls_its_script_function()
    {
        EntityAdminUtil.Running = new();
        var scripts = EntityAdminUtil.Running.luaMgr.Open();
        scripts.RunText("luaEntityAdminInst = { RichTextCallbackUtil = { OnOk = function() heard = true end } }");
        // The text consists of a button and the word "after".
        var text = Show("<button|title=OK|func=OnOk|size=60+30> after");
        var button = Pieces(text).First();
        Assert.Equal(("OK", 60, 30), (button.Object.GetBelow<UILabel>()!.text, button.width, button.height));

        // Dragging the button scrolls the list that contains the text.
        Assert.NotNull(button.Get<ScrollHandle>());
        Assert.NotNull(button.Object.Get<KivuClickHandler>());

        var clicked = 0;
        // A handler can replace the text, which releases the clicked button.
        button.Object.Get<KivuClickHandler>()!.AddHandler(() =>
        {
            clicked++;
            text.SetText("", 20, "FFFFFF");
        });
        MethodCalls.Notify(button.Object, "OnClick");
        Assert.Equal((1, 0, true), (clicked, Pieces(text).Count(), scripts.RunText<bool>("return heard")));
    }
}
