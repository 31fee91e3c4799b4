namespace Trelm.UI;

/// <summary>
/// Draws the caret and the selection of an input field over its label, and a line under text that an input method still composes.
/// </summary>
sealed class TextFieldMarks : Widget
{
    const float BlinkTime = 0.5f, CaretWidth = 3f;

    readonly List<(Rect Place, Color Color)> marks = [];
    Rect caret;
    Color caretColor;
    float shownSince;
    bool caretShown;

    public override Texture? mainTexture => Texture2D.White;

    public void Clear()
    {
        marks.Clear();
        caretColor = default;
        FillAgain();
    }

    public void Add(Rect place, Color color) => marks.Add((place, color));

    /// <summary>Moves the caret and restarts its blinking, so that it is visible at first.</summary>
    public void SetCaret(float x, float bottom, float height, Color color)
    {
        caret = new(x - CaretWidth * 0.5f, bottom, CaretWidth, height);
        caretColor = color;
        shownSince = Clock.RealTime;
    }

    protected override void OnUpdate()
    {
        var blinkCount = (int)((Clock.RealTime - shownSince) / BlinkTime);
        var isShown = blinkCount % 2 == 0;
        if (isShown != caretShown && caretColor.A > 0f) FillAgain();
        caretShown = isShown;
    }

    public override void OnFill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        foreach (var (place, color) in marks) Fill(place, color);
        if (caretShown && caretColor.A > 0f) Fill(caret, caretColor);

        void Fill(Rect place, Color color)
        {
            verts.AddRange(
                new(place.X, place.Y, 0f), new(place.X, place.Top, 0f), new(place.Right, place.Top, 0f), new(place.Right, place.Y, 0f));
            uvs.AddRange(Vector2.Zero, Vector2.UnitY, Vector2.One, Vector2.UnitX);
            // The label is half transparent while it shows the placeholder.
            // So the caret does not use its alpha, but that of the rectangle above the label.
            color.A *= parent?.parent?.GetShownAlpha() ?? 1f;
            for (var i = 0; i < 4; i++) cols.Add(color);
        }
    }
}
