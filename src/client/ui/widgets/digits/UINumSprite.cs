namespace Trelm.UI;

/// <summary>Draws a number with one atlas picture for each character, for example the large digits of a counter.</summary>
public sealed class UINumSprite : Widget
{
    /// <summary>Defines the picture of each character.</summary>
    public UINumSpriteConfig? mConfig;

    /// <summary>Position of the row in the widget: left, centre or right. Justified puts it into the lower left corner.</summary>
    public LabelAlignment mAlignment;

    /// <summary>Maximum height of a digit, in UI units.</summary>
    public int mDigitSize = 30;

    /// <summary>Gap between neighbouring digits, in UI units.</summary>
    public int mDigitOffset;

    /// <summary>
    /// True when each digit keeps its own width and the widget becomes as wide as the text. Otherwise all digits get the same width, and
    /// text that is too wide is scaled down to the widget.
    /// </summary>
    public bool isFreeSize;

    [Serialised("value")] string mValue = "";
    Material? mMaterial;

    /// <summary>The text to draw. Characters without a picture are drawn as "0".</summary>
    public string intValue
    {
        get => mValue;
        set
        {
            mValue = value ?? "";
            FillAgain();
        }
    }

    public PictureAtlas? atlas => mConfig.IsAlive() && mConfig.mAtlas.IsAlive() ? mConfig.mAtlas : null;
    public float pixelSize => atlas?.pixelSize ?? 1f;
    public override Material? material { get => mMaterial ?? atlas?.atlasMaterial; set => mMaterial = value; }
    public override Texture? mainTexture { get => atlas?.texture; set => base.mainTexture = value; }

    /// <summary>
    /// Marks the digits to be drawn again. With <see cref="isFreeSize"/> the width changes at once, because other widgets may be
    /// anchored to this one.
    /// </summary>
    public override void FillAgain()
    {
        base.FillAgain();
        if (isFreeSize && SpriteOf('0') is not null) SetSize((int)GetRowWidth(), mHeight);
    }

    /// <summary>Adds one quad for each character, from left to right.</summary>
    public override void OnFill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
    {
        if (mainTexture is not { } texture || !texture.IsAlive() || mValue.Length == 0) return;
        // Width of the whole row, and height of a digit.
        var rowSize = GetActualDigitSize();
        if (rowSize.Y <= 0f) return;

        var firstVertex = verts.Count;
        // The left (X), lower (Y), right (Z) and upper (W) edge of the widget.
        var area = drawingDimensions;
        Vector2 center = new((area.X + area.Z) * 0.5f, (area.Y + area.W) * 0.5f);
        // Lower left corner of the first digit. With the alignment Justified, it is the lower left corner of the widget.
        var x = mAlignment switch
        {
            LabelAlignment.Left or LabelAlignment.Justified => area.X,
            LabelAlignment.Right => area.Z - rowSize.X,
            _ => center.X - rowSize.X * 0.5f,
        };
        var y = mAlignment == LabelAlignment.Justified ? area.Y : center.Y - rowSize.Y * 0.5f;
        // Without isFreeSize, all characters are equally wide. They share the width of the row without the gaps.
        var equalWidth = (rowSize.X - (mValue.Length - 1) * mDigitOffset) / mValue.Length;
        var color = mColor with { A = GetShownAlpha() };
        foreach (var character in mValue)
        {
            if (SpriteOf(character) is not { } sprite) continue;
            var width = isFreeSize ? OwnWidth(sprite) : equalWidth;
            var left = (float)sprite.x / texture.Width;
            var right = (float)(sprite.x + sprite.width) / texture.Width;
            // An atlas measures y from the top, but texture coordinates start at the bottom.
            var bottom = 1f - (float)(sprite.y + sprite.height) / texture.Height;
            var top = 1f - (float)sprite.y / texture.Height;
            verts.AddRange(new(x, y, 0f), new(x, y + rowSize.Y, 0f), new(x + width, y + rowSize.Y, 0f), new(x + width, y, 0f));
            uvs.AddRange(new(left, bottom), new(left, top), new(right, top), new(right, bottom));
            cols.AddRange(color, color, color, color);
            x += width + mDigitOffset;
        }
        onFilled?.Invoke(this, firstVertex, verts, uvs, cols);
    }

    protected override void OnInit()
    {
        base.OnInit();
        FillAgain();
    }

    /// <summary>Returns the width of the whole row and the height of a digit, or zero when the digits have no pictures.</summary>
    Vector2 GetActualDigitSize()
    {
        if (SpriteOf('0') is not { width: > 0, height: > 0 }) return Vector2.Zero;
        float height = Math.Min(mDigitSize, mHeight);
        var width = GetRowWidth();
        var needsScaling = !isFreeSize && width > mWidth;
        return needsScaling ? new(mWidth, height * mWidth / width) : new(width, height);
    }

    /// <summary>Returns the width of all digits and the gaps between them, before any scaling.</summary>
    float GetRowWidth()
    {
        float width = (mValue.Length - 1) * mDigitOffset;
        foreach (var character in mValue)
            if (SpriteOf(character) is { } sprite) width += OwnWidth(sprite);
        return width < 0.01f ? 0f : width;
    }

    /// <summary>Returns the width of a digit that is as high as the widget and keeps the proportions of its picture.</summary>
    float OwnWidth(AtlasEntry sprite) => sprite.height == 0 ? 0f : (float)mHeight / sprite.height * sprite.width;

    AtlasEntry? SpriteOf(char character) => mConfig.IsAlive() ? mConfig.GetSprite(character) : null;
}
