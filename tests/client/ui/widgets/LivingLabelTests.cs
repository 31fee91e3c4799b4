using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests components that animate the text of a label.</summary>
public class LivingLabelTests : DrawingTest
{
    readonly WidgetPanel panel;

    public LivingLabelTests()
    {
        AddCamera(Height / 2f);
        panel = new GameObject("panel").Add<WidgetPanel>();
    }

    /// <summary>Adds a label that is as large as its text. Its pivot is its top left corner.</summary>
    UILabel Add(string text)
    {
        var label = new GameObject("label").Add<UILabel>();
        label.Transform.SetParent(panel.Transform, keepWorld: false);
        label.pivot = PivotPoint.TopLeft;
        label.font = SampleFonts.Sans;
        label.fontSize = 20;
        label.overflow = LabelOverflow.ResizeFreely;
        label.text = text;
        return label;
    }

    /// <summary>Runs a frame of a quarter of a second, and returns the area that the letters cover after it.</summary>
    static Bounds AreaAfterStep(UILabel label)
    {
        label.FillAgain();
        GameLoop.Step(0.25f);
        var area = new Bounds(label.geometry.verts[0], default);
        foreach (var vertex in label.geometry.verts) area.Encapsulate(vertex);
        return area;
    }

    [Theory]
    [InlineData(UILabelBlind.AnimationLetterDir.Vertically, false)]
    [InlineData(UILabelBlind.AnimationLetterDir.Vertically, true)]
    [InlineData(UILabelBlind.AnimationLetterDir.Horizontally, false)]
    public void Blind_unfolds_all_copies_of_a_letter_from_the_same_edge(UILabelBlind.AnimationLetterDir dir, bool flip)
    {
        var label = Add("I\nI");
        // The outline consists of copies of the letters. Without a reach, the copies lie exactly on the letters and have the same size.
        label.effectKind = LabelEffect.Outline;
        label.effectReach = new(0f, 0f);
        var whole = AreaAfterStep(label);
        var full = Letters();
        label.Object.Add<UILabelBlind>(added => (added.dir, added.flip, added.delay) = (dir, flip, 0.5f));

        // Each frame takes a quarter of a second. The delay of half a second ends with the second frame, which already counts as a whole
        // frame of the animation. So does the third one, which AreaAfterStep runs. The animation takes one second, so half of it is over.
        GameLoop.Step(0.25f);
        GameLoop.Step(0.25f);
        var half = AreaAfterStep(label);

        // Each letter now shows half of its texture on half of its area.
        var open = dir == UILabelBlind.AnimationLetterDir.Vertically ? new Vector2(1f, 0.5f) : new(0.5f, 1f);
        foreach (var (now, then) in Letters().Zip(full))
        {
            Assert.Equal(0f, Vector2.Distance(open, now.Size / then.Size), 0.01f);
            Assert.Equal(0f, Vector2.Distance(open, now.TextureSize / then.TextureSize), 0.01f);
        }
        // A row that unfolds vertically stays at its upper edge with flip, and at its lower edge without.
        if (dir == UILabelBlind.AnimationLetterDir.Vertically)
            Assert.Equal(flip ? whole.Max.Y : whole.Min.Y, flip ? half.Max.Y : half.Min.Y, 0.01f);

        for (var i = 0; i < 5; i++) GameLoop.Step(0.25f);
        Assert.Equal(whole, AreaAfterStep(label));

        // Returns the size of each letter on the screen and in the font texture.
        (Vector2 Size, Vector2 TextureSize)[] Letters() =>
        [
            .. label.geometry.verts.Chunk(4).Zip(label.geometry.uvs.Chunk(4), static (corners, uvs) =>
                (new Vector2(corners[2].X - corners[0].X, corners[2].Y - corners[0].Y), uvs[2] - uvs[0])),
        ];
    }

    [Theory]
    [InlineData(UILabelTweener.AnimationLetterOrder.Forward, new[] { 0.5f, 0.25f, 0f })]
    [InlineData(UILabelTweener.AnimationLetterOrder.Reverse, new[] { 0f, 0.25f, 0.5f })]
    public void Letters_move_in_one_after_another_and_fade_with_their_panel(UILabelTweener.AnimationLetterOrder order, float[] alphas)
    {
        var label = Add("abc");
        var rest = AreaAfterStep(label);

        // The letters start 100 units above their place, and invisible. The animation takes one second after the delay.
        label.Object.Add<UILabelTweener>(added =>
        {
            added.delay = 0.5f;
            added.animationProp.animationOrder = order;
            added.animationProp.pos = new(0f, 100f, 0f);
            added.animationProp.alpha = 0f;
        });
        panel.alpha = 0.5f;
        // The delay of half a second ends with the second frame, which already counts as a whole frame of the animation. So does the third
        // one, and half a second of the animation has passed.
        for (var i = 0; i < 3; i++) GameLoop.Step(0.25f);

        // Each letter takes 0.5 seconds, and starts 0.25 seconds after the one before. So after 0.5 seconds, one letter has arrived, the
        // next one is halfway, and the last one is about to start. A letter that has arrived has the alpha of the panel, 0.5.
        Assert.Equal(alphas, label.geometry.cols.Chunk(4).Select(letter => letter[0].A));

        // AreaAfterStep() lets another quarter of a second pass, so the last letter is halfway: 50 units above its place. This letter is an
        // "a" or a "c", which is a few units lower than the "b" at the top of the resting text.
        Assert.Equal(rest.Max.Y + 50f, AreaAfterStep(label).Max.Y, 10f);

        for (var i = 0; i < 4; i++) GameLoop.Step(0.25f);
        Assert.Equal(rest.Max, AreaAfterStep(label).Max);
    }

    [Fact]
    public void Highlight_that_was_set_before_the_first_frame_is_kept()
    {
        var label = Add("on");
        label.Object.Add<LabelColor>(static colors => colors.hightlightColor = Color.Red).Hightlight(true);
        GameLoop.Step();
        Assert.Equal(Color.Red, label.color);
    }

    [Fact]
    public void Typing_never_splits_a_markup_code_or_a_character()
    {
        var label = Add("ab[b][ff0000]🙂d[-]");
        var typed = new List<string>();
        var ended = 0;
        // A frame of a quarter of a second is just long enough for one character.
        label.Object.Add<UITweenText>(text => (text.m_speed, text.m_Maxspeed, text.OnFinish) = (4.1f, 4.1f, () => ended++));
        for (var i = 0; i < 12; i++)
        {
            GameLoop.Step(0.25f);
            if (typed.Count == 0 || typed[^1] != label.text) typed.Add(label.text);
        }

        // The codes for bold and red text appear together with the character in front of them.
        Assert.Equal(["a", "ab[b][ff0000]", "ab[b][ff0000]🙂", "ab[b][ff0000]🙂d[-]"], typed);
        Assert.Equal(1, ended);
    }

    [Fact]
    public void Typing_accelerates_and_can_be_finished_at_maximum_speed()
    {
        var label = Add(new string('a', 100));
        // The speed begins with 4 characters per second, and grows by 4 after each step. In 0.31 seconds, 4, 8 and 12 characters per second
        // give 1, 2 and 3 whole characters.
        var typing = label.Object.Add<UITweenText>(static text => text.m_accelerate = 4f);
        Assert.Equal([1, 1 + 2, 1 + 2 + 3], Enumerable.Range(0, 3).Select(_ => Typed()));

        // This types the rest of the text at the maximum speed. It is 40 characters per second, which are 12 in 0.31 seconds.
        typing.finishTween();
        Assert.Equal(6 + 12, Typed());

        // Returns the number of visible characters after another 0.31 seconds.
        int Typed()
        {
            GameLoop.Step(0.31f);
            return label.text.Length;
        }
    }

    [Fact]
    public void Typing_can_be_skipped_and_starts_again_when_the_label_is_shown_again()
    {
        var label = Add("abcdef");
        var typing = label.Object.Add<UITweenText>();
        // The typing begins with 4 characters per second.
        GameLoop.Step(0.3f);
        Assert.Equal("a", label.text);
        typing.SetEndShowText();
        Assert.Equal(("abcdef", true), (label.text, typing.isFinished()));

        label.Object.SetActive(false);
        label.Object.SetActive(true);
        GameLoop.Step(0.3f);
        Assert.Equal("a", label.text);
    }

    [Fact]
    public void Text_that_is_set_while_the_panel_is_inactive_is_typed_when_it_is_shown()
    {
        panel.Object.SetActive(false);
        var label = Add("template");
        label.Object.Add<UITweenText>().ResetText("a");
        panel.Object.SetActive(true);
        GameLoop.Step(0.3f);
        Assert.Equal("a", label.text);
    }

    [Fact]
    public void Text_that_is_wider_than_its_panel_scrolls_to_its_end_and_starts_again()
    {
        panel.clipping = Clipping.SoftClip;
        panel.SetRect(0f, 0f, 100f, 40f);
        var label = Add("");
        (label.overflow, label.width) = (LabelOverflow.ClampContent, 200);
        panel.Object.Add<RollLabel>(roll =>
        {
            roll.m_label = label;
            roll.speed = 100f;
            roll.startPauseTime = 0.5f;
            roll.endPauseTime = 0.5f;
        }).SetText("News");

        // The label is 100 units wider than the panel, so it moves by this distance within a second. It moves in fixed steps of 0.02
        // seconds, which are 2 units each, and stops one step after it has reached its end.
        Assert.Equal(0f, PositionAfter(tenths: 4));
        Assert.Equal(-50f, PositionAfter(tenths: 6), 5f);
        Assert.Equal(-102f, PositionAfter(tenths: 8), 3f);
        Assert.Equal(0f, PositionAfter(tenths: 4));

        // A new text waits before it scrolls, even if the old one was already moving.
        Assert.InRange(PositionAfter(tenths: 7), -60f, -10f);
        panel.Get<RollLabel>()!.SetText("Latest news");
        Assert.Equal(0f, PositionAfter(tenths: 4));

        // Returns the position of the label after some more tenths of a second.
        float PositionAfter(int tenths)
        {
            for (; tenths > 0; tenths--) GameLoop.Step(0.1f);
            return label.Transform.LocalPosition.X;
        }
    }
}
