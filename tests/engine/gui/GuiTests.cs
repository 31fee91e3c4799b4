namespace Trelm.Engine.Tests;

public sealed class GuiTests : DrawingTest
{
    /// <summary>A component that draws the controls of the test.</summary>
    sealed class Tool : Component
    {
        public Action Draw = () => { };

        protected internal override void OnGui() => Draw();
    }

    readonly Tool tool;

    public GuiTests()
    {
        Gui.Start();
        AddCamera();
        tool = new GameObject("tool").Add<Tool>();
        Gui.BackgroundColor = Color.Red;
        Gui.Font = SampleFonts.Sans;
        Gui.FontSize = 20;
    }

    /// <summary>Touches the screen for a moment. The position is in pixels from the top left.</summary>
    static void Tap(float x, float y) => Drag(x, y, right: 0f, down: 0f);

    /// <summary>Touches the screen, and moves the finger to the right and down before it leaves.</summary>
    static void Drag(float x, float y, float right, float down) => Finger.Drag(new(x, Height - y), new(x + right, Height - y - down));

    /// <summary>Returns the number of bright pixels in an area, which are those of texts.</summary>
    static int CountBrightPixels(Rect area)
    {
        var screenshot = Shot(null);
        var count = 0;
        for (var y = 0; y < area.Height; y++)
        {
            for (var x = 0; x < area.Width; x++)
            {
                var pixel = screenshot.GetPixel((int)area.X + x, Height - 1 - (int)area.Y - y);
                if (pixel.G > 0.5f) count++;
            }
        }
        return count;
    }

    [Fact]
    public void Areas_are_measured_from_the_top_left_and_drawn_over_the_picture()
    {
        // The box is red, the background colour of all controls in these tests. The picture of the camera is black.
        tool.Draw = () => Gui.Box(new(10, 20, 30, 10));
        GameLoop.Step();
        // Counted from the top left, the box reaches from the pixel (10, 20) to the pixel (39, 29).
        AssertColor(Color.Red, Pixel(10, Height - 21));
        AssertColor(Color.Red, Pixel(39, Height - 30));
        AssertColor(Color.Black, Pixel(9, Height - 21));
        AssertColor(Color.Black, Pixel(10, Height - 20));
        tool.Enabled = false;
        GameLoop.Step();
        AssertColor(Color.Black, Pixel(10, Height - 21));
    }

    [Fact]
    public void Button_reacts_to_taps_on_its_area_only()
    {
        int first = 0, second = 0;
        tool.Draw = () =>
        {
            if (Gui.Button(new(0, 0, 60, 30), "go")) first++;
            if (Gui.Button(new(0, 40, 60, 30), "stop")) second++;
        };
        Tap(5, 5);
        // This tap is between the buttons.
        Tap(5, 35);
        Assert.Equal((1, 0), (first, second));
        // The text of the button is visible.
        Assert.InRange(CountBrightPixels(new(0, 0, 60, 30)), 20, 400);
    }

    [Fact]
    public void Toggles_and_sliders_return_the_values_that_the_user_sets()
    {
        var isOn = false;
        var value = 0f;
        tool.Draw = () =>
        {
            var rows = new GuiRows(new(10, 10, 100, 80), rowHeight: 20f);
            isOn = Gui.Toggle(rows.Next(width: 40), isOn, "");
            value = Gui.Slider(rows.Next(height: 30), value, least: 10f, most: 20f);
            rows.Break();
            value = Gui.Slider(rows.Next(), value, least: -5f, most: 5f);
        };
        Tap(15, 15);
        Assert.True(isOn);
        Tap(52 + 58 / 2, 35);               // The middle of the slider. Its x begins at 52, after a gap of 2.
        Assert.Equal(15f, value);
        Tap(20, 45);                        // A tenth of the second slider, which is in the next row.
        Assert.Equal((true, -4f), (isOn, value));
    }

    [Fact]
    public void Text_area_receives_typed_text_only_after_a_tap()
    {
        var text = "ab";
        tool.Draw = () => text = Gui.TextArea(new(0, 0, 120, 60), text);
        Input.Feed(InputEvent.Text("x"));
        GameLoop.Step();
        // The text "x" was typed before the tap, so the text area does not get it. The tap puts the cursor at the end of the text.
        Tap(10, 10);
        Input.Feed(InputEvent.Text("c"));
        GameLoop.Step();
        // The text is "abc" now. The cursor moves behind "a", which is then replaced by a line break.
        foreach (var key in new[] { Key.Left, Key.Left, Key.Backspace, Key.Return }) Input.Feed(InputEvent.KeyDown(key));
        GameLoop.Step();
        Assert.Equal("\nbc", text);
    }

    [Fact]
    public void Press_that_moves_in_the_scroll_direction_scrolls_and_does_not_click()
    {
        var position = Vector2.Zero;
        var clicks = 0;
        var value = 0f;
        tool.Draw = () =>
        {
            position = Gui.BeginScroll(new(0, 0, 100, 60), position, content: new(100, 200));
            if (Gui.Button(new(0, 0, 100, 30), "")) clicks++;
            value = Gui.Slider(new(0, 30, 100, 30), value, least: 0f, most: 100f);
            Gui.EndScroll();
        };
        Drag(50, 20, right: 0, down: -5);
        Assert.Equal((0f, 1), (position.Y, clicks));            // The movement is so short that it is still a tap.
        Drag(10, 45, right: 40, down: -12);
        Assert.Equal((0f, 50f), (position.Y, value));           // The view cannot scroll sideways, so the slider moves.
        // The first of these movements begins on the button. The second begins on the slider, which has moved up by then.
        Drag(50, 25, right: 0, down: -20);
        Drag(80, 25, right: 0, down: -20);
        Assert.Equal((40f, 1, 50f), (position.Y, clicks, value));
    }

    [Fact]
    public void Scroll_view_shows_only_a_part_of_its_content()
    {
        var position = Vector2.Zero;
        tool.Draw = () =>
        {
            position = Gui.BeginScroll(new(0, 0, 50, 40), position, content: new(50, 200));
            Gui.Box(new(0, 0, 50, 30));
            Gui.Box(new(0, 60, 50, 100));
            Gui.EndScroll();
        };
        Input.Feed(InputEvent.Pointer(new(10, Height - 10)));
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(5, Height - 5));
        AssertColor(Color.Black, Pixel(5, Height - 35));
        // Turning the mouse wheel by one notch scrolls by 40 pixels. The second box then begins 20 pixels below the top of the view.
        Input.Feed(InputEvent.Scroll(-1f));
        GameLoop.Step();
        Assert.Equal(40f, position.Y);
        AssertColor(Color.Black, Pixel(5, Height - 5));
        AssertColor(Color.Red, Pixel(5, Height - 35));
        AssertColor(Color.Black, Pixel(5, Height - 45)); // The box ends at the edge of the view.
        // The view stops at the end of its content.
        Input.Feed(InputEvent.Scroll(-100f));
        GameLoop.Step();
        Assert.Equal(200f - 40f, position.Y);
    }
}
