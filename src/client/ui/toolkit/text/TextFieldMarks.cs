namespace Trelm.UI;

/// <summary>
/// Draws the caret and the selection of an input field over its label, and a line under text that is still being composed.
/// </summary>
sealed class TextFieldMarks : Widget
{
    /// <summary>Seconds for which the caret is visible, and then invisible.</summary>
    const float BlinkTime = 0.5f;

    /// <summary>Width of the caret in UI units.</summary>
    const float CaretWidth = 3f;

    /// <summary>
    /// One rectangle over each selected character, or under each character that is being composed, in the space of the label.
    /// </summary>
    readonly List<(Rect Place, Color Color)> marks = [];
    Rect caret;

    /// <summary>Colour of the caret. It is transparent when there is none.</summary>
    Color caretColor;

    /// <summary>Time at which the caret was moved. It is visible for one blink time from then on.</summary>
    float shownSince;
    bool caretShown;

    public override Texture? mainTexture => Texture2D.White;

    /// <summary>Removes the caret and all marks.</summary>
    public void Clear()
    {
        marks.Clear();
        caretColor = default;
        FillAgain();
    }

    /// <summary>Adds a filled rectangle, which is given in the space of the label.</summary>
    public void Add(Rect place, Color color) => marks.Add((place, color));

    /// <summary>Moves the caret and restarts its blinking, so that it is visible at first.</summary>
    public void SetCaret(float x, float bottom, float height, Color color)
    {
        caret = new(x - CaretWidth * 0.5f, bottom, CaretWidth, height);
        caretColor = color;
        shownSince = Clock.RealTime;
    }

    /// <summary>Lets the caret blink.</summary>
    protected override void OnUpdate()
    {
        // The caret is visible in every second interval.
        var blinkCount = (int)((Clock.RealTime - shownSince) / BlinkTime);
        var isShown = blinkCount % 2 == 0;
        if (isShown != caretShown && caretColor.A > 0f) FillAgain();
        caretShown = isShown;
    }

    /// <summary>
    /// Adds a quad for each mark, which shows a selected character or underlines one that is being composed. Another quad shows the caret
    /// while it is visible.
    /// </summary>
    public override void OnFill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        foreach (var (place, color) in marks) AddQuad(place, color);
        if (caretShown && caretColor.A > 0f) AddQuad(caret, caretColor);

        void AddQuad(Rect place, Color color)
        {
            verts.AddRange(
                new(place.X, place.Y, 0f), new(place.X, place.Top, 0f), new(place.Right, place.Top, 0f), new(place.Right, place.Y, 0f));
            uvs.AddRange(Vector2.Zero, Vector2.UnitY, Vector2.One, Vector2.UnitX);
            // The parent of this widget is the label. It is half transparent while it shows the placeholder, but the caret is not.
            // So use the alpha of the rectangle above the label instead.
            color.A *= parent?.parent?.GetShownAlpha() ?? 1f;
            for (var i = 0; i < 4; i++) cols.Add(color);
        }
    }
}
