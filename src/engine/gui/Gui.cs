namespace Trelm.Engine;

/// <summary>
/// An immediate-mode GUI for developer tools and tests. Components call these methods from their OnGui in every frame, and the controls
/// appear on top of the finished picture. Areas are in pixels from the top left of the screen or, inside a scroll view, of its content.
/// </summary>
public static class Gui
{
    /// <summary>Distance in pixels between the text of a control and its edges.</summary>
    const float Padding = 4f;

    /// <summary>Pixels by which one notch of the mouse wheel scrolls.</summary>
    const float ScrollStep = 40f;

    /// <summary>Width of the text cursor in pixels.</summary>
    const float CaretWidth = 2f;

    /// <summary>How far a press may move before it scrolls, as a multiple of the font size.</summary>
    const float TapReach = 0.5f;

    static readonly GuiCanvas canvas = new();
    static readonly TextLayout layout = new();
    static readonly Rect wholeTexture = new(0f, 0f, 1f, 1f);

    /// <summary>The clipping area and the offset from before each open scroll view.</summary>
    static readonly Stack<(Rect Visible, Vector2 Offset)> outerViews = new();

    /// <summary>Position on the screen from which the areas of controls are measured. It changes inside a scroll view.</summary>
    static Vector2 offset;

    /// <summary>Position of the finger or the mouse, in pixels from the top left of the screen.</summary>
    static Vector2 pointer;

    /// <summary>Position at which the current press began, in pixels from the top left of the screen.</summary>
    static Vector2 pressStart;

    /// <summary>Number of the control that was drawn last. In every frame, controls are numbered from 1 in the order of drawing.</summary>
    static int lastControl;

    /// <summary>Number of the control that has the current press, or 0.</summary>
    static int pressedControl;

    /// <summary>
    /// Number of the scroll view in which the current press began, while the press can still become a scroll movement. Else 0.
    /// </summary>
    static int scrollCandidate;

    /// <summary>Number of the text area that receives typed text, or 0.</summary>
    static int focusedControl;

    /// <summary>True when the finger touched the screen in this frame.</summary>
    static bool hasPressBegun;

    /// <summary>True when the finger left the screen in this frame, which can complete a click.</summary>
    static bool hasPressEnded;

    /// <summary>True when the finger left the screen in this frame or its press was cancelled.</summary>
    static bool hasFingerLeft;

    /// <summary>Text that was typed since the last frame.</summary>
    static string typedText = "";

    /// <summary>Position of the text cursor: the number of characters before it.</summary>
    static int caret;

    /// <summary>Adds the GUI to the game loop, and listens to typed text.</summary>
    static Gui()
    {
        GameLoop.Add(FramePhase.Gui, DrawFrame);
        Input.TextEntered += static text => typedText += text;
        // The next run of the game starts with the default settings.
        App.RunEnded += static () =>
        {
            Font = null;
            FontSize = 20;
            ContentColor = Color.White;
            BackgroundColor = new(0f, 0f, 0f, 0.5f);
            pressedControl = 0;
            scrollCandidate = 0;
            focusedControl = 0;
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
    public static bool IsScrolling => pressedControl != 0 && pressedControl == scrollCandidate;

    /// <summary>
    /// Enables the GUI, so that components get their OnGui calls. The method is empty: calling it runs the static constructor, which adds
    /// the GUI to the game loop.
    /// </summary>
    public static void Start() { }

    /// <summary>Draws a rectangle with a text in its middle.</summary>
    public static void Box(Rect area, string text = "")
    {
        DrawRectangle(area, BackgroundColor);
        DrawText(area, text, TextAlignment.Center);
    }

    /// <summary>Draws a text that begins at the left side of the area.</summary>
    public static void Label(Rect area, string text) => DrawText(area, text, TextAlignment.Left);

    /// <summary>Draws a button.</summary>
    /// <returns>True in the frame in which the button is clicked, which means that a press began and ended on it.</returns>
    public static bool Button(Rect area, string text)
    {
        var id = NextControl();
        var isOver = IsOver(area);
        if (hasPressBegun && isOver) pressedControl = id;
        var isPressed = pressedControl == id && isOver;
        // The background of a pressed button is brighter and less transparent.
        DrawRectangle(area, isPressed ? BackgroundColor * 1.5f : BackgroundColor);
        DrawText(area, text, TextAlignment.Center);
        return isPressed && hasPressEnded;
    }

    /// <summary>Draws a switch, which has a bar at its left side while it is on.</summary>
    /// <returns>The new state, which differs from <paramref name="isOn"/> in the frame of a click.</returns>
    public static bool Toggle(Rect area, bool isOn, string text)
    {
        if (Button(area, text)) isOn = !isOn;
        if (isOn) DrawRectangle(area with { Width = Padding }, ContentColor);
        return isOn;
    }

    /// <summary>Draws a slider for a value between two limits.</summary>
    /// <returns>The new value, which the user may have changed.</returns>
    public static float Slider(Rect area, float value, float least, float most)
    {
        var id = NextControl();
        if (hasPressBegun && IsOver(area)) pressedControl = id;
        // In a scroll view, the press may still become a scroll movement. Change the value only when it is certain that it does not.
        var isDecided = scrollCandidate == 0 || hasPressEnded;
        if (pressedControl == id && isDecided)
        {
            var pointerInArea = pointer.X - offset.X - area.X;
            value = Maths.Lerp(least, most, pointerInArea / area.Width);
        }
        DrawRectangle(area, BackgroundColor);
        DrawRectangle(area with { Width = area.Width * Maths.InverseLerp(least, most, value) }, ContentColor * 0.5f);
        return value;
    }

    /// <summary>Draws a text that the user can change. Typed characters go to the text area that was touched last.</summary>
    /// <returns>The new text.</returns>
    public static string TextArea(Rect area, string text)
    {
        var id = NextControl();
        if (hasPressBegun)
        {
            if (IsOver(area))
            {
                focusedControl = id;
                caret = text.Length;
                // Text input counts y from the bottom of the screen, and areas from the top. So Rect.Top, the largest y, is the lower edge
                // of an area.
                var bottom = Screen.Height - area.Top - offset.Y;
                TextInput.Start(new(area.X + offset.X, bottom, area.Width, area.Height));
            }
            else if (focusedControl == id)
            {
                focusedControl = 0;
                TextInput.Stop();
            }
        }
        if (focusedControl == id) text = ApplyTyping(text);
        DrawRectangle(area, BackgroundColor);
        DrawText(area, text, TextAlignment.Left, caretAt: focusedControl == id ? caret : -1);
        return text;
    }

    /// <summary>
    /// Begins a scroll view, which shows a part of a larger content. All controls up to <see cref="EndScroll"/> belong to it. The mouse
    /// wheel and dragging move the content.
    /// </summary>
    /// <returns>The new scroll position: the point of the content that appears at the top left of the view.</returns>
    public static Vector2 BeginScroll(Rect area, Vector2 position, Vector2 content)
    {
        var id = NextControl();
        var isOver = IsOver(area);
        var scrollRange = Vector2.Max(content - area.Size, Vector2.Zero);
        if (hasPressBegun && isOver && scrollRange != Vector2.Zero) scrollCandidate = id;
        if (scrollCandidate == id && pressedControl != id) DecideScrolling(scrollRange);
        if (isOver) position.Y -= Input.ScrollWheel * ScrollStep;
        // The content follows the finger, so the scroll position moves against it, and x changes its sign. The sign of y would change
        // twice, because touches count y from the bottom and scroll positions from the top.
        if (pressedControl == id && Input.TouchCount > 0) position += Input.GetTouch(0).Delta * new Vector2(-1f, 1f);
        position = Vector2.Clamp(position, Vector2.Zero, scrollRange);

        outerViews.Push((canvas.Visible, offset));
        var areaOnScreen = OnScreen(area);
        canvas.Visible = canvas.Cut(areaOnScreen);
        offset = new Vector2(areaOnScreen.X, areaOnScreen.Y) - position;
        return position;
    }

    /// <summary>Ends the scroll view that was begun last.</summary>
    public static void EndScroll() => (canvas.Visible, offset) = outerViews.Pop();

    /// <summary>
    /// Decides whether the current press scrolls the view, as soon as the press has moved far enough. A movement in a direction in which
    /// the view cannot scroll is left to the control under it, such as a slider.
    /// </summary>
    /// <param name="scrollRange">How far the view can scroll in each direction.</param>
    static void DecideScrolling(Vector2 scrollRange)
    {
        var movement = Vector2.Abs(pointer - pressStart);
        if (MathF.Max(movement.X, movement.Y) <= TapReach * FontSize) return;
        var canScrollAlong = movement.X > movement.Y ? scrollRange.X > 0f : scrollRange.Y > 0f;
        if (canScrollAlong) pressedControl = scrollCandidate;
        else scrollCandidate = 0;
    }

    /// <summary>
    /// Returns the number of the next control. Controls are not stored anywhere, so only this number tells in a frame which of them was
    /// pressed before.
    /// </summary>
    static int NextControl() => ++lastControl;

    /// <summary>Reads the state of the pointer, lets all components draw their controls, and shows the result on the screen.</summary>
    static void DrawFrame()
    {
        hasPressBegun = false;
        hasPressEnded = false;
        hasFingerLeft = false;
        if (Input.TouchCount > 0)
        {
            var touch = Input.GetTouch(0);
            pointer = new(touch.Position.X, Screen.Height - touch.Position.Y);
            hasPressBegun = touch.Phase == TouchPhase.Began;
            hasPressEnded = touch.Phase == TouchPhase.Ended;
            hasFingerLeft = touch.Phase is TouchPhase.Ended or TouchPhase.Canceled;
        }
        // A mouse with its left button down is a touch, too. So here, the mouse only moves.
        else if (Input.Pointer is { } mouse) pointer = new(mouse.X, Screen.Height - mouse.Y);

        if (hasPressBegun) pressStart = pointer;
        lastControl = 0;
        canvas.Visible = new(0f, 0f, Screen.Width, Screen.Height);
        offset = default;
        outerViews.Clear();
        Lifecycle.RunGui();
        if (hasFingerLeft)
        {
            pressedControl = 0;
            scrollCandidate = 0;
        }
        typedText = "";
        canvas.Draw();
    }

    /// <summary>Returns true when the pointer is over the visible part of an area.</summary>
    static bool IsOver(in Rect area) => canvas.Visible.Contains(pointer) && area.Contains(pointer - offset);

    /// <summary>Converts an area of the current scroll view to pixels from the top left of the screen.</summary>
    static Rect OnScreen(in Rect area) => area with { X = area.X + offset.X, Y = area.Y + offset.Y };

    static void DrawRectangle(in Rect area, Color color) => canvas.Add(Texture2D.White, OnScreen(area), wholeTexture, color);

    /// <summary>Returns the text after the typed characters and pressed keys of this frame have changed it.</summary>
    static string ApplyTyping(string text)
    {
        caret = Math.Min(caret, text.Length);
        if (typedText != "") Insert(typedText);
        foreach (var key in Input.PressedKeys)
        {
            switch (key)
            {
                case Key.Return: Insert("\n"); break;
                case Key.Backspace when caret > 0:
                    caret--;
                    text = text.Remove(caret, 1);
                    break;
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

    /// <summary>Draws a text, optionally with a text cursor.</summary>
    /// <param name="caretAt">Number of characters before the text cursor, or -1 to draw no cursor.</param>
    static void DrawText(in Rect area, string text, TextAlignment alignment, int caretAt = -1)
    {
        var place = new Rect(area.X + offset.X + Padding, area.Y + offset.Y, area.Width - 2f * Padding, area.Height);
        if (Font == null || !place.Overlaps(canvas.Visible)) return;
        layout.Read(Font!, text);
        layout.Arrange(FontSize, place.Width);
        layout.Place(place.Width, alignment);
        // Centre a single line vertically, but start several lines at the top.
        var top = layout.Lines.Length > 1 ? place.Y + Padding : place.Y + (place.Height - FontSize) * 0.5f;

        // Find the line of the cursor. The loop over the glyphs then places the cursor behind the glyph before it.
        var caretLine = 0;
        var caretX = 0f;
        for (var line = 1; line < layout.Lines.Length; line++)
            if (layout.Lines[line].Start <= caretAt) caretLine = line;
        foreach (ref readonly var glyph in layout.Glyphs)
        {
            if (glyph.Line == caretLine && glyph.Character < caretAt) caretX = glyph.X + glyph.Advance;
            var picture = GlyphAtlas.Shared.Find(glyph.Id, FontSize);
            if (picture.IsEmpty) continue;
            // Whole pixels keep the letters sharp.
            var shape = picture.Place;
            var glyphX = MathF.Round(place.X + glyph.X + shape.X * FontSize);
            var glyphY = MathF.Round(top - glyph.Y - shape.Top * FontSize);
            var glyphArea = new Rect(glyphX, glyphY, shape.Width * FontSize, shape.Height * FontSize);
            canvas.Add(GlyphAtlas.Shared.Texture, glyphArea, picture.Uv, ContentColor);
        }
        if (caretAt < 0) return;
        var caretY = top + caretLine * FontSize * TextLayout.LinePitch;
        canvas.Add(Texture2D.White, new(place.X + caretX, caretY, CaretWidth, FontSize), wholeTexture, ContentColor);
    }
}
