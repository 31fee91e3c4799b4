using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

public class TextFieldTests : DrawingTest
{
    readonly TextField input;
    readonly UILabel label;
    readonly List<string> events = [];

    public TextFieldTests()
    {
        AddCamera(Height / 2f).Object.Add<WidgetEvents>();
        var panel = new GameObject("panel").Add<WidgetPanel>();
        label = new GameObject("input").Add<UILabel>();
        label.Transform.SetParent(panel.Transform, keepWorld: false);
        label.pivot = PivotPoint.Left;
        label.Transform.LocalPosition = new(-50f, 0f, 0f);
        label.font = SampleFonts.Sans;
        label.fontSize = 20;
        label.SetSize(100, 20);
        label.AddCollider();
        input = label.Object.Add<TextField>();
        input.label = label;
        input.placeholder = "name";
        input.onInputSubmit = () => events.Add("submit");
        input.onInputValueChange = typed => events.Add($"{input.value} {typed}");
        input.onInputValueSelected = selected => events.Add($"selected {selected}");
        GameLoop.Step();
    }

    static void Feed(params InputEvent[] happened)
    {
        foreach (var one in happened)
        {
            Input.Feed(one);
            GameLoop.Step();
        }
    }

    static void Hit(params Key[] keys)
    {
        foreach (var key in keys) Feed(InputEvent.KeyDown(key), InputEvent.KeyUp(key));
    }

    static void Touch(float x)
    {
        Feed(InputEvent.TouchDown(0, new(x, Height / 2f)), InputEvent.TouchUp(0, new(x, Height / 2f)));
    }

    /// <summary>What is drawn over the text: one for each selected letter, and the caret while it shows.</summary>
    int Marks()
    {
        GameLoop.Step(0.01f);
        return label.Transform.Find("marks")!.Get<Widget>()!.geometry.verts.Chunk(4).Count(static mark => mark[2].X > mark[0].X);
    }

    [Fact]
    public void The_caret_blinks_what_is_selected_is_marked_and_what_is_missing_faint()
    {
        Clock.Stepped = true;
        Assert.Equal((0.5f, false), (label.color.A, TextInput.IsActive));
        Touch(20f);
        Feed(InputEvent.Text("abc"));
        Assert.Equal((1f, true), (label.color.A, TextInput.IsActive));
        Assert.Equal(1, Marks());
        GameLoop.Step(0.5f);
        Assert.Equal(0, Marks());
        MethodCalls.Notify(input.Object, "OnDoubleClick");
        Assert.Equal(4, Marks());
        input.isSelected = false;
        Assert.Equal((0, false), (Marks(), TextInput.IsActive));
    }

    [Fact]
    public void What_is_typed_arrives_in_the_field_that_was_touched()
    {
        Feed(InputEvent.Text("lost"));
        Assert.Equal(("", "name"), (input.value, label.text));

        Touch(20f);
        Feed(InputEvent.Text("ab[b]"));
        Hit(Key.Return);
        Assert.Equal(("ab[b]", "ab[b]"), (input.value, label.text));
        Touch(1f);
        input.onChange.Add(() => events.Add("change"));
        input.value = "c";
        Assert.Equal("c", label.text);
        Assert.Equal(["selected True", "ab[b] True", "submit", "selected False", "change", "c False"], events);
    }

    [Fact]
    public void A_field_that_was_hidden_while_it_had_the_keys_takes_them_again()
    {
        Touch(20f);
        input.Object.SetActive(false);
        Feed(InputEvent.Text("lost"));
        input.Object.SetActive(true);
        GameLoop.Step();
        Touch(20f);
        Feed(InputEvent.Text("kept"));
        Assert.Equal("kept", input.value);
    }

    [Fact]
    public void Keys_move_select_and_erase_whole_characters()
    {
        input.isSelected = true;
        Feed(InputEvent.Text("ab\U0001F600c"));
        Hit(Key.Left, Key.Backspace);
        Assert.Equal("abc", input.value);
        Hit(Key.Home, Key.Delete);
        Assert.Equal("bc", input.value);
        Hit(Key.End, Key.Backspace);
        Feed(InputEvent.Text("c"));
        Hit(Key.Home);
        Assert.Equal("bc", input.value);
        Feed(InputEvent.KeyDown(Key.Shift));
        Hit(Key.Right);
        Feed(InputEvent.KeyUp(Key.Shift), InputEvent.Text("xy"));
        Assert.Equal("xyc", input.value);
        Feed(InputEvent.KeyDown(Key.Control));
        Hit(Key.A, Key.X, Key.V, Key.V);
        Feed(InputEvent.KeyUp(Key.Control));
        Assert.Equal("xycxyc", input.value);
    }

    [Fact]
    public void Unfinished_text_is_shown_but_not_yet_the_value()
    {
        input.isSelected = true;
        Feed(InputEvent.Text("ab"));
        Hit(Key.Left);
        Feed(InputEvent.Composition("ni", 2));
        Hit(Key.Return, Key.Backspace);
        Assert.Equal(("ab", "anib"), (input.value, label.text));
        Feed(InputEvent.Composition("", 0), InputEvent.Text("\u4F60"));
        Assert.Equal("a\u4F60b", input.value);
        Assert.DoesNotContain("submit", events);
    }

    [Fact]
    public void A_limit_counts_characters_and_breaks_become_spaces()
    {
        input.maxLength = 4;
        input.isSelected = true;
        Feed(InputEvent.Text("a\n\U0001F600\u0007bcd"));
        Assert.Equal("a \U0001F600b", input.value);
        input.value = "12345";
        Assert.Equal("1234", input.value);
    }

    [Fact]
    public void A_password_is_neither_shown_nor_copied()
    {
        input.textKind = TextField.TextKind.Password;
        input.isSelected = true;
        Feed(InputEvent.Text("abc"));
        Assert.Equal("\u2022\u2022\u2022", label.text);
        Clipboard.Text = "before";
        Feed(InputEvent.KeyDown(Key.Control));
        Hit(Key.A, Key.C);
        Feed(InputEvent.KeyUp(Key.Control));
        Assert.Equal("before", Clipboard.Text);
    }

    [Fact]
    public void The_caret_stays_in_view_and_follows_the_finger()
    {
        input.isSelected = true;
        Feed(InputEvent.Text("one two three four five"));
        Assert.EndsWith("five", label.text);
        Assert.DoesNotContain("one", label.text);
        Hit(Key.Home);
        Assert.StartsWith("one", label.text);
        label.SetSize(60, 20);
        Assert.Equal("one t", label.text);
        label.SetSize(100, 20);

        // the finger comes down at the left end, then goes behind the first letters
        Feed(InputEvent.TouchDown(0, new(Width / 2f - 49f, Height / 2f)), InputEvent.TouchMove(0, new(Width / 2f - 15f, Height / 2f)), InputEvent.TouchUp(0, new(Width / 2f - 15f, Height / 2f)));
        Feed(InputEvent.Text("1"));
        Assert.Equal("1 two three four five", input.value);
    }
}
