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
        var label = Add("I");
        label.effectKind = LabelEffect.Outline;
        label.effectReach = new(0f, 0f);
        var whole = Room(label);
        var blind = label.Object.Add<UILabelBlind>(added => (added.dir, added.flip, added.delay) = (dir, flip, 0.25f));
        GameLoop.Step(0.25f);
        GameLoop.Step(0.25f);
        var half = Room(label);
        var (open, full) = dir == UILabelBlind.AnimationLetterDir.Vertically ? (half.Size.Y, whole.Size.Y) : (half.Size.X, whole.Size.X);
        Assert.InRange(open / full, 0.3f, 0.8f);
        if (dir == UILabelBlind.AnimationLetterDir.Vertically) Assert.Equal(flip ? whole.Max.Y : whole.Min.Y, flip ? half.Max.Y : half.Min.Y, 0.01f);
        for (var i = 0; i < 5; i++) GameLoop.Step(0.25f);
        Assert.Equal(whole, Room(label));
    }

    [Fact]
    public void Letters_fly_in_one_after_another_and_fade_with_their_window()
    {
        var label = Add("abc");
        var rest = Room(label);
        label.Object.Add<UILabelTweener>(added =>
        {
            added.animationProp.animationOrder = UILabelTweener.AnimationLetterOrder.Forward;
            added.animationProp.pos = new(0f, 100f, 0f);
            added.animationProp.alpha = 0f;
        });
        panel.alpha = 0.5f;
        GameLoop.Step(0.25f);
        GameLoop.Step(0.25f);
        // half a second: the first is there, the second half way, the third about to begin
        Assert.Equal([0.5f, 0.25f, 0f], label.geometry.cols.Chunk(4).Select(letter => letter[0].A));
        Assert.Equal(rest.Max.Y + 50f, Room(label).Max.Y, 10f);
        for (var i = 0; i < 4; i++) GameLoop.Step(0.25f);
        Assert.Equal(rest.Max, Room(label).Max);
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
}
