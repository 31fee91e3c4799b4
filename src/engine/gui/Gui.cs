namespace Trelm.Engine;

/// <summary>
/// An immediate-mode GUI for developer tools and tests. Components call these methods from their OnGui in every frame, and the controls
/// appear on top of the finished picture. Areas are in pixels from the top left of the screen or, inside a scroll view, of its content.
/// </summary>
public static class Gui
{
    const float Padding = 4f, ScrollStep = 40f, CaretWidth = 2f;

    /// <summary>How far a press may move before it scrolls, as a multiple of the font size.</summary>
    const float TapReach = 0.5f;

    static readonly GuiCanvas canvas = new();
    static readonly TextLayout layout = new();
    static readonly Stack<(Rect Visible, Vector2 Offset)> views = new();
    static Vector2 offset, pointer, pressed;

    /// <summary>By number in the order of drawing: the one drawn last, the one that has the press, the scroll view that may take it, and the one that is typed into.</summary>
    static int control, held, view, focused;

    static bool began, ended, left;
    static string typed = "";
    static int caret;

    static Gui()
    {
        GameLoop.Add(FramePhase.Gui, DrawFrame);
        Input.TextEntered += static text => typed += text;
        App.RunEnded += static () =>
        {
            (Font, FontSize, ContentColor, BackgroundColor) = (null, 20, Color.White, new(0f, 0f, 0f, 0.5f));
            held = view = focused = 0;
        };
    }

    /// <summary>The font of all texts. Without a font, no text appears.</summary>
    public static Font? Font { get; set; }

    /// <summary>Height of all texts in pixels.</summary>
    public static int FontSize { get; set; } = 20;

    /// <summary>Colour of all texts.</summary>
    public static Color ContentColor { get; set; } = Color.White;

    public static Color BackgroundColor { get; set; } = new(0f, 0f, 0f, 0.5f);

    /// <summary>True while the current press scrolls a view. Releasing it is then not a click.</summary>
    public static bool IsScrolling => held != 0 && held == view;

    /// <summary>
    /// Enables the GUI, so that components get their OnGui calls. The method is empty: calling it runs the static constructor, which adds
    /// the GUI to the game loop.
    /// </summary>
    public static void Start() { }

    public static void Box(Rect area, string text = "")
    {
        Fill(area, BackgroundColor);
        Text(area, text, TextAlignment.Center);
    }

    public static void Label(Rect area, string text) => Text(area, text, TextAlignment.Left);

    /// <returns>True in the frame in which the button is clicked, which means that a press began and ended on it.</returns>
    public static bool Button(Rect area, string text)
    {
        var id = ++control;
        var over = IsOver(area);
        if (began && over) held = id;
        var clicked = ended && over && held == id;
        Fill(area, held == id && over ? BackgroundColor * 1.5f : BackgroundColor);
        Text(area, text, TextAlignment.Center);
        return clicked;
    }

    /// <returns>The new state, which a click has switched.</returns>
    public static bool Toggle(Rect area, bool isOn, string text)
    {
        if (Button(area, text)) isOn = !isOn;
        if (isOn) Fill(area with { Width = Padding }, ContentColor);
        return isOn;
    }

    /// <returns>The new value, which the user may have changed.</returns>
    public static float Slider(Rect area, float value, float least, float most)
    {
        var id = ++control;
        if (began && IsOver(area)) held = id;
        // While a scroll view may still take over this press, change the value only when the press ends.
        if (held == id && (view == 0 || ended)) value = Maths.Lerp(least, most, (pointer.X - offset.X - area.X) / area.Width);
        Fill(area, BackgroundColor);
        Fill(area with { Width = area.Width * Maths.InverseLerp(least, most, value) }, ContentColor * 0.5f);
        return value;
    }

    /// <returns>The new text. Typed characters go to the text area that was touched last.</returns>
    public static string TextArea(Rect area, string text)
    {
        var id = ++control;
        if (began)
        {
            if (IsOver(area))
            {
                (focused, caret) = (id, text.Length);
                TextInput.Start(new(area.X + offset.X, Screen.Height - area.Top - offset.Y, area.Width, area.Height));
            }
            else if (focused == id)
            {
                focused = 0;
                TextInput.Stop();
            }
        }
        if (focused == id) text = Edit(text);
        Fill(area, BackgroundColor);
        Text(area, text, TextAlignment.Left, focused == id ? caret : -1);
        return text;
    }

    /// <summary>
    /// Begins a scroll view, which shows a part of a larger content. All controls up to <see cref="EndScroll"/> belong to it. The mouse
    /// wheel and dragging move the content.
    /// </summary>
    /// <returns>The new scroll position: the point of the content that appears at the top left of the view.</returns>
    public static Vector2 BeginScroll(Rect area, Vector2 position, Vector2 content)
    {
        var id = ++control;
        var over = IsOver(area);
        var room = Vector2.Max(content - area.Size, Vector2.Zero);
        if (began && over && room != Vector2.Zero) view = id;
        if (view == id && held != id) TakePress(room);
        if (over) position.Y -= Input.ScrollWheel * ScrollStep;
        if (held == id && Input.TouchCount > 0) position += Input.GetTouch(0).Delta * new Vector2(-1f, 1f);
        position = Vector2.Clamp(position, Vector2.Zero, room);

        views.Push((canvas.Visible, offset));
        var place = area with { X = area.X + offset.X, Y = area.Y + offset.Y };
        canvas.Visible = canvas.Cut(place);
        offset = new Vector2(place.X, place.Y) - position;
        return position;
    }

    public static void EndScroll() => (canvas.Visible, offset) = views.Pop();

    /// <summary>
    /// Decides whether the current press scrolls the view. Until it has moved far enough, it belongs to the control under it, such as a
    /// slider.
    /// </summary>
    static void TakePress(Vector2 room)
    {
        var way = Vector2.Abs(pointer - pressed);
        if (MathF.Max(way.X, way.Y) <= TapReach * FontSize) return;
        if ((way.X > way.Y ? room.X : room.Y) > 0f) held = view;
        else view = 0;
    }

    static void DrawFrame()
    {
        (began, ended, left) = (false, false, false);
        if (Input.TouchCount > 0)
        {
            var touch = Input.GetTouch(0);
            pointer = new(touch.Position.X, Screen.Height - touch.Position.Y);
            (began, ended, left) = (touch.Phase == TouchPhase.Began, touch.Phase == TouchPhase.Ended, touch.Phase is TouchPhase.Ended or TouchPhase.Canceled);
        }
        else if (Input.Pointer is { } mouse) pointer = new(mouse.X, Screen.Height - mouse.Y);

        if (began) pressed = pointer;
        control = 0;
        canvas.Visible = new(0f, 0f, Screen.Width, Screen.Height);
        offset = default;
        views.Clear();
        Lifecycle.RunGui();
        if (left) held = view = 0;
        typed = "";
        canvas.Draw();
    }

    static bool IsOver(in Rect area) => canvas.Visible.Contains(pointer) && area.Contains(pointer - offset);

    static void Fill(in Rect area, Color color) =>
        canvas.Add(Texture2D.White, area with { X = area.X + offset.X, Y = area.Y + offset.Y }, new(0f, 0f, 1f, 1f), color);

    static string Edit(string text)
    {
        caret = Math.Min(caret, text.Length);
        if (typed != "") Insert(typed);
        foreach (var key in Input.PressedKeys)
        {
            switch (key)
            {
                case Key.Return: Insert("\n"); break;
                case Key.Backspace when caret > 0: text = text.Remove(--caret, 1); break;
                case Key.Delete when caret < text.Length: text = text.Remove(caret, 1); break;
                case Key.Left when caret > 0: caret--; break;
                case Key.Right when caret < text.Length: caret++; break;
                case Key.Home: caret = 0; break;
                case Key.End: caret = text.Length; break;
            }
        }
        return text;

        void Insert(string piece)
        {
            text = text.Insert(caret, piece);
            caret += piece.Length;
        }
    }

    static void Text(in Rect area, string text, TextAlignment alignment, int caretAt = -1)
    {
        var place = new Rect(area.X + offset.X + Padding, area.Y + offset.Y, area.Width - 2f * Padding, area.Height);
        if (Font == null || !place.Overlaps(canvas.Visible)) return;
        layout.Read(Font!, text);
        layout.Arrange(FontSize, place.Width);
        layout.Place(place.Width, alignment);
        // Centre a single line vertically, but start several lines at the top.
        var top = layout.Lines.Length > 1 ? place.Y + Padding : place.Y + (place.Height - FontSize) * 0.5f;
        var (caretLine, caretX) = (0, 0f);
        for (var line = 1; line < layout.Lines.Length; line++)
            if (layout.Lines[line].Start <= caretAt) caretLine = line;
        foreach (ref readonly var glyph in layout.Glyphs)
        {
            if (glyph.Line == caretLine && glyph.Character < caretAt) caretX = glyph.X + glyph.Advance;
            var picture = GlyphAtlas.Shared.Find(glyph.Id, FontSize);
            if (picture.IsEmpty) continue;
            var shape = picture.Place;
            canvas.Add(GlyphAtlas.Shared.Texture,
                new(MathF.Round(place.X + glyph.X + shape.X * FontSize), MathF.Round(top - glyph.Y - shape.Top * FontSize), shape.Width * FontSize, shape.Height * FontSize), picture.Uv, ContentColor);
        }
        if (caretAt >= 0)
            canvas.Add(Texture2D.White, new(place.X + caretX, top + caretLine * FontSize * TextLayout.LinePitch, CaretWidth, FontSize), new(0f, 0f, 1f, 1f), ContentColor);
    }
}
