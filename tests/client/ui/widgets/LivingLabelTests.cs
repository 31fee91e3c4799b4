using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

public class LivingLabelTests : DrawingTest
{
    readonly WidgetPanel panel;

    public LivingLabelTests()
    {
        AddCamera(Height / 2f);
        panel = new GameObject("panel").Add<WidgetPanel>();
    }

    UILabel Add(string text)
    {
        var label = new GameObject("label").Add<UILabel>();
        label.Transform.SetParent(panel.Transform, keepWorld: false);
        (label.pivot, label.font, label.fontSize, label.overflow, label.text) = (PivotPoint.TopLeft, SampleFonts.Sans, 20, LabelOverflow.ResizeFreely, text);
        return label;
    }

    static Bounds Room(UILabel label)
    {
        label.FillAgain();
        GameLoop.Step(0.25f);
        var room = new Bounds(label.geometry.verts[0], default);
        foreach (var vertex in label.geometry.verts) room.Encapsulate(vertex);
        return room;
    }

    [Theory]
    [InlineData(UILabelBlind.AnimationLetterDir.Vertically, false)]
    [InlineData(UILabelBlind.AnimationLetterDir.Vertically, true)]
    [InlineData(UILabelBlind.AnimationLetterDir.Horizontally, false)]
    public void A_blind_opens_every_copy_of_a_letter_from_its_edge(UILabelBlind.AnimationLetterDir dir, bool flip)
    {
        var label = Add("I\nI");
        label.effectKind = LabelEffect.Outline;
        label.effectReach = new(0f, 0f);
        var whole = Room(label);
        var full = Letters();
        label.Object.Add<UILabelBlind>(added => (added.dir, added.flip, added.delay) = (dir, flip, 0.5f));
        GameLoop.Step(0.25f);
        GameLoop.Step(0.25f);
        var half = Room(label);
        // half of the picture in half of the room
        var open = dir == UILabelBlind.AnimationLetterDir.Vertically ? new Vector2(1f, 0.5f) : new(0.5f, 1f);
        foreach (var (now, then) in Letters().Zip(full))
        {
            Assert.Equal(0f, Vector2.Distance(open, now.Room / then.Room), 0.01f);
            Assert.Equal(0f, Vector2.Distance(open, now.Picture / then.Picture), 0.01f);
        }
        if (dir == UILabelBlind.AnimationLetterDir.Vertically) Assert.Equal(flip ? whole.Max.Y : whole.Min.Y, flip ? half.Max.Y : half.Min.Y, 0.01f);
        for (var i = 0; i < 5; i++) GameLoop.Step(0.25f);
        Assert.Equal(whole, Room(label));

        (Vector2 Room, Vector2 Picture)[] Letters() =>
        [
            .. label.geometry.verts.Chunk(4).Zip(label.geometry.uvs.Chunk(4), static (room, picture) =>
                (new Vector2(room[2].X, room[2].Y) - new Vector2(room[0].X, room[0].Y), picture[2] - picture[0])),
        ];
    }

    [Theory]
    [InlineData(UILabelTweener.AnimationLetterOrder.Forward, new[] { 0.5f, 0.25f, 0f })]
    [InlineData(UILabelTweener.AnimationLetterOrder.Reverse, new[] { 0f, 0.25f, 0.5f })]
    public void Letters_fly_in_one_after_another_and_fade_with_their_window(UILabelTweener.AnimationLetterOrder order, float[] alphas)
    {
        var label = Add("abc");
        var rest = Room(label);
        label.Object.Add<UILabelTweener>(added =>
        {
            added.delay = 0.5f;
            added.animationProp.animationOrder = order;
            added.animationProp.pos = new(0f, 100f, 0f);
            added.animationProp.alpha = 0f;
        });
        panel.alpha = 0.5f;
        for (var i = 0; i < 3; i++) GameLoop.Step(0.25f);
        // half a second: the first is there, the second half way, the third about to begin
        Assert.Equal(alphas, label.geometry.cols.Chunk(4).Select(letter => letter[0].A));
        Assert.Equal(rest.Max.Y + 50f, Room(label).Max.Y, 10f);
        for (var i = 0; i < 4; i++) GameLoop.Step(0.25f);
        Assert.Equal(rest.Max, Room(label).Max);
    }

    [Fact]
    public void A_highlight_holds_that_came_before_the_first_frame()
    {
        var label = Add("on");
        label.Object.Add<LabelColor>(static colors => colors.hightlightColor = Color.Red).Hightlight(true);
        GameLoop.Step();
        Assert.Equal(Color.Red, label.color);
    }

    [Fact]
    public void Typing_never_stops_within_a_code_or_a_letter()
    {
        var label = Add("ab[b][ff0000]🙂d[-]");
        var typed = new List<string>();
        var ended = 0;
        label.Object.Add<UITweenText>(text => (text.m_speed, text.m_Maxspeed, text.OnFinish) = (4.1f, 4.1f, () => ended++));
        for (var i = 0; i < 12; i++)
        {
            GameLoop.Step(0.25f);
            if (typed.Count == 0 || typed[^1] != label.text) typed.Add(label.text);
        }
        Assert.Equal(["a", "ab[b][ff0000]", "ab[b][ff0000]🙂", "ab[b][ff0000]🙂d[-]"], typed);
        Assert.Equal(1, ended);
    }

    [Fact]
    public void Typing_gets_faster_and_ends_at_full_speed_when_told()
    {
        var label = Add(new string('a', 100));
        var typing = label.Object.Add<UITweenText>(static text => text.m_accelerate = 4f);
        Assert.Equal([1, 3, 6], Enumerable.Range(0, 3).Select(_ => Typed()));
        typing.finishTween();
        Assert.Equal(18, Typed());

        int Typed()
        {
            GameLoop.Step(0.31f);
            return label.text.Length;
        }
    }

    [Fact]
    public void Typing_can_be_skipped_and_begins_anew_with_its_window()
    {
        var label = Add("abcdef");
        var typing = label.Object.Add<UITweenText>();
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
    public void A_text_that_comes_before_its_window_is_typed_when_that_shows()
    {
        panel.Object.SetActive(false);
        var label = Add("template");
        label.Object.Add<UITweenText>().ResetText("a");
        panel.Object.SetActive(true);
        GameLoop.Step(0.3f);
        Assert.Equal("a", label.text);
    }

    [Fact]
    public void A_text_too_long_for_its_panel_rests_rolls_by_and_begins_anew()
    {
        panel.clipping = Clipping.SoftClip;
        panel.SetRect(0f, 0f, 100f, 40f);
        var label = Add("");
        (label.overflow, label.width) = (LabelOverflow.ClampContent, 200);
        panel.Object.Add<RollLabel>(roll => (roll.m_label, roll.speed, roll.startPauseTime, roll.endPauseTime) = (label, 100f, 0.5f, 0.5f)).SetText("News");
        Assert.Equal(0f, After(4));
        Assert.Equal(-50f, After(6), 5f);
        Assert.Equal(-102f, After(8), 3f);
        Assert.Equal(0f, After(4));

        // another one that comes while it rolls rests first, too
        Assert.InRange(After(7), -60f, -10f);
        panel.Get<RollLabel>()!.SetText("Latest news");
        Assert.Equal(0f, After(4));

        float After(int tenths)
        {
            for (; tenths > 0; tenths--) GameLoop.Step(0.1f);
            return label.Transform.LocalPosition.X;
        }
    }
}
