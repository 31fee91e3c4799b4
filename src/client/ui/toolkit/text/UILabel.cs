using System.Diagnostics.CodeAnalysis;

namespace Trelm.UI;

/// <summary>Shows a text. When the text, font or font size is changed, the size of the label is up to date immediately.</summary>
public sealed partial class UILabel : Widget
{
    /// <summary>Minimum size at which glyphs are rendered, in pixels. Smaller texts use these glyphs scaled down.</summary>
    const int MinPixelSize = 8;

    /// <summary>All live labels.</summary>
    public static readonly UILabelList list = new(512);

    // Labels are laid out one after another, so all of them can share these objects.
    static readonly LabelText content = new();
    static readonly TextLayout layout = new();
    static readonly List<TextCharacter> characters = [];

    [Serialised("text")] string mText = "";
    [Serialised("font")] Font? mFont;
    [Serialised("fontSize")] int mFontSize = 24;
    [Serialised("alignment")] LabelAlignment mAlignment;
    [Serialised("overflow")] LabelOverflow mOverflow;
    [Serialised("effectKind")] LabelEffect mEffectKind;
    [Serialised("effectColor")] Color mEffectColor = Color.Black;
    [Serialised("effectReach")] Vector2 mEffectReach = Vector2.One;
    [Serialised("applyGradient")] bool mApplyGradient;
    [Serialised("gradientTop")] Color mGradientTop = Color.White;
    [Serialised("gradientBottom")] Color mGradientBottom = new(0.7f, 0.7f, 0.7f);
    [Serialised("useMarkup")] bool mUseMarkup = true;

    /// <summary>Draws the label with a material of the panel, so that pictures and texts can be in one batch.</summary>
    public bool mIsBatchImageAndText;

    /// <summary>Index of this label in <see cref="list"/>.</summary>
    internal int idxInLabelList = -1;

    /// <summary>The texture that contained the glyphs when the quads were filled.</summary>
    Texture? glyphTexture;
    Vector2 mTextSize;

    /// <summary>The font size of the last layout, which is smaller than the set font size if the text had to shrink.</summary>
    int printedFontSize;

    /// <summary>Size of the label when the text was measured. If the size has changed, the text has to be measured again.</summary>
    int widthAtMeasuring, heightAtMeasuring;

    /// <summary><see cref="UIScreen.Version"/> when the quads were filled.</summary>
    int filledScreenVersion;
    bool isMeasured, hasWarnedOfMissingFont;

    static UILabel()
    {
        Font.Changed += RefreshAll;
        GlyphAtlas.Moved += RefillAll;
        App.RunEnded += static () => IsArabic = UseTashkeel = UseHinduNumber = false;
    }

    /// <summary>
    /// Switches all labels to Arabic.
    /// Texts that contain right-to-left letters are then laid out from the right, and the two settings below apply.
    /// </summary>
    public static bool IsArabic { get; set => ChangeSetting(ref field, value); }

    /// <summary>Shows the vowel marks of Arabic texts, which are otherwise left out.</summary>
    public static bool UseTashkeel { get; set => ChangeSetting(ref field, value); }

    /// <summary>Replaces the digits 0 to 9 with Eastern Arabic digits.</summary>
    public static bool UseHinduNumber { get; set => ChangeSetting(ref field, value); }

    [Exposed, AllowNull] public string text { get => mText; set => Change(ref mText, value ?? ""); }
    [Exposed] public Font? font { get => mFont; set => Change(ref mFont, value); }
    [Exposed] public int fontSize { get => mFontSize; set => Change(ref mFontSize, Math.Max(1, value)); }
    [Exposed] public LabelAlignment alignment { get => mAlignment; set => Change(ref mAlignment, value); }
    [Exposed] public LabelOverflow overflow { get => mOverflow; set => Change(ref mOverflow, value); }
    [Exposed] public LabelEffect effectKind { get => mEffectKind; set => Change(ref mEffectKind, value); }
    [Exposed] public Color effectColor { get => mEffectColor; set => Change(ref mEffectColor, value); }

    /// <summary>Offset of the shadow or outline from the text, in UI units.</summary>
    [Exposed] public Vector2 effectReach { get => mEffectReach; set => Change(ref mEffectReach, value); }

    [Exposed] public bool applyGradient { get => mApplyGradient; set => Change(ref mApplyGradient, value); }
    [Exposed] public Color gradientTop { get => mGradientTop; set => ChangeGradient(ref mGradientTop, value); }
    [Exposed] public Color gradientBottom { get => mGradientBottom; set => ChangeGradient(ref mGradientBottom, value); }

    /// <summary>True when codes in brackets change the style of the text. When false, they are shown like other text.</summary>
    [Exposed] public bool useMarkup { get => mUseMarkup; set => Change(ref mUseMarkup, value); }

    /// <summary>Size of the text after its layout, which can differ from the size of the label.</summary>
    [Exposed] public Vector2 textSize
    {
        get
        {
            if (!isMeasured) Measure();
            return mTextSize;
        }
    }

    /// <summary>
    /// Number of quads for each character: one for the text, and one for each copy of the text that a shadow or outline consists of.
    /// The quads of the first copy come first, then those of the next copy, and those of the text last.
    /// </summary>
    [Exposed] public int quadsPerCharacter => 1 + EffectCopies;

    public override Material? material => mIsBatchImageAndText && panel is { } owner ? owner.MatBatchImageLabel : null;
    public override Texture? mainTexture => glyphTexture ?? GlyphAtlas.Shared.Texture;
    public override Shader? shader => mIsBatchImageAndText && panel is not null ? WidgetPanel.ShaderBatchImageLabel : base.shader;
    public override bool IsBatch() => mIsBatchImageAndText;

    /// <summary>The top left corner of the text in the label's space.</summary>
    internal Vector2 textOrigin
    {
        get
        {
            var place = localRect;
            return new(place.X, place.Top - (mHeight - textSize.Y) * (1f - pivotOffset.Y));
        }
    }

    /// <summary>Position at which the first character of an empty label would begin, measured from the left side.</summary>
    internal float emptyTextX => ResolveAlignment() switch
    {
        TextAlignment.Center => mWidth * 0.5f,
        TextAlignment.Right => mWidth,
        _ => 0f,
    };

    /// <summary>True when the first line is written from right to left.</summary>
    internal bool readsFromRight => Arrange() && layout.Lines[0].RightToLeft;

    [Exposed] public void SetColor(float r, float g, float b, float a) => color = new(r, g, b, a);
    [Exposed] public void SetGradientTop(float r, float g, float b, float a) => gradientTop = new(r, g, b, a);
    [Exposed] public void SetGradientBottom(float r, float g, float b, float a) => gradientBottom = new(r, g, b, a);

    /// <summary>
    /// Lists two points for each printed character, its bottom left and its top right corner, and the character's index in the text.
    /// The points are relative to the top left corner of the text, with y pointing up.
    /// </summary>
    public void GetCharacterPositions(List<Vector3> positions, List<int> indices)
    {
        positions.Clear();
        indices.Clear();
        GetCharacters(characters);
        foreach (var character in characters)
        {
            var top = -character.Line * TextLayout.LinePitch * printedFontSize;
            positions.Add(new(character.Left, top - printedFontSize, 0f));
            positions.Add(new(character.Right, top, 0f));
            indices.Add(content.SourceOf(character.Index));
        }
    }

    /// <summary>Lists the area of every printed character, relative to the top left corner of the text.</summary>
    internal void GetCharacters(List<TextCharacter> characters)
    {
        characters.Clear();
        if (!Arrange()) return;
        layout.Place(mWidth, ResolveAlignment());
        layout.GetCharacters(characters);
    }

    public override void FillAgain()
    {
        base.FillAgain();
        // The lines may break elsewhere in a label of another size, so the text has to be measured again.
        var isResized = widthAtMeasuring != mWidth || heightAtMeasuring != mHeight;
        if (isMeasured && isResized) Remeasure();
    }

    /// <summary>Lays the text out, and appends the quads of its characters and of its shadow or outline.</summary>
    public override void OnFill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        // Remember the screen size (as a version), because the glyphs have to be rendered again when it changes.
        filledScreenVersion = UIScreen.Version;
        if (!Arrange()) return;
        var first = verts.Count;
        layout.Place(mWidth, ResolveAlignment());
        // Scrolling measures the text from the left side of the first quad to the right side of the last one.
        if (mOverflow == LabelOverflow.Scroll) layout.SortFromLeftToRight();
        do
        {
            // Adding a new glyph can replace the glyph texture and move all glyphs in it. The quads so far are then wrong, so start again.
            verts.RemoveRange(first, verts.Count - first);
            uvs.RemoveRange(first, uvs.Count - first);
            cols.RemoveRange(first, cols.Count - first);
            UseTexture(GlyphAtlas.Shared.Texture);
            AddGlyphs(verts, uvs, cols);
        }
        while (!ReferenceEquals(glyphTexture, GlyphAtlas.Shared.Texture));
        AddEffect(first, verts, uvs, cols);
        onFilled?.Invoke(this, first, verts, uvs, cols);
        if (mOverflow == LabelOverflow.Scroll) OnPostFillWhenScroll(verts, uvs, cols);
    }

    protected override void OnInit()
    {
        base.OnInit();
        Remeasure();
    }

    protected override void OnUpdate()
    {
        // Glyphs are rendered for the pixel size of the screen, so they have to be replaced when it has changed.
        if (filledScreenVersion != UIScreen.Version) Refill();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        list.Add(this);
        Remeasure();
    }

    protected override void OnDisabled()
    {
        list.Remove(this);
        base.OnDisabled();
    }

    /// <summary>Changes a setting that affects the text of all labels.</summary>
    static void ChangeSetting(ref bool field, bool value)
    {
        if (field == value) return;
        field = value;
        RefreshAll();
    }

    /// <summary>Measures all labels again and has them filled again.</summary>
    static void RefreshAll()
    {
        for (var i = 0; i < list.Count; i++) list[i]!.Refresh();
    }

    /// <summary>
    /// Has all labels filled again before the next frame is drawn. They are not filled immediately, because this method can be called
    /// while a label is being filled.
    /// </summary>
    static void RefillAll()
    {
        for (var i = 0; i < list.Count; i++) list[i]!.Refill();
    }

    /// <summary>Has the label filled again. The text has not changed, so its measured size stays valid.</summary>
    void Refill() => base.FillAgain();

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Refresh();
    }

    void ChangeGradient(ref Color field, Color value)
    {
        if (field == value) return;
        field = value;
        if (mApplyGradient) FillAgain();
    }

    /// <summary>Measures the label again and has it filled again, because its text or style has changed.</summary>
    void Refresh()
    {
        base.FillAgain();
        Remeasure();
    }

    /// <summary>
    /// Discards the measured text size.
    /// Labels that take their size from the text are measured again immediately, and the others when the size is read.
    /// </summary>
    void Remeasure()
    {
        isMeasured = false;
        if (mOverflow is LabelOverflow.ResizeFreely or LabelOverflow.ResizeHeight) Measure();
    }

    /// <summary>Measures the text. If the label takes its size from the text, resizes the label as well.</summary>
    void Measure()
    {
        isMeasured = true;
        widthAtMeasuring = mWidth;
        heightAtMeasuring = mHeight;
        mTextSize = Arrange() ? layout.Size : Vector2.Zero;
        var takesSizeOfText = mOverflow is LabelOverflow.ResizeFreely or LabelOverflow.ResizeHeight;
        if (mFont == null || !takesSizeOfText) return;
        // Set the expected size first. Otherwise the change of the size would cause another measurement.
        if (mOverflow == LabelOverflow.ResizeFreely) widthAtMeasuring = Math.Max(minWidth, Ceiling(mTextSize.X));
        heightAtMeasuring = Math.Max(minHeight, Ceiling(mTextSize.Y));
        SetSize(widthAtMeasuring, heightAtMeasuring);

        // Rounds up, except for sizes that are only above a whole number because of a rounding error.
        static int Ceiling(float size) => (int)MathF.Ceiling(size - 0.001f);
    }

    /// <summary>Breaks the text into lines according to the overflow mode. Returns false if the label has no font.</summary>
    bool Arrange()
    {
        if (mFont == null)
        {
            if (hasWarnedOfMissingFont || mText.Length == 0) return false;
            hasWarnedOfMissingFont = true;
            Log.Warning($"The label '{Name}' has no font, so its text is not shown. Set a font in its template.");
            return false;
        }
        content.Read(mText, mUseMarkup);
        layout.Read(mFont!, content.Text, content.Bold, IsArabic);
        printedFontSize = mFontSize;
        switch (mOverflow)
        {
            case LabelOverflow.ResizeFreely: layout.Arrange(mFontSize); break;
            case LabelOverflow.ResizeHeight: layout.Arrange(mFontSize, mWidth); break;
            case LabelOverflow.ClampContent: layout.Arrange(mFontSize, mWidth, TextLayout.LinesIn(mHeight, mFontSize)); break;
            case LabelOverflow.Scroll: layout.Arrange(mFontSize, ScrollTextWidth, TextLayout.LinesIn(mHeight, mFontSize)); break;
            default: Shrink(); break;
        }
        return true;
    }

    /// <summary>Lays the text out with the largest font size at which it fits without splitting a word.</summary>
    void Shrink()
    {
        if (TryArrange(mFontSize)) return;
        // Halve the range between a size that fits and one that is too large until they are neighbours.
        var fitting = 1;
        var tooLarge = mFontSize;
        while (tooLarge - fitting > 1)
        {
            var middle = (fitting + tooLarge) / 2;
            if (TryArrange(middle)) fitting = middle;
            else tooLarge = middle;
        }
        // The last attempt may have been too large.
        TryArrange(fitting);

        bool TryArrange(int size)
        {
            printedFontSize = size;
            layout.Arrange(size, mWidth);
            // Ignore a height that is only too large because of a rounding error.
            return !layout.HasCutWords && layout.Size.Y <= mHeight + 0.01f;
        }
    }

    /// <summary>Returns the alignment of the lines. Automatic alignment follows the pivot of the label.</summary>
    TextAlignment ResolveAlignment()
    {
        if (mOverflow == LabelOverflow.Scroll) return TextAlignment.Left;
        // Both enums have the same order, but Automatic comes first in LabelAlignment.
        if (mAlignment != LabelAlignment.Automatic) return (TextAlignment)((int)mAlignment - 1);
        // PivotPoint lists three rows of three points. In each row, 0 is the left point, 1 the middle one and 2 the right one.
        var pivotColumn = (int)mPivot % 3;
        return pivotColumn switch
        {
            1 => TextAlignment.Center,
            2 => TextAlignment.Right,
            // In a right-to-left language, lines begin at the right.
            _ when IsArabic && layout.Lines is [{ RightToLeft: true }, ..] => TextAlignment.Right,
            _ => TextAlignment.Left,
        };
    }

    /// <summary>Returns the size in pixels at which the glyphs of a font size are rendered.</summary>
    int PixelSize(int size) => Math.Max(MinPixelSize, (int)MathF.Round(size * UIScreen.PixelsPerUnit(this)));
}
