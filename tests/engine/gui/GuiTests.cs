namespace Trelm.Engine.Tests;

public sealed class GuiTests : DrawingTest
{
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

    /// <summary>A press and its end, at a place from the top left.</summary>
    static void Tap(float x, float y) => Drag(x, y, 0f, 0f);

    static void Drag(float x, float y, float right, float down) => Finger.Drag(new(x, Height - y), new(x + right, Height - y - down));

    static int Bright(Rect area)
    {
        var shot = Shot(null);
        var count = 0;
        for (var y = 0; y < area.Height; y++)
            for (var x = 0; x < area.Width; x++)
                if (shot.GetPixel((int)area.X + x, Height - 1 - (int)area.Y - y).G > 0.5f) count++;
        return count;
    }

    [Fact]
    public void Areas_count_from_the_top_left_and_lie_over_the_picture()
    {
        tool.Draw = () => Gui.Box(new(10, 20, 30, 10));
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(10, Height - 21));
        AssertColor(Color.Red, Pixel(39, Height - 30));
        AssertColor(Color.Black, Pixel(9, Height - 21));
        AssertColor(Color.Black, Pixel(10, Height - 20));
        tool.Enabled = false;
        GameLoop.Step();
        AssertColor(Color.Black, Pixel(10, Height - 21));
    }

    [Fact]
    public void A_button_answers_a_tap_on_it()
    {
        int first = 0, second = 0;
        tool.Draw = () =>
        {
            if (Gui.Button(new(0, 0, 60, 30), "go")) first++;
            if (Gui.Button(new(0, 40, 60, 30), "stop")) second++;
        };
        Tap(5, 5);
        Tap(5, 35);
        Assert.Equal((1, 0), (first, second));
        Assert.InRange(Bright(new(0, 0, 60, 30)), 20, 400);
    }

    [Fact]
    public void Toggles_and_sliders_keep_what_the_user_does()
    {
        var isOn = false;
        var value = 0f;
        tool.Draw = () =>
        {
            var rows = new GuiRows(new(10, 10, 100, 80), 20f);
            isOn = Gui.Toggle(rows.Next(40), isOn, "");
            value = Gui.Slider(rows.Next(height: 30), value, 10f, 20f);
            rows.Break();
            value = Gui.Slider(rows.Next(), value, -5f, 5f);
        };
        Tap(15, 15);
        Assert.True(isOn);
        Tap(52 + 58 / 2, 35);               // half of what the toggle left of its row
        Assert.Equal(15f, value);
        Tap(20, 45);
        Assert.Equal((true, -4f), (isOn, value));
    }

    [Fact]
    public void A_text_area_takes_what_is_typed_after_a_tap()
    {
        var text = "ab";
        tool.Draw = () => text = Gui.TextArea(new(0, 0, 120, 60), text);
        Input.Feed(InputEvent.Text("x"));
        GameLoop.Step();
        Tap(10, 10);
        Input.Feed(InputEvent.Text("c"));
        GameLoop.Step();
        foreach (var key in new[] { Key.Left, Key.Left, Key.Backspace, Key.Return }) Input.Feed(InputEvent.KeyDown(key));
        GameLoop.Step();
        Assert.Equal("\nbc", text);
    }

    [Fact]
    public void A_scroll_view_takes_a_press_that_moves_along_it()
    {
        var position = Vector2.Zero;
        var clicks = 0;
        var value = 0f;
        tool.Draw = () =>
        {
            position = Gui.BeginScroll(new(0, 0, 100, 60), position, new(100, 200));
            if (Gui.Button(new(0, 0, 100, 30), "")) clicks++;
            value = Gui.Slider(new(0, 30, 100, 30), value, 0f, 100f);
            Gui.EndScroll();
        };
        Drag(50, 20, 0, -5);
        Assert.Equal((0f, 1), (position.Y, clicks));            // still a tap
        Drag(10, 45, 40, -12);
        Assert.Equal((0f, 50f), (position.Y, value));           // across the view the slider keeps it
        Drag(50, 25, 0, -20);
        Drag(80, 25, 0, -20);
        Assert.Equal((40f, 1, 50f), (position.Y, clicks, value));
    }

    [Fact]
    public void A_scroll_view_shows_its_part_of_the_content()
    {
        var position = Vector2.Zero;
        tool.Draw = () =>
        {
            position = Gui.BeginScroll(new(0, 0, 50, 40), position, new(50, 200));
            Gui.Box(new(0, 0, 50, 30));
            Gui.Box(new(0, 60, 50, 100));
            Gui.EndScroll();
        };
        Input.Feed(InputEvent.Pointer(new(10, Height - 10)));
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(5, Height - 5));
        AssertColor(Color.Black, Pixel(5, Height - 35));
        Input.Feed(InputEvent.Scroll(-1f));
        GameLoop.Step();
        Assert.Equal(40f, position.Y);
        AssertColor(Color.Black, Pixel(5, Height - 5));
        AssertColor(Color.Red, Pixel(5, Height - 35));
        AssertColor(Color.Black, Pixel(5, Height - 45)); // cut at the view's edge
        Input.Feed(InputEvent.Scroll(-100f));
        GameLoop.Step();
        Assert.Equal(160f, position.Y);
    }
}
