using Trelm.Engine.Tests;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>
/// Tests a text field of 100 × 20 units, in which one unit is one pixel. It begins 50 pixels to the left of the screen's centre.
/// </summary>
public class TextFieldTests : DrawingTest
{
    readonly TextField input;
    readonly UILabel label;
    readonly List<string> events = [];

    /// <summary>Creates an empty field with the placeholder "name", which records its events.</summary>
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

    /// <summary>Sends input events, one in each frame.</summary>
    static void Feed(params InputEvent[] happened)
    {
        foreach (var inputEvent in happened)
        {
            Input.Feed(inputEvent);
            GameLoop.Step();
        }
    }

    /// <summary>Presses and releases keys, one after another.</summary>
    static void Hit(params Key[] keys)
    {
        foreach (var key in keys) Feed(InputEvent.KeyDown(key), InputEvent.KeyUp(key));
    }

    /// <summary>Taps the field, which gives it the focus.</summary>
    static void TapField() => Tap(x: 20f);

    /// <summary>Taps the screen to the left of the field, which takes the focus away from it.</summary>
    static void TapBesideField() => Tap(x: 1f);

    /// <summary>Taps the screen at an x position in pixels from the left, at the height of the field.</summary>
    static void Tap(float x) => Feed(InputEvent.TouchDown(0, new(x, Height / 2f)), InputEvent.TouchUp(0, new(x, Height / 2f)));

    /// <summary>
    /// Returns the number of rectangles that are drawn over the text: one for each selected letter, and one for a visible caret.
    /// </summary>
    int CountMarks()
    {
        GameLoop.Step(0.01f);
        return label.Transform.Find("marks")!.Get<Widget>()!.geometry.verts.Chunk(4).Count(static mark => mark[2].X > mark[0].X);
    }

    [Fact]
    public void Caret_blinks_selection_is_marked_and_placeholder_is_half_transparent()
    {
        // Let time pass only with the frames, because the caret blinks in real time.
        Clock.Stepped = true;
        // The empty field shows its placeholder.
        Assert.Equal((0.5f, false), (label.color.A, TextInput.IsActive));
        TapField();
        Feed(InputEvent.Text("abc"));
        Assert.Equal((1f, true), (label.color.A, TextInput.IsActive));

        // The only mark is the caret, which is visible for half a second and then invisible.
        Assert.Equal(1, CountMarks());
        GameLoop.Step(0.5f);
        Assert.Equal(0, CountMarks());

        // A double click selects the three letters, and shows the caret again.
        MethodCalls.Notify(input.Object, "OnDoubleClick");
        Assert.Equal(3 + 1, CountMarks());

        input.isSelected = false;
        Assert.Equal((0, false), (CountMarks(), TextInput.IsActive));
    }

    [Fact]
    public void Typed_text_arrives_only_while_the_field_has_the_focus()
    {
        // Without the focus, the field stays empty and shows its placeholder.
        Feed(InputEvent.Text("lost"));
        Assert.Equal(("", "name"), (input.value, label.text));

        // Brackets are ordinary characters here, not markup.
        TapField();
        Feed(InputEvent.Text("ab[b]"));
        Hit(Key.Return);
        Assert.Equal(("ab[b]", "ab[b]"), (input.value, label.text));

        // The program can still set the value after the field has lost the focus.
        TapBesideField();
        input.onChange.Add(() => events.Add("change"));
        input.value = "c";
        Assert.Equal("c", label.text);

        // A change by the player is reported with True, and one by the program with False.
        Assert.Equal(["selected True", "ab[b] True", "submit", "selected False", "change", "c False"], events);
    }

    [Fact]
    public void Field_that_was_hidden_while_it_had_the_focus_can_get_it_again()
    {
        TapField();
        input.Object.SetActive(false);
        Feed(InputEvent.Text("lost"));

        input.Object.SetActive(true);
        GameLoop.Step();
        TapField();
        Feed(InputEvent.Text("kept"));
        Assert.Equal("kept", input.value);
    }

    [Fact]
    public void Keys_move_select_and_delete_whole_characters()
    {
        input.isSelected = true;
        // Delete the emoji, which consists of two code units, from before the last letter.
        Feed(InputEvent.Text("ab\U0001F600c"));
        Hit(Key.Left, Key.Backspace);
        Assert.Equal("abc", input.value);

        // Delete the first letter. Then delete the last one, type it again and go back to the start.
        Hit(Key.Home, Key.Delete);
        Assert.Equal("bc", input.value);
        Hit(Key.End, Key.Backspace);
        Feed(InputEvent.Text("c"));
        Hit(Key.Home);
        Assert.Equal("bc", input.value);

        // Select the first letter and replace it.
        Feed(InputEvent.KeyDown(Key.Shift));
        Hit(Key.Right);
        Feed(InputEvent.KeyUp(Key.Shift), InputEvent.Text("xy"));
        Assert.Equal("xyc", input.value);

        // Select everything, cut it out and paste it twice.
        Feed(InputEvent.KeyDown(Key.Control));
        Hit(Key.A, Key.X, Key.V, Key.V);
        Feed(InputEvent.KeyUp(Key.Control));
        Assert.Equal("xycxyc", input.value);
    }

    [Fact]
    public void Text_that_is_being_composed_is_shown_but_not_part_of_the_value()
    {
        input.isSelected = true;
        Feed(InputEvent.Text("ab"));
        Hit(Key.Left);

        // The player composes a Chinese character between the two letters. Meanwhile, the field ignores keys, because they belong to the
        // input method.
        Feed(InputEvent.Composition("ni", cursor: 2));
        Hit(Key.Return, Key.Backspace);
        Assert.Equal(("ab", "anib"), (input.value, label.text));

        // The finished character replaces the composed text.
        Feed(InputEvent.Composition("", cursor: 0), InputEvent.Text("\u4F60"));
        Assert.Equal("a\u4F60b", input.value);
        Assert.DoesNotContain("submit", events);
    }

    [Fact]
    public void Maximum_length_counts_visible_characters_and_line_breaks_become_spaces()
    {
        input.maxLength = 4;
        input.isSelected = true;
        // The emoji counts as one character, and the control character U+0007 is left out. So there is room for the b.
        Feed(InputEvent.Text("a\n\U0001F600\u0007bcd"));
        Assert.Equal("a \U0001F600b", input.value);

        input.value = "12345";
        Assert.Equal("1234", input.value);
    }

    [Fact]
    public void Password_is_neither_shown_nor_copied()
    {
        input.textKind = TextField.TextKind.Password;
        input.isSelected = true;
        Feed(InputEvent.Text("abc"));
        // The label shows a bullet for each character.
        Assert.Equal("\u2022\u2022\u2022", label.text);

        // Try to copy everything.
        Clipboard.Text = "before";
        Feed(InputEvent.KeyDown(Key.Control));
        Hit(Key.A, Key.C);
        Feed(InputEvent.KeyUp(Key.Control));
        Assert.Equal("before", Clipboard.Text);
    }

    [Fact]
    public void Long_text_scrolls_to_the_caret_and_a_finger_selects_text()
    {
        input.isSelected = true;
        // The caret is at the end of the text at first, and then at its start.
        Feed(InputEvent.Text("one two three four five"));
        Assert.EndsWith("five", label.text);
        Assert.DoesNotContain("one", label.text);
        Hit(Key.Home);
        Assert.StartsWith("one", label.text);

        // A narrower label has room for less of the text.
        label.SetSize(60, 20);
        Assert.Equal("one t", label.text);
        label.SetSize(100, 20);

        // Drag from the left end of the field over the first word, which selects it.
        var start = new Vector2(Width / 2f - 49f, Height / 2f);
        var end = new Vector2(Width / 2f - 15f, Height / 2f);
        Feed(InputEvent.TouchDown(0, start), InputEvent.TouchMove(0, end), InputEvent.TouchUp(0, end));
        // The typed text replaces the selected word.
        Feed(InputEvent.Text("1"));
        Assert.Equal("1 two three four five", input.value);
    }
}
